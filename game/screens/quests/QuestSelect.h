#pragma once
#include "game/data/Fwd.h"
#include "game/foundation/EngineNames.h"

namespace Radez::QV::World {

// What follows when the player chooses a quest in the quest scene, unless he leaves that meanwhile. A story is played at once; any other
// quest gets its helper, and the preparation opens.
void QuestSelect(const Models::RowPtr<Models::UserQuest>& selectQuest);

}  // namespace Radez::QV::World
