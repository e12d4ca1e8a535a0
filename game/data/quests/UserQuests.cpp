/*
 * Turns the player's quest progress rows into answers for the game: which rewards the next clear
 * pays, and which progress belongs to a location. A row holds only a QuestId, so the quest itself
 * is looked up by id on request, and callers must expect none.
 */
#include "game/data/quests/UserQuests.h"

#include "game/data/Words.h"
#include "game/data/quests/Quests.h"
#include "game/data/quests/Worlds.h"

namespace Radez::QV::Models {

REGISTER_TABLE(UserQuest)
REGISTER_TABLE(UserCurrentQuest)

std::string UserQuest::StatusName() const { return ProgressName(Status); }
UserQuest::RewardType UserQuest::NowRewardType() const {
  const bool isOpen = IsMatchStatus(UserQuests::Status::Newed) || IsMatchStatus(UserQuests::Status::Opened);
  return isOpen ? RewardType::FirstClear : RewardType::RoundClear;
}
RowList<QuestReward> UserQuest::ClearRewards() const {
  const RowPtr<Models::Quest> quest = Quest();
  if (!quest) return {};
  const auto rewardsFor = [&](Protocol::RewardReason reason) {
    return quest->QuestRewards().Where([reason](const QuestReward& reward) { return reward.IsMatchRewardReason(reason); });
  };
  // A quest without first-clear rows falls through to the round rewards, even while its status is
  // still Newed or Opened.
  if (NowRewardType() == RewardType::FirstClear)
    if (const auto first = rewardsFor(Protocol::RewardReason::QuestFirstClear); !first.empty()) return first;
  return rewardsFor(Protocol::RewardReason::QuestRoundClear);
}
RowPtr<Quest> UserQuest::Quest() const { return Quests::First<&Quest::Id>(QuestId); }

RowList<UserQuest> UserQuests::GetLocationQuests(const Location& location) {
  // The location's quests are fetched once, in the capture, not again for each progress row.
  return All().Where([quests = location.Quests()](const UserQuest& progress) {
    return static_cast<bool>(quests.First([&](const Quest& quest) { return quest.Id == progress.QuestId; }));
  });
}

RowPtr<Quest> UserCurrentQuest::Quest() const { return Quests::First<&Quest::Id>(QuestId); }

}  // namespace Radez::QV::Models
