#include <gtest/gtest.h>

#include "engine/data/MessagePack.h"
#include "protocol/tables/Attacks.h"
#include "protocol/tables/Table.h"

namespace Radez::QV::Protocol {
namespace {

TEST(Tables, AreAllKnownAndTheirColumnsHaveDifferentNames) {
  EXPECT_EQ(AllTables().size(), 139u);
  EXPECT_EQ(SynchronisedTables().size(), 130u);
  std::set<std::string_view> shortNames;
  for (const TableInfo& table : AllTables()) {
    EXPECT_TRUE(shortNames.insert(table.ShortName).second) << table.Name;
    EXPECT_EQ(table.Set == DataSet::Player, table.Name.starts_with("User")) << table.Name;
    std::set<std::string> columns;
    for (const Engine::Field& field : table.Columns().Fields)
      EXPECT_TRUE(columns.insert(Engine::WireName(field.Name)).second) << table.Name << "." << field.Name;
    EXPECT_LE(columns.size(), 255u);
  }
  for (const std::string_view name : BattleTables()) EXPECT_TRUE(FindTable(name)) << name;
  EXPECT_EQ(FindTable("H"), nullptr);
  EXPECT_EQ(InfoOf<Attack>().Columns().Fields.size(), 27u);
}

}  // namespace
}  // namespace Radez::QV::Protocol
