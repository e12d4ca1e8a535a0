#pragma once
// The player's progress through the quests.
#include "game/data/Fwd.h"
#include "game/data/Table.h"
#include "protocol/records/Quests.h"
#include "protocol/tables/Quests.h"

namespace Radez::QV::Models {

struct UserQuest : Protocol::UserQuest {
  bool IsMatchStatus(Protocol::QuestStatus status) const { return IsMember(Status, status); }
  std::string StatusName() const;

  enum class MissionType : std::int32_t { Mission1 = 1, Mission2 = 2, Mission3 = 4 };
  bool HasAchieved(MissionType mission) const { return MissionStatuses & static_cast<std::int32_t>(mission); }
  bool Mission1() const { return HasAchieved(MissionType::Mission1); }
  bool Mission2() const { return HasAchieved(MissionType::Mission2); }
  bool Mission3() const { return HasAchieved(MissionType::Mission3); }

  enum class RewardType : std::int32_t { FirstClear = 1, RoundClear };
  RewardType NowRewardType() const;
  // What the next clear gives: the first one's rewards while they wait, if there are any.
  RowList<QuestReward> ClearRewards() const;

  RowPtr<Models::Quest> Quest() const;
};
struct UserQuests : Table<UserQuest> {
  using UserQuest = Models::UserQuest;
  using Status = Protocol::QuestStatus;
  using MissionType = UserQuest::MissionType;
  using RewardType = UserQuest::RewardType;
  static RowList<UserQuest> GetLocationQuests(const Location& location);
};

// The run that the server knows of.
struct UserCurrentQuest : Protocol::UserCurrentQuest {
  RowPtr<Models::Quest> Quest() const;
};
struct UserCurrentQuests : Table<UserCurrentQuest> {
  using UserCurrentQuest = Models::UserCurrentQuest;
};

}  // namespace Radez::QV::Models
