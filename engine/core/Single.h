#pragma once
#include <memory>
#include <utility>

namespace Engine {

namespace Detail {
// `forget` clears the place where the object is found, `destroy` frees it.
void KeepSingle(void* object, void (*destroy)(void*), void (*forget)());
template <class T>
inline constinit T* single = nullptr;
}  // namespace Detail

// The one T of the process, made on first use. It lives until the process ends; tests drop all of them together.
template <class T>
T& Single() {
  if (!Detail::single<T>) {
    Detail::single<T> = new T();
    Detail::KeepSingle(
        Detail::single<T>, [](void* object) { delete static_cast<T*>(object); }, [] { Detail::single<T> = nullptr; });
  }
  return *Detail::single<T>;
}

// For tests: the next use finds a process that has used nothing. Later ones go first.
void ResetSingles();

}  // namespace Engine
