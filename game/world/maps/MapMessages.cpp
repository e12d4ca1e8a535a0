/*
 * Works out whose end a MapFinish tells of, and whether the battle goes on after it, from the
 * result, the account and the current quest.
 */
#include "game/world/maps/MapMessages.h"

#include "game/battle/runtime/BattleManager.h"
#include "game/data/battle/BattleRecords.h"

namespace Radez::QV::Events::Maps {

using QV::Maps::MapResult;

bool MapFinish::IsMine() const {
  const auto& quest = QV::Battle::BattleManager::QuestData();
  return !quest || quest->IsMyAccount(AccountIDBytes());
}

bool MapFinish::IsRelatedToMe() const { return Result() == MapResult::Win || IsMine(); }

bool MapFinish::CanBattleContinue() const {
  if (Result() == MapResult::Win) return false;
  if (!IsMine()) return true;
  if (Result() == MapResult::Lose) return CanContinue();
  // Win and Lose are settled above, so here only None lets one's own battle go on.
  return Result() != MapResult::Retire;
}

}  // namespace Radez::QV::Events::Maps
