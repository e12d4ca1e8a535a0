/*
 * Finds a component's actor when none is cached and keeps it; a search without result is repeated
 * on the next call.
 */
#include "game/battle/status/ActorController.h"

#include "game/battle/actors/Actor.h"

namespace Radez::QV::Battle {

const Ref<Actor>& ActorBehaviour::FindActor() const { return cachedActor = GetComponentInParents<QV::Actor>(); }

}  // namespace Radez::QV::Battle
