/*
 * Maps the kind of a timed effect to a scheduler; the actor is dereferenced just for a value
 * outside the three listed cases.
 */
#include "game/battle/runtime/BattleTimeSchedulers.h"

#include "game/battle/actors/Actor.h"

namespace Radez::QV::Battle {

Engine::Scheduler& BattleTimeSchedulers::GetTimeScheduler(const Ref<Actor>& actor, SchedulerType type) {
  switch (type) {
    case SchedulerType::Smash:
    case SchedulerType::HitStop:
    case SchedulerType::StatusModifier: return TimeManagements::VirtualTimeScaleSchedulers::Actors();
  }
  return actor->TimeScheduler();
}

}  // namespace Radez::QV::Battle
