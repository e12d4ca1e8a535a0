#pragma once
#include "game/battle/runtime/Fwd.h"
#include "game/foundation/EngineNames.h"
#include "game/foundation/time/VirtualTimeScaleScheduler.h"

namespace Radez::QV::Battle {

enum class SchedulerType : std::int32_t { Smash, HitStop, StatusModifier };

// What is done to an actor runs on the time of all actors: its own stands still in a hit stop, and enemies' is slower than heroes'.
struct BattleTimeSchedulers {
  static Engine::Scheduler& GetTimeScheduler(const Ref<Actor>& actor, SchedulerType type);  // for any other type the actor's own
};

}  // namespace Radez::QV::Battle
