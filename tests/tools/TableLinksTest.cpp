/*
 * Plants broken ids in a handful of tables and checks that FindLooseEnds names exactly these, each
 * with file and line. The good links matter as much, since the unordered comparison allows no
 * message beyond the list.
 */
#include "tools/TableLinks.h"

#include <gmock/gmock.h>

#include "engine/data/Files.h"
#include "tests/support/TemporaryFolders.h"

namespace Radez::QV::Tools {
namespace {

TEST(TableLinksTest, EveryIdThatLeadsNowhereIsFound) {
  const Engine::TemporaryFolders folders;
  const Path content = Engine::Folders::Data();
  const auto write = [&](const std::string& table, const std::string& rows) {
    Engine::WriteFile(content / "tables" / (table + ".yaml"), rows);
  };
  write("Quests", "rows:\n- {Id: 1, LocationId: 5}\n- {Id: 2, FromQuestId: 1, QuestMission2Id: 9}\n- {Id: 2, FromQuestId: 7}");
  write("Enemies", "rows: [{Id: 1}, {Id: 2, EnemySkillSetId: 3}, {Id: 3, EnemySkillSetId: 4}]");
  // Enemies link to the set's id 3, not to the row's id 30.
  write("EnemySkills", "rows: [{Id: 30, EnemySkillSetId: 3}]");
  write("Items", "rows: [{Id: 8}]");
  // PresentType picks the table: 8 is found among Items for type 1 but missing from HeroEvolutions
  // for type 2.
  write("QuestRewards", "rows: [{Id: 1, QuestId: 1, PresentType: 1, PresentId: 8}, {Id: 2, PresentType: 2, PresentId: 8}]");
  EXPECT_THAT(FindLooseEnds(content), testing::UnorderedElementsAre("tables/Quests.yaml:2: LocationId 5 is not in Locations",
                                                                    "tables/Quests.yaml:3: QuestMission2Id 9 is not in QuestMissions",
                                                                    "tables/Quests.yaml:4: an earlier row has the id 2",
                                                                    "tables/Quests.yaml:4: FromQuestId 7 is not in Quests",
                                                                    "tables/Enemies.yaml:1: EnemySkillSetId 4 is not in EnemySkills",
                                                                    "tables/QuestRewards.yaml:1: QuestId 0 is not in Quests",
                                                                    "tables/QuestRewards.yaml:1: PresentId 8 is not in HeroEvolutions"));
}

}  // namespace
}  // namespace Radez::QV::Tools
