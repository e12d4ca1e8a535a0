#pragma once
#include <atomic>
#include <memory>
#include <utility>

namespace Engine {

namespace Detail {
// Fills the place, unless another thread has been quicker.
void* MakeSingle(std::atomic<void*>& place, void* (*make)(), void (*destroy)(void*));
template <class T>
inline constinit std::atomic<void*> single = nullptr;
}  // namespace Detail

// The one T of the process, made on first use, on whichever thread that is. It lives until the process ends; tests drop all of them
// together.
template <class T>
T& Single() {
  void* object = Detail::single<T>;
  if (!object)
    object = Detail::MakeSingle(
        Detail::single<T>, []() -> void* { return new T(); }, [](void* made) { delete static_cast<T*>(made); });
  return *static_cast<T*>(object);
}

// For tests: the next use finds a process that has used nothing. Later ones go first.
void ResetSingles();

}  // namespace Engine
