#include "game/battle/hud/BattlePlayingUIHolder.h"

#include "game/battle/runtime/SceneSingle.h"

namespace Radez::QV {

REGISTER(BattlePlayingUIHolder)

Ref<BattlePlayingUIHolder> BattlePlayingUIHolder::Instance() { return Battle::SceneSingle<BattlePlayingUIHolder>(); }

void BattlePlayingUIHolder::OnCreated() { Battle::SceneSingle<BattlePlayingUIHolder>() = this; }

}  // namespace Radez::QV
