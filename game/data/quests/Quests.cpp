/*
 * Resolves what belongs to a quest: its missions, its win condition, its enemies and the event
 * that offers it. It also draws in advance the gold and mana that the enemies of a battle will
 * drop. Those drops are filed under an enemy's id, rank and level, and GetFromStatus builds the
 * same key from the numbers of an actor in battle, so that both sides meet in one map. Lookups
 * that find nothing give empty pointers or lists, which the longer chains test step by step.
 */
#include "game/data/quests/Quests.h"

#include <algorithm>
#include <stdexcept>
#include "game/data/quests/UserQuests.h"

#include "game/data/Words.h"
#include "game/data/battle/Enemies.h"
#include "game/data/quests/EventQuests.h"
#include "game/data/quests/Worlds.h"
#include "game/foundation/maths/MersenneTwister.h"
#include "protocol/AssetNamingConventions.h"

namespace Radez::QV::Models {

REGISTER_TABLE(Quest)
REGISTER_TABLE(QuestEnemy)
REGISTER_TABLE(QuestReward)
REGISTER_TABLE(QuestWinCondition)
REGISTER_TABLE(WinCondition)
REGISTER_TABLE(QuestMission)
REGISTER_TABLE(QuestMissionType)
REGISTER_TABLE(TreasureLineup)

bool Quest::IsTutorial() const { return std::ranges::find(Quests::TutorialQuestIds, Id) != std::end(Quests::TutorialQuestIds); }
std::string Quest::DifficultyName() const { return LevelName(Difficulty); }
std::string Quest::MapImageBannerAssetBundleName() const {
  return AssetManagements::AssetNamingConventions::QuestMapImageBannerTexture(ThemeNo);
}
// The quest leads to a link row and the link to the condition; if either is missing, the text is
// empty.
std::string Quest::WinConditionText() const {
  const RowPtr<QuestWinCondition> link = QuestWinConditions().First();
  const RowPtr<WinCondition> condition = link ? link->WinCondition() : nullptr;
  return condition ? condition->Body : "";
}

// Takes the last row with this id, where the other lookups by id take the first. Without a row the
// result is empty, and HasMission counts on that.
RowPtr<QuestMission> Quest::Mission1() const { return QuestMissions::Every<&QuestMission::Id>(QuestMission1Id).Last(); }
RowPtr<QuestMission> Quest::Mission2() const {
  // A repeated id gives no mission, so the same one is not shown twice. With the ids 7, 7 and 9
  // the first and third exist, the second is empty, and HasMission is false.
  if (QuestMission2Id == QuestMission1Id) return nullptr;
  return QuestMissions::Every<&QuestMission::Id>(QuestMission2Id).Last();
}
RowPtr<QuestMission> Quest::Mission3() const {
  if (QuestMission3Id == QuestMission1Id || QuestMission3Id == QuestMission2Id) return nullptr;
  return QuestMissions::Every<&QuestMission::Id>(QuestMission3Id).Last();
}

RowPtr<Quest> Quest::FromQuest() const { return Quests::First<&Quest::Id>(FromQuestId); }
RowPtr<EventQuest> Quest::TryGetEventQuest() const {
  // A quest with such a level takes its event from there, and the way over the map is not tried.
  if (const auto level = NoAreaEventQuestLevel()) return level->EventQuest();
  const auto location = Location();
  // Each step from location to area level to area may find nothing, so each is tested before the
  // next is taken.
  const auto level = location ? location->AreaLevel() : nullptr;
  const auto area = level ? level->Area() : nullptr;
  return area ? area->EventQuest() : nullptr;
}
RowPtr<Location> Quest::Location() const { return Locations::First<&Location::Id>(LocationId); }
RowPtr<NoAreaEventQuestLevel> Quest::NoAreaEventQuestLevel() const {
  return NoAreaEventQuestLevels::First<&NoAreaEventQuestLevel::Id>(NoAreaEventQuestLevelId);
}
RowList<QuestEnemy> Quest::QuestEnemies() const { return QuestEnemies::GetEnemies(*this); }
RowList<QuestReward> Quest::QuestRewards() const { return QuestRewards::Every<&QuestReward::QuestId>(Id); }
RowList<QuestWinCondition> Quest::QuestWinConditions() const { return QuestWinConditions::Every<&QuestWinCondition::QuestId>(Id); }
RowList<UserQuest> Quest::UserQuests() const { return UserQuests::Every<&UserQuest::QuestId>(Id); }
RowList<UserCurrentQuest> Quest::UserCurrentQuests() const { return UserCurrentQuests::Every<&UserCurrentQuest::QuestId>(Id); }

RowList<QuestEnemy> Quests::FindEnemies(std::uint32_t id) {
  const RowPtr<Quest> quest = First<&Quest::Id>(id);
  // An unknown id gives an empty list, so callers can loop over the result without a test.
  return quest ? quest->QuestEnemies() : RowList<QuestEnemy>();
}

RowPtr<Quest> QuestEnemy::Quest() const { return Quests::First<&Quest::Id>(QuestId); }
RowPtr<Enemy> QuestEnemy::Enemy() const { return Enemies::First<&Enemy::Id>(EnemyId); }

QuestEnemies::EnemyKey QuestEnemies::EnemyKey::GetFromStatus(std::int32_t characterId, std::uint8_t rank, std::int32_t level) {
  for (const std::int32_t value : {characterId, level})
    if (value < 0 || value > UINT16_MAX) throw std::overflow_error("no enemy of a quest has the id or level " + std::to_string(value));
  return {static_cast<std::uint16_t>(characterId), rank, static_cast<std::uint16_t>(level)};
}

RowList<QuestEnemy> QuestEnemies::GetEnemies(const Quest& quest) { return Every<&QuestEnemy::QuestId>(quest.Id); }

// One generator serves all rows, so each draw depends on those before it. The order of the rows,
// of the enemies in a row, and of gold before mana must stay the same wherever the battle is
// reckoned.
QuestEnemies::DropsByKey QuestEnemies::PrecalculateDrops(const RowList<QuestEnemy>& enemies, std::uint64_t seed) {
  DropsByKey drops;
  MersenneTwister generator(seed);
  for (const auto row : enemies) {
    const RowPtr<Enemy> enemy = row->Enemy();
    // Rows with the same key share one entry and add to its end: amounts of 2 and 3 give 5 golds
    // and 5 manas. The values in the braces must follow the order of the fields in EnemyKey.
    PrecalculatedDrops& own = drops[{row->EnemyId, row->EnemyRank, row->Level}];
    for (std::uint16_t i = 0; i < row->Amount; ++i) {
      // For an enemy that is not in the table, zeros are filed without a draw, so the queues still
      // hold one entry for each of the row's amount.
      own.Golds.push_back(enemy ? enemy->DrawGold(row->Level, generator) : 0);
      own.Manas.push_back(enemy ? enemy->DrawMana(row->Level, generator) : 0);
    }
  }
  return drops;
}

RowPtr<Quest> QuestReward::Quest() const { return Quests::First<&Quest::Id>(QuestId); }
RowPtr<WinCondition> QuestWinCondition::WinCondition() const { return WinConditions::First<&WinCondition::Id>(WinConditionId); }
RowPtr<Quest> QuestWinCondition::Quest() const { return Quests::First<&Quest::Id>(QuestId); }
// The opposite way to QuestWinCondition::WinCondition: one condition can serve several quests, so
// this gives a list of links, each naming its quest.
RowList<QuestWinCondition> WinCondition::QuestWinConditions() const {
  return QuestWinConditions::Every<&QuestWinCondition::WinConditionId>(Id);
}

}  // namespace Radez::QV::Models
