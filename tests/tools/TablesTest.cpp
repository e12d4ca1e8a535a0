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
  const auto mistakeIn = [&](const std::string& yaml) -> std::string {
    try {
      Read<Protocol::Hero>(yaml);
    } catch (const Engine::FormatError& error) { return error.what(); }
    return "";
  };
  EXPECT_THAT(mistakeIn("columns: [Id, Colour]\nrows: []"), testing::HasSubstr("tables/Heroes.yaml:1: Heroes has no column Colour"));
  EXPECT_THAT(mistakeIn("columns: [Id]\nrows:\n  - [1, 2]"), testing::HasSubstr("tables/Heroes.yaml:3: expected a row of 1 cells"));
  EXPECT_THAT(mistakeIn("rows: [{Id: 70000}]"), testing::HasSubstr("beyond the range"));
  EXPECT_THAT(mistakeIn("row: []"), testing::HasSubstr("but no row"));
}

}  // namespace
}  // namespace Radez::QV::Tools
