#pragma once
// A run of a quest, alone or in a room: it is paid for at its start, and rewarded once at its end.
#include "protocol/api/Quests.h"
#include "protocol/tables/Quests.h"
#include "server/Call.h"

namespace Radez::QV::Server {

// The record that a battle is built from, without its players.
Protocol::Battle::Quest BattleOf(const Call& call, const Protocol::Quest& quest, std::uint64_t seed);

struct Entry {
  std::uint32_t QuestId = 0;
  std::uint64_t PartyId = 0;
  std::uint64_t Seed = 0;           // the same one fills the same chests for everybody
  bool IsHelped = false;            // by another player's hero
  bool IsMaster = true;             // leads the room; who plays alone leads himself
  std::string Bid;                  // of a room's battle
  std::uint32_t HelperStageId = 0;  // whoever comes along
};
// Takes the stamina. A run that was not ended is given up.
Protocol::Battle::Quest StartRun(Call& call, const Entry& entry);
// The same for a run that the caller has checked, and that is paid for.
Protocol::Battle::Quest EnterRun(Call& call, const Entry& entry);
const Protocol::Quest* LastQuest(const Call& call);  // none once it is given up
bool IsPaid(const Call& call);
void ContinueRun(Call& call);
void RetireRun(Call& call);
// Believes of the report only what the quest can give. Asked again, it gives the same result and pays nothing.
Protocol::QuestsCompleteResponse CompleteRun(Call& call, const Protocol::QuestsCompleteRequest& report,
                                             const std::vector<Protocol::RewardReason>& bonuses = {});

}  // namespace Radez::QV::Server
