#pragma once
// Tables, as content/tables has them: one file for each, named like the table ("Heroes.yaml"), with the rows as lists of cells.
//
//   columns: [Id, HeroPersonalId, Rarity, JobType, ElementType]
//   all: {MoveSpeed: 6, HasSuperArmor: false}           # the same in every row
//   rows:
//     - [1, 1, 3, 1, 2]
//     - {Id: 2, Rarity: 4}                              # a row may also name its cells
//     - {like: 2, Id: 3}                                # or differ from an earlier one
//
// A number that stands for a member of an enumeration may be written as its word: [1, Archer, ElementPurple].
// A text that differs by language is written {en: Sword, ja: つるぎ}.
// What is not mentioned has the column's own default. Dates are written "2024-01-31 12:30", as local time; bytes as hexadecimal digits.
// Where rows are of several kinds, a file is a list of such groups. Tables of the player's hold what a new player begins with.
// `rows: heroes` are those of the heroes' own files: HeroTables.h. Some rows follow from others, or from the maps: QuestTables.h. The
// notices of the draws follow from their odds: GachaNotices.h.
#include "protocol/TableFile.h"
#include "protocol/tables/Table.h"
#include "tools/OutputFolder.h"

namespace Radez::QV::Tools {

// The table's records, in a list as TableInfo::Rows describes it. Raises a FormatError with file and line. A table without a file has none.
std::shared_ptr<void> ReadRecords(const Path& content, const Protocol::TableInfo& table, std::string_view language = "en");
// Without what follows from other tables, for whatever these follow from.
std::shared_ptr<void> ReadWritten(const Path& content, const Protocol::TableInfo& table, std::string_view language = "en");
template <class Row>
std::vector<Row> ReadRows(const Path& content, std::string_view language = "en") {
  return std::move(*std::static_pointer_cast<std::vector<Row>>(ReadRecords(content, Protocol::InfoOf<Row>(), language)));
}
// The first rows of a table, for whoever finds one of them wrong. Those behind them follow from others, and are written nowhere.
struct WrittenRow {
  std::uint64_t id = 0;
  std::string place;  // "tables/Quests.yaml:17", "heroes/rio.yaml"
};
std::vector<WrittenRow> FindWrittenRows(const Path& content, const Protocol::TableInfo& table);
// The same as the server sends them.
Bytes ReadTable(const Path& content, const Protocol::TableInfo& table, std::string_view language = "en");

// Each table with rows becomes tables/<short name>.bin: encrypted, as the server sends it. One with texts becomes a file for
// each further language too (Protocol::TableFileName).
void PlanTables(OutputFolder& output, const Path& content);

// The rows of a table that has been planned and made.
template <class Row>
std::vector<Row> PackedRows(const OutputFolder& output, std::string_view language = "en") {
  std::string file = Protocol::TableFileName(Row::ShortName, language);
  if (!output.IsPlanned(file)) file = Protocol::TableFileName(Row::ShortName);
  return output.IsPlanned(file) ? Protocol::UnpackTable<Row>(output.Read(file)) : std::vector<Row>();
}

}  // namespace Radez::QV::Tools
