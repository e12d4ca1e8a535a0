#pragma once
#include "engine/reactive/Scheduler.h"
#include "game/foundation/time/TimeScale.h"

namespace Radez::QV::TimeManagements {

// Timers that stretch and freeze with a node of the time-scale tree: a knock-down, poison, the next enemy.
//
//   Engine::Timer(2s, &VirtualTimeScaleSchedulers::Root())
//
// The clock of the scheduler, and of every timer that it started, is the engine's frame times the node. Periodic timers start anew at
// each firing and drop the excess; what is scheduled without a time runs even while the node stands still.
class VirtualTimeScaleScheduler : public Engine::Scheduler {
public:
  explicit VirtualTimeScaleScheduler(std::shared_ptr<const TimeScale> timeScale) : timeScale(std::move(timeScale)) {}

  float DeltaTime() const;  // seconds of this frame

  std::shared_ptr<Scheduler> Shared() override { return std::make_shared<VirtualTimeScaleScheduler>(timeScale); }
  using Scheduler::Schedule;
  Engine::Subscription Schedule(Engine::Seconds due, Action action, Monitor monitor) override;
  Engine::Subscription SchedulePeriodic(Engine::Seconds period, Action action) override;

private:
  std::shared_ptr<const TimeScale> timeScale;
};

struct VirtualTimeScaleSchedulers {
  static VirtualTimeScaleScheduler& Root();
  static VirtualTimeScaleScheduler& Actors();
  static VirtualTimeScaleScheduler& Ally();
  static VirtualTimeScaleScheduler& Enemy();
  static VirtualTimeScaleScheduler& Gimmick();
  static VirtualTimeScaleScheduler& Quest();
  static VirtualTimeScaleScheduler& GetActorScheduler(bool isAlly) { return isAlly ? Ally() : Enemy(); }
};

}  // namespace Radez::QV::TimeManagements
