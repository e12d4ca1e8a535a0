#include "tools/QuestTables.h"

#include "engine/data/Text.h"
#include "protocol/tables/Account.h"
#include "protocol/tables/Items.h"
#include "protocol/tables/ServerOwn.h"
#include "tools/Tables.h"
#include "tools/art/maps/Atlas.h"

namespace Radez::QV::Tools {
namespace {

namespace QuestRules {

using namespace Protocol;
using MapKit::Refuse;

// It gets the id after the highest: those that are written by hand need not be in order.
template <class Row>
void Append(std::vector<Row>& rows, Row row) {
  row.Id = rows.empty() ? 1 : std::ranges::max(rows, {}, &Row::Id).Id + 1;
  rows.push_back(std::move(row));
}

// A map's ground and its looks are one file, so one number names both. And the road must know where it goes on.
void Derive(const Path& content, std::vector<Quest>& rows) {
  const std::vector<QuestHero> lent = ReadRows<QuestHero>(content);
  for (const Quest& quest : rows)
    if (quest.HelperType == static_cast<std::uint8_t>(HelperType::QuestHelper) &&
        std::ranges::count(lent, quest.Id, &QuestHero::QuestId) == 0)
      Refuse(content, quest, "brings its own helper, who is missing in QuestHeroes.yaml");
  for (Quest& quest : rows)
    if (quest.GraphicNo == 0) quest.GraphicNo = quest.GeographyNo;
  std::map<std::tuple<std::uint32_t, std::uint8_t, std::uint32_t>, std::uint32_t> steps;
  for (const Quest& quest : rows) {
    if (quest.FromQuestId == 0 || quest.QuestType == static_cast<std::uint8_t>(QuestType::Story)) continue;
    const auto [other, isNew] = steps.emplace(std::tuple(quest.FromQuestId, quest.Difficulty, quest.ListOrder), quest.Id);
    if (!isNew)
      Refuse(content, quest,
             Engine::Format("follows {0}, as {1} does: the road goes on with the lower ListOrder", quest.FromQuestId, other->second));
  }
}

// A column from which others follow.
std::uint16_t Needed(const Path& content, const Quest& quest, std::uint16_t value, const std::string& column, const std::string& forWhat) {
  if (value == 0) Refuse(content, quest, "has no " + column + ", from which " + forWhat + " follow");
  return value;
}

std::uint16_t LevelOf(const Path& content, const Quest& quest, EnemyRank rank) {
  const auto level = [&](std::uint16_t value, const char* column) { return Needed(content, quest, value, column, "enemies of its map"); };
  switch (rank) {
    case EnemyRank::MinionBroken: return level(quest.MinionBrokenLevel, "MinionBrokenLevel");
    case EnemyRank::Minion: return level(quest.MinionLevel, "MinionLevel");
    case EnemyRank::Key: return level(quest.KeyLevel, "KeyLevel");
    default: return level(quest.BossLevel, "BossLevel");
  }
}

void Derive(const Path& content, std::vector<QuestEnemy>& rows) {
  const MapKit::Atlas atlas(content);
  for (const Quest& quest : atlas.battles) {
    const auto difficulty = static_cast<LevelType>(Needed(content, quest, quest.Difficulty, "Difficulty", "the enemies"));
    for (const auto& [kind, amount] : atlas.MapOf(quest).play.RosterAt(difficulty)) {
      const auto [enemy, rank, levelsBelow] = kind;
      Append(rows, {.QuestId = quest.Id,
                    .EnemyId = enemy,
                    .EnemyRank = static_cast<std::uint8_t>(rank),
                    .Amount = static_cast<std::uint16_t>(amount),
                    .Level = static_cast<std::uint16_t>(std::max(LevelOf(content, quest, rank) - levelsBelow, 1))});
    }
  }
}

void Derive(const Path& content, std::vector<QuestWinCondition>& rows) {
  const MapKit::Atlas atlas(content);
  const std::vector<WinCondition> goals = ReadRows<WinCondition>(content);
  for (const Quest& quest : atlas.battles) {
    const MapKit::Map& map = atlas.MapOf(quest);
    if (std::ranges::count(goals, map.play.goal, &WinCondition::Id) == 0)
      throw Engine::FormatError(map.file, Engine::Format("its goal {0} is not in WinConditions.yaml", map.play.goal));
    Append(rows, {.QuestId = quest.Id, .WinConditionId = map.play.goal});
  }
}

void Derive(const Path& content, std::vector<TreasureLineup>& rows) {
  const MapKit::Atlas atlas(content);
  for (const Quest& quest : atlas.battles)
    for (const MapKit::Play::Treasure& treasure : atlas.MapOf(quest).play.treasures)
      Append(rows, {.TreasureId = quest.Id,
                    .Weight = static_cast<std::uint32_t>(treasure.chance),
                    .DropType = static_cast<std::uint8_t>(DropType::HasDrop)});
}

void Derive(const Path& content, std::vector<QuestReward>& rows) {
  constexpr std::uint32_t whetstone = 501, fineWhetstone = 502, fineFromLevel = 30;
  const std::vector<Quest> quests = ReadRows<Quest>(content);
  for (const Quest& quest : quests) {
    const auto give = [&](RewardReason reason, PresentType type, std::uint32_t id, std::uint32_t amount) {
      Append(rows, {.QuestId = quest.Id,
                    .PresentType = static_cast<std::uint8_t>(type),
                    .PresentId = id,
                    .RewardReason = static_cast<std::uint8_t>(reason),
                    .Amount = amount});
    };
    // The tutorial costs nothing, and has a reward of its own.
    const bool isStory = quest.QuestType == static_cast<std::uint8_t>(QuestType::Story);
    if (!isStory && quest.StaminaCost == 0) continue;
    give(RewardReason::QuestFirstClear, PresentType::Jewel, 0, isStory ? 10 : 30);
    // Whichever of them is cleared last brings what the place and the area give. A place of one quest has that one's reward.
    if (quest.LocationId != 0) {
      if (std::ranges::count(quests, quest.LocationId, &Quest::LocationId) > 1)
        give(RewardReason::StageFirstClear, PresentType::Jewel, 0, 10);
      give(RewardReason::AreaFirstClear, PresentType::Jewel, 0, 50);
    }
    if (isStory) continue;
    Needed(content, quest, quest.QuestLevel, "QuestLevel", "its rewards");
    if (quest.QuestLevel >= fineFromLevel)
      give(RewardReason::QuestRoundClear, PresentType::Item, fineWhetstone, 3);
    else
      give(RewardReason::QuestRoundClear, PresentType::Item, whetstone, 1 + quest.QuestLevel / 10);
    // All missions together bring one reward, as each that the result shows wants a tap.
    give(RewardReason::QuestAllMissionsClear, PresentType::Wallet, static_cast<std::uint32_t>(WalletType::Gold),
         300 + 30 * quest.QuestLevel);
  }
}

void Derive(const Path& content, std::vector<ItemSource>& rows) {
  std::set<std::pair<std::uint32_t, std::uint32_t>> sources;
  for (const QuestReward& reward : ReadRows<QuestReward>(content))
    if (reward.RewardReason == static_cast<std::uint8_t>(RewardReason::QuestRoundClear) &&
        reward.PresentType == static_cast<std::uint8_t>(PresentType::Item))
      sources.emplace(reward.PresentId, reward.QuestId);
  for (const auto& [item, quest] : sources)
    Append(rows, {.ItemId = item, .SourceType = static_cast<std::uint8_t>(ItemSourceType::Quest), .SourceId = quest});
}

using Rule = void (*)(const Path& content, void* rows);
template <class Row>
std::pair<const std::string_view, Rule> RuleOf() {
  return {Row::ShortName, [](const Path& content, void* rows) { Derive(content, *static_cast<std::vector<Row>*>(rows)); }};
}

// Content without maps has no such rows.
Rule Find(const Path& content, const TableInfo& table) {
  static const std::map<std::string_view, Rule> rules{RuleOf<Quest>(),          RuleOf<QuestEnemy>(),  RuleOf<QuestWinCondition>(),
                                                      RuleOf<TreasureLineup>(), RuleOf<QuestReward>(), RuleOf<ItemSource>()};
  const auto found = rules.find(table.ShortName);
  return found != rules.end() && std::filesystem::exists(content / "maps") ? found->second : nullptr;
}

}  // namespace QuestRules
}  // namespace

std::string SourcesOfDerivedRows(const Path& content, const Protocol::TableInfo& table) {
  if (!QuestRules::Find(content, table)) return "";
  std::vector<Path> files = Engine::FilesIn(content / "maps");
  for (const char* name : {"maps/kit/Gimmicks.yaml", "maps/kit/Themes.yaml", "tables/Quests.yaml", "tables/QuestHeroes.yaml",
                           "tables/QuestRewards.yaml", "tables/Enemies.yaml"})
    files.push_back(content / name);
  std::string sources;
  for (const Path& file : files)
    if (std::filesystem::is_regular_file(file)) sources += Engine::ReadText(file);
  return sources;
}

void AddDerivedRows(const Path& content, const Protocol::TableInfo& table, void* rows) {
  if (const QuestRules::Rule rule = QuestRules::Find(content, table)) rule(content, rows);
}

}  // namespace Radez::QV::Tools
