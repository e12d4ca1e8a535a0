#pragma once
#include "game/data/Fwd.h"
#include "game/foundation/EngineNames.h"

namespace Radez::QV::World {

// What follows when the player chooses a quest on the world map. A story is played at once; any other quest gets its helper, and the
// preparation opens.
Routine QuestSelect(Models::RowPtr<Models::UserQuest> selectQuest);

}  // namespace Radez::QV::World
