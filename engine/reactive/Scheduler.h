#pragma once
#include <functional>

#include "engine/reactive/Observable.h"

namespace Engine {

// Runs actions later, on the main thread. Negative spans count as 0, which means the next frame; a period of 0 means every frame.
// Time counts from the frame after the call. Disposing prevents an action even in the frame in which it is due.
struct Scheduler {
  using Action = std::function<void()>;
  using Monitor = std::function<void(float due, float elapsed)>;  // each frame, before the test

  virtual ~Scheduler() = default;
  // For streams that use it later. One that may go before the process does gives a copy that runs by the same clock.
  virtual std::shared_ptr<Scheduler> Shared() { return {std::shared_ptr<void>(), this}; }
  virtual Seconds Now() const;
  virtual Subscription Schedule(Action action);
  virtual Subscription Schedule(Seconds due, Action action) { return Schedule(due, std::move(action), Monitor()); }
  virtual Subscription Schedule(Seconds due, Action action, Monitor monitor) = 0;
  virtual Subscription SchedulePeriodic(Seconds period, Action action) = 0;
  template <class State>
  void ScheduleQueueing(const CancelFlag& cancelled, State state, std::function<void(const State&)> action) {
    Schedule([cancelled, state = std::move(state), action = std::move(action)] {
      if (!cancelled.IsRaised()) action(state);
    });
  }
};

namespace Schedulers {
Scheduler& Default();  // real time, unless the game set another
void SetDefault(Scheduler* scheduler);
Scheduler& GameTime();  // follows the engine's scale
}  // namespace Schedulers

// One value after the span, then completion. Each subscriber has its own clock; never inside Subscribe.
Observable<std::int64_t> Timer(Seconds due, Scheduler* scheduler = nullptr);
Observable<std::int64_t> Timer(Seconds due, Scheduler::Monitor monitor, Scheduler* scheduler = nullptr);
Observable<std::int64_t> Timer(Seconds due, Seconds period, Scheduler* scheduler = nullptr);
Observable<std::int64_t> Interval(Seconds period, Scheduler* scheduler = nullptr);

// Global, never end.
Observable<Unit> EveryFrame();
Observable<Unit> EveryLateFrame(int order = 0);
Observable<Unit> EveryPhysicsStep();
enum class FrameKind { Frame, PhysicsStep, FrameEnd };
Observable<Unit> EveryFrames(int count, FrameKind kind = FrameKind::Frame);

// The getter's value inside Subscribe, then once a frame when it differs. Ends with the owner: an engine object, or a shared one.
template <class Owner, class F>
auto Watch(const Owner& owner, F getter) {
  return EveryFrame()
      .StartWith(Unit{})
      .TakeUntilDestroyed(owner)
      .Select([getter = std::move(getter)](Unit) mutable { return getter(); })
      .DistinctUntilChanged();
}
template <class T, class F>
auto Watch(const std::shared_ptr<T>& owner, F getter) {
  return EveryFrame()
      .StartWith(Unit{})
      .TakeWhile([weak = std::weak_ptr<T>(owner)] { return !weak.expired(); })
      .Select([getter = std::move(getter)](Unit) mutable { return getter(); })
      .DistinctUntilChanged();
}

}  // namespace Engine
