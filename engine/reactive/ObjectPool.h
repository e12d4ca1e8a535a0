#pragma once
#include <deque>

#include "engine/data/Log.h"
#include "engine/reactive/Routine.h"

namespace Engine {

// Keeps engine objects that are needed again and again, so that they are not made anew each time. Who rests longest goes out first. What
// was destroyed meanwhile, with a scene for example, is passed over.
template <class T>
class ObjectPool {
public:
  virtual ~ObjectPool() = default;

  Ref<T> Rent() {
    while (!resting.empty() && (!resting.front() || resting.front()->Host()->IsLeaving())) resting.pop_front();
    Ref<T> instance;
    if (resting.empty()) {
      instance = CreateInstance();
    } else {
      instance = resting.front();
      resting.pop_front();
    }
    OnBeforeRent(*instance);
    return instance;
  }
  void Return(const Ref<T>& instance) {
    if (!instance) return;
    if (std::ranges::find(resting, instance) != resting.end()) return Log::Warn("{} was returned twice to its pool", instance->Name());
    OnBeforeReturn(*instance);
    resting.push_back(instance);
  }
  // Discards those that rest. Rented ones live on and may come back.
  void Clear() {
    for (const Ref<T>& instance : std::exchange(resting, {}))
      if (instance) OnClear(*instance);
  }
  // Makes some each frame, beginning in the call, until that many rest. Gives one value then.
  Observable<Unit> Preload(int count, int perFrame) {
    return FromRoutine([this, watch = std::weak_ptr<void>(life), count, perFrame] { return Fill(this, watch, count, perFrame); });
  }
  int RestingCount() const {
    return static_cast<int>(std::ranges::count_if(resting, [](const Ref<T>& instance) { return static_cast<bool>(instance); }));
  }

protected:
  virtual Ref<T> CreateInstance() = 0;
  virtual void OnBeforeRent(T& instance) = 0;
  virtual void OnBeforeReturn(T& instance) = 0;
  virtual void OnClear(T& instance) = 0;

private:
  static Routine Fill(ObjectPool* pool, std::weak_ptr<void> watch, int count, int perFrame) {
    while (!watch.expired()) {
      for (int made = 0; made < std::max(perFrame, 1) && pool->RestingCount() < count; ++made) pool->Return(pool->CreateInstance());
      if (pool->RestingCount() >= count) break;
      co_await NextFrame{};
    }
  }

  std::deque<Ref<T>> resting;
  std::shared_ptr<void> life = std::make_shared<char>();
};

}  // namespace Engine
