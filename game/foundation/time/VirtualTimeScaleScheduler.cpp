/*
 * Runs timers on the frame loop whose clock is the unscaled frame time multiplied by a time-scale
 * node. A scheduler only holds its node; each Schedule call makes a VirtualTimer, which adds up
 * its own time in Step and fires once or again and again. The six shared schedulers are made
 * together on first use and are bound to the fixed nodes.
 */
#include "game/foundation/time/VirtualTimeScaleScheduler.h"

#include "engine/core/FrameLoop.h"
#include "engine/core/Single.h"
#include "game/foundation/time/FrameRate.h"

namespace Radez::QV::TimeManagements {

using Engine::Handle;
using Engine::Seconds;
using Engine::Subscription;

namespace {

enum class Firing { Once, EachPeriod };

class VirtualTimer final : public Engine::Stepper {
public:
  // A negative due time becomes 0, which Step treats as having no time to wait for.
  VirtualTimer(std::shared_ptr<const TimeScale> timeScale, Seconds due, Firing firing, Engine::Scheduler::Action action,
               Engine::Scheduler::Monitor monitor)
      : timeScale(std::move(timeScale)),
        due(static_cast<float>(std::max(due.count(), 0.0))),
        firing(firing),
        action(std::move(action)),
        monitor(std::move(monitor)) {}

  void Step() override {
    // With nothing to wait for, the clock is passed over, so the action runs at the next step even
    // when the node's value is 0.
    if (due > 0) {
      // The scale is read at each step, so a change acts on timers under way: of 2 s due, 1 s at
      // full speed leaves 2 s at half speed.
      elapsed += DeltaTime::Unscaled() * timeScale->Value();
      if (monitor) monitor(due, elapsed);
      // hasEnded is asked after the monitor, which may have disposed the timer; the action must
      // not run then.
      if (elapsed < due || hasEnded) return;
    }
    // With a period of 1 s and steps of 0.3 s it fires at 1.2 s and counts from 0 again, not from
    // 0.2.
    elapsed = 0;
    // Set before the action runs, so a one-time timer counts as ended even while its action is at
    // work.
    hasEnded = firing == Firing::Once;
    // It may dispose the timer, which must not free what runs.
    const Handle<VirtualTimer> self(this);
    isRunning = true;
    Engine::Guarded(action);
    isRunning = false;
    // Lets go of what the action captured, also when Dispose was called from inside it and had to
    // leave this undone.
    if (hasEnded) action = nullptr;
  }
  void Dispose() override {
    hasEnded = true;
    // Clearing a function while it runs would destroy its captures under it; Step does it
    // afterwards.
    if (!isRunning) action = nullptr;
  }
  bool HasEnded() const override { return hasEnded; }

private:
  std::shared_ptr<const TimeScale> timeScale;
  float due, elapsed = 0;
  Firing firing;
  bool hasEnded = false;
  bool isRunning = false;
  Engine::Scheduler::Action action;
  Engine::Scheduler::Monitor monitor;
};

// Loop and subscription refer to the same timer, so the caller can end what the loop steps.
Subscription Start(VirtualTimer* timer) {
  const Handle<Engine::Stepper> stepper(timer);
  Engine::FrameLoop::Start(stepper);
  return Subscription(stepper);
}

struct Shared {
  VirtualTimeScaleScheduler root{TimeScales::Root()}, actors{TimeScales::Actors()}, ally{TimeScales::Ally()}, enemy{TimeScales::Enemy()},
      gimmick{TimeScales::Gimmicks()}, quest{TimeScales::Quest()};
};
Shared& All() { return Engine::Single<Shared>(); }

}  // namespace

float VirtualTimeScaleScheduler::DeltaTime() const { return TimeManagements::DeltaTime::Unscaled() * timeScale->Value(); }

Subscription VirtualTimeScaleScheduler::Schedule(Seconds due, Action action, Monitor monitor) {
  return Start(new VirtualTimer(timeScale, due, Firing::Once, std::move(action), std::move(monitor)));
}

Subscription VirtualTimeScaleScheduler::SchedulePeriodic(Seconds period, Action action) {
  return Start(new VirtualTimer(timeScale, period, Firing::EachPeriod, std::move(action), {}));
}

VirtualTimeScaleScheduler& VirtualTimeScaleSchedulers::Root() { return All().root; }
VirtualTimeScaleScheduler& VirtualTimeScaleSchedulers::Actors() { return All().actors; }
VirtualTimeScaleScheduler& VirtualTimeScaleSchedulers::Ally() { return All().ally; }
VirtualTimeScaleScheduler& VirtualTimeScaleSchedulers::Enemy() { return All().enemy; }
VirtualTimeScaleScheduler& VirtualTimeScaleSchedulers::Gimmick() { return All().gimmick; }
VirtualTimeScaleScheduler& VirtualTimeScaleSchedulers::Quest() { return All().quest; }

}  // namespace Radez::QV::TimeManagements
