/*
 * Checks how YAML becomes table rows: the two ways to write a row, the messages for mistakes, and
 * the rows that are derived from hero files. Each text makes the round trip through the fixture's
 * Read, which writes it under the table's name, packs it with ReadTable and unpacks the bytes into
 * rows again.
 */
#include "tools/Tables.h"

#include <gmock/gmock.h>

#include "protocol/TableFile.h"
#include "protocol/tables/Account.h"
#include "protocol/tables/Heroes.h"
#include "tests/support/FixedKeys.h"
#include "tests/support/TemporaryFolders.h"

namespace Radez::QV::Tools {
namespace {

class TablesTest : public testing::Test {
protected:
  template <class Row>
  std::vector<Row> Read(const std::string& yaml) const {
    Engine::WriteFile(Engine::Folders::Data() / "tables" / (std::string(Row::TableName) + ".yaml"), yaml);
    return Protocol::UnpackTable<Row>(ReadTable(Engine::Folders::Data(), Protocol::InfoOf<Row>()));
  }
  Engine::TemporaryFolders folders;
};

TEST_F(TablesTest, RowsAreListsOfCellsOrNameThem) {
  // A row written as a list follows the order of the columns, while one written as a map names its
  // cells and overrides the values under all. Those belong to their own block: the third row
  // stands in the second block and falls back to the default of the struct.
  const auto heroes = Read<Protocol::Hero>(R"(
- columns: [Id, Rarity, JobType]
  all: {MoveSpeed: 6.5}
  rows:
    - [1, 3, 0002]
    - {Id: 2, MoveSpeed: 7}
- rows: [{Id: 3}]
)");
  ASSERT_EQ(heroes.size(), 3u);
  EXPECT_EQ(heroes[0].JobType, 2);
  EXPECT_EQ(heroes[0].MoveSpeed, 6.5f);
  EXPECT_EQ(heroes[1].Id, 2);
  EXPECT_EQ(heroes[1].MoveSpeed, 7);
  EXPECT_EQ(heroes[2].MoveSpeed, Protocol::Hero().MoveSpeed);
  EXPECT_TRUE(Read<Protocol::HeroSkin>("rows: []").empty());
}

TEST_F(TablesTest, MistakesAreNamedWithTheirLine) {
  // Gives an empty text when nothing was thrown, so a mistake that goes unnoticed fails the
  // comparison that follows.
  const auto mistakeIn = [&](const std::string& yaml) -> std::string {
    try {
      Read<Protocol::Hero>(yaml);
    } catch (const Engine::FormatError& error) { return error.what(); }
    return "";
  };
  EXPECT_THAT(mistakeIn("columns: [Id, Colour]\nrows: []"), testing::HasSubstr("tables/Heroes.yaml:1: Heroes has no column Colour"));
  EXPECT_THAT(mistakeIn("columns: [Id]\nrows:\n  - [1, 2]"),
              testing::HasSubstr("tables/Heroes.yaml:3: a row has 2 cells for 1 columns; look at Id"));
  EXPECT_THAT(mistakeIn("rows: [{Id: 70000}]"), testing::HasSubstr("beyond the range"));
  EXPECT_THAT(mistakeIn("row: []"), testing::HasSubstr("but no row"));
  EXPECT_THAT(mistakeIn("rows: [{Id: 1, JobType: Baker}]"), testing::HasSubstr("tables/Heroes.yaml:1: expected one of Archer"));
}

TEST_F(TablesTest, AHerosRowsFollowFromHisFile) {
  // What goes into more lands just before the closing brace, so it must begin with a comma.
  const auto write = [](const std::string& name, const std::string& id, const std::string& element, const std::string& more = "") {
    Engine::WriteFile(
        Engine::Folders::Data() / "heroes" / (name + ".yaml"),
        "{id: " + id + ", person: 3, name: {en: Ida, ja: イダ}, about: {en: She bakes., ja: パン屋。}, rarity: 4, job: Lancer, " +
            "element: " + element + ", sex: Female, size: S, strength: Heavy, cost: 5, speed: 6, battleSpeed: 3, " +
            "hp: [1, 2, 3, 4], attack: [1, 2, 3, 4], defense: [1, 2, 3, 4], blast: [1, 2, 3, 4], smash: [1, 2, 3, 4], " +
            "awakening: {hp: [1, 2, 3], attack: [1, 2, 3], defense: [1, 2, 3], blast: [1, 2, 3], smash: [1, 2, 3]}" + more + "}");
  };
  write("ida", "16", "ElementGreen", ", skillsOf: 9");
  write("ute", "17", "ElementRed");
  const auto stages = Read<Protocol::HeroEvolution>("{all: {MaxAwakeningLevel: 10}, rows: heroes}");
  // Two heroes with three stages each. Index 1 is ida's second stage: its id is 16 * 10 + 1 = 161,
  // and its MinHp is the second number of hp.
  ASSERT_EQ(stages.size(), 6u);
  EXPECT_EQ(stages[1].Id, 161u);
  EXPECT_EQ(stages[1].MinHp, 2);
  EXPECT_EQ(stages[1].MaxAwakeningLevel, 10);
  // One job and one skeleton, but two elements: the second one's motions have a thousand more.
  const auto skins = Read<Protocol::HeroSkin>("rows: heroes");
  EXPECT_EQ(skins[0].MotionCode, 8);
  // Index 3 is ute's first skin, after ida's three: 8 + 1000 = 1008.
  EXPECT_EQ(skins[3].MotionCode, 1008);

  // The borrowed skills must suit him.
  Engine::WriteFile(
      Engine::Folders::Data() / "tables/ActiveSkills.yaml",
      "{columns: [Id, SkillId, IconBg], rows: [[1, 901, 3], [2, 902, 3], [3, 903, 2], [4, 1701, 1], [5, 1702, 1], [6, 1703, 1]]}");
  // With skillsOf: 9 ida borrows 901 to 903, and 903 has another IconBg than the first two.
  EXPECT_THAT([&] { Read<Protocol::HeroEvolutionSkill>("rows: heroes"); },
              testing::ThrowsMessage<Engine::FormatError>(testing::HasSubstr("his skill 903 is of another element")));
  // Comes last because the file stays in the folder, and its id 16 is already ida's.
  write("eva", "16", "ElementRed");
  EXPECT_THAT([&] { Read<Protocol::Hero>("rows: heroes"); },
              testing::ThrowsMessage<Engine::FormatError>(testing::HasSubstr("eva has this id")));
}

}  // namespace
}  // namespace Radez::QV::Tools
