#pragma once
// Quests: their enemies, what they ask for and what they give, and the player's progress in them.
#include <deque>
#include <map>

#include "game/data/Fwd.h"
#include "game/data/Table.h"
#include "protocol/tables/Enemies.h"
#include "protocol/tables/Kinds.h"
#include "protocol/tables/Quests.h"

namespace Radez::QV::Models {

struct Quest : Protocol::Quest {
  bool IsTutorial() const;
  bool IsMatchQuestType(Protocol::QuestType type) const { return IsMember(QuestType, type); }
  bool IsMatchHelperType(Protocol::HelperType type) const { return IsMember(HelperType, type); }
  std::string DifficultyName() const;
  std::string MapImageBannerAssetBundleName() const;
  std::int32_t MapTheme() const { return ThemeNo; }
  std::int32_t MapLocation() const { return GeographyNo; }
  std::int32_t MapSituation() const { return SituationNo; }
  std::int32_t MapTime() const { return TimezoneNo; }
  std::string WinConditionText() const;  // the first one's; empty without one

  // Missions come in threes. One that is named twice stands in its first place alone.
  bool HasMission() const { return Mission1() && Mission2() && Mission3(); }
  RowPtr<QuestMission> Mission1() const;
  RowPtr<QuestMission> Mission2() const;
  RowPtr<QuestMission> Mission3() const;

  RowPtr<Quest> FromQuest() const;
  // Through the place on the map, or past it. None for a quest of the story, and for one that lies nowhere.
  RowPtr<EventQuest> TryGetEventQuest() const;
  RowPtr<Models::Location> Location() const;
  RowPtr<Models::NoAreaEventQuestLevel> NoAreaEventQuestLevel() const;
  RowList<QuestEnemy> QuestEnemies() const;
  RowList<QuestReward> QuestRewards() const;
  RowList<QuestWinCondition> QuestWinConditions() const;
  RowList<UserQuest> UserQuests() const;
  RowList<UserCurrentQuest> UserCurrentQuests() const;
};
struct Quests : Table<Quest> {
  using Quest = Models::Quest;
  using QuestType = Protocol::QuestType;
  using HelperType = Protocol::HelperType;
  static constexpr std::uint32_t TutorialQuestIds[] = {Protocol::TutorialQuestId};
  static RowList<QuestEnemy> FindEnemies(std::uint32_t id);
};

// So many enemies of one kind, rank and level. The breakable boxes of the map are among them.
struct QuestEnemy : Protocol::QuestEnemy {
  bool IsMatchEnemyRank(Protocol::EnemyRank rank) const { return IsMember(EnemyRank, rank); }
  RowPtr<Models::Quest> Quest() const;
  RowPtr<Models::Enemy> Enemy() const;
};
struct QuestEnemies : Table<QuestEnemy> {
  using QuestEnemy = Models::QuestEnemy;
  using EnemyRank = Protocol::EnemyRank;

  struct EnemyKey {
    std::uint16_t EnemyId = 0;
    std::uint8_t EnemyRank = 0;
    std::uint16_t Level = 0;

    // Raises std::overflow_error for an id or a level that no row can have: such an actor has no key.
    static EnemyKey GetFromStatus(std::int32_t characterId, std::uint8_t rank, std::int32_t level);
    friend auto operator<=>(const EnemyKey&, const EnemyKey&) = default;
  };
  // What the enemies of one key will drop, from the first that falls to the last.
  struct PrecalculatedDrops {
    std::deque<std::uint32_t> Golds, Manas;
  };
  using DropsByKey = std::map<EnemyKey, PrecalculatedDrops>;

  static RowList<QuestEnemy> GetEnemies(const Quest& quest);
  // Every player of a battle draws the same from its seed, so nobody need tell.
  static DropsByKey PrecalculateDrops(const RowList<QuestEnemy>& enemies, std::uint64_t seed);
};

struct QuestReward : Protocol::QuestReward {
  bool IsMatchPresentType(Protocol::PresentType type) const { return IsMember(PresentType, type); }
  bool IsMatchRewardReason(Protocol::RewardReason reason) const { return IsMember(RewardReason, reason); }
  RowPtr<Models::Quest> Quest() const;
};
struct QuestRewards : Table<QuestReward> {
  using QuestReward = Models::QuestReward;
  using PresentType = Protocol::PresentType;
  using RewardReason = Protocol::RewardReason;
};

struct QuestWinCondition : Protocol::QuestWinCondition {
  RowPtr<Models::WinCondition> WinCondition() const;
  RowPtr<Models::Quest> Quest() const;
};
struct QuestWinConditions : Table<QuestWinCondition> {
  using QuestWinCondition = Models::QuestWinCondition;
};
struct WinCondition : Protocol::WinCondition {
  RowList<QuestWinCondition> QuestWinConditions() const;
};
struct WinConditions : Table<WinCondition> {
  using WinCondition = Models::WinCondition;
};

struct QuestMission : Protocol::QuestMission {
  bool IsMatchQuestMissionType(Protocol::MissionKind kind) const { return IsMember(QuestMissionType, kind); }
};
struct QuestMissions : Table<QuestMission> {
  using QuestMission = Models::QuestMission;
  using QuestMissionType = Protocol::MissionKind;
};
struct QuestMissionType : Protocol::QuestMissionType {};
struct QuestMissionTypes : Table<QuestMissionType> {
  using QuestMissionType = Models::QuestMissionType;
};

struct TreasureLineup : Protocol::TreasureLineup {
  bool IsMatchDropType(Protocol::DropType type) const { return IsMember(DropType, type); }
};
struct TreasureLineups : Table<TreasureLineup> {
  using TreasureLineup = Models::TreasureLineup;
  using DropType = Protocol::DropType;
};

}  // namespace Radez::QV::Models
