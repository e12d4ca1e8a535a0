/*
 * Reads the YAML files of content/tables into records and plans the packed table files made from
 * them. TableReader fills type-erased rows through the table's column descriptions and notes
 * beside each row where it was written. ReadRecords then adds the rows and notices that come from
 * other content, and ReadTable packs and seals the result for one language. PlanTables decides
 * which tables and languages are worth a file, and gives each a recipe of the texts it is made
 * from.
 */
#include "tools/Tables.h"

#include <cstring>

#include "engine/data/Localization.h"
#include "engine/data/content/ContentNode.h"
#include "engine/data/content/ContentValues.h"
#include "protocol/TableFile.h"
#include "tools/Announces.h"
#include "tools/GachaNotices.h"
#include "tools/HeroTables.h"
#include "tools/QuestTables.h"
#include "tools/TableWords.h"

namespace Radez::QV::Tools {
namespace {

using Engine::ContentNode;
using Engine::FieldKind;

std::string FileOf(const Protocol::TableInfo& table) { return "tables/" + std::string(table.Name) + ".yaml"; }

class TableReader {
public:
  TableReader(const Path& content, const Protocol::TableInfo& table, std::string_view language)
      : content(content), table(table), language(language), columns(table.Columns()), rows(table.MakeRows()) {}

  void ReadGroup(const ContentNode& group) {
    if (!group.IsMap()) group.Expected("columns and rows");
    std::vector<const Engine::Field*> order;
    const ContentNode *names = group.Find("columns"), *shared = group.Find("all"), *list = group.Find("rows");
    if (names)
      for (const ContentNode& name : names->items) order.push_back(&ColumnOf(name.text, name));
    // A misspelt key would otherwise be passed over in silence, and its rows or columns would be
    // missing.
    for (std::size_t index = 0; index < group.keys.size(); ++index)
      if (const std::string& key = group.keys[index]; key != "columns" && key != "all" && key != "rows")
        group.items[index].Refuse("a table has columns, all and rows, but no " + key);
    if (!list) group.Refuse("there are no rows");
    const auto read = [&](const ContentNode& row, std::string writtenAt) {
      const std::size_t place = table.Rows->Count(rows.get());
      table.Rows->Resize(rows.get(), place + 1);
      // Fetched only after Resize, which may move the rows.
      void* record = table.Rows->At(rows.get(), place);
      // A row with a model does not get the values of "all": they would overwrite what it copied.
      // Its own cells come afterwards and win in both cases.
      if (const ContentNode* model = row.IsMap() ? row.Find("like") : nullptr)
        CopyRow(record, place, *model);
      else if (shared)
        ReadNamed(record, *shared);
      if (row.IsList())
        ReadCells(record, order, row);
      else
        ReadNamed(record, row);
      // One entry for each record, in the same order, so that a row's number finds its place in
      // the file. The id is taken after the cells are read, or a copied row would be noted under
      // its model's id.
      written.push_back({.place = std::move(writtenAt)});
      if (const Engine::Field* id = columns.Find("Id")) std::memcpy(&written.back().id, id->In(record), id->Type->Size);
    };
    // The rows come from the heroes' own files here. InContentFile makes mistakes name that file,
    // and the place noted has no line number.
    if (list->Says("heroes"))
      for (const HeroRow& hero : HeroRows(content, table)) Engine::InContentFile(hero.file, [&] { read(hero.cells, hero.file); });
    else
      for (const ContentNode& row : list->items) read(row, FileOf(table) + ':' + std::to_string(row.line));
  }

  const std::shared_ptr<void>& Records() const { return rows; }
  const std::vector<WrittenRow>& Written() const { return written; }

private:
  const Engine::Field& ColumnOf(const std::string& name, const ContentNode& at) const {
    const Engine::Field* column = columns.Find(name);
    if (!column) at.Refuse(std::string(table.Name) + " has no column " + name);
    return *column;
  }

  // A row that says `like: 101` begins as a copy of the earlier row with that id.
  void CopyRow(void* record, std::size_t place, const ContentNode& model) const {
    const Engine::Field& id = ColumnOf("Id", model);
    // The id sought is read into the new record itself, so that it has the column's type and the
    // bytes can be compared. The search ends before this row, which would otherwise find itself.
    // Rows of earlier groups in the file count too. Unless the row names an Id of its own, it
    // keeps the model's.
    ReadCell(id, record, model);
    for (std::size_t earlier = 0; earlier < place; ++earlier) {
      const void* other = table.Rows->At(rows.get(), earlier);
      if (std::memcmp(id.In(other), id.In(record), id.Type->Size) == 0) return Engine::CopyFields(columns, record, other);
    }
    model.Refuse("no earlier row has the id " + model.text);
  }
  void ReadCells(void* record, const std::vector<const Engine::Field*>& order, const ContentNode& row) const {
    // Stands outside the lambda so that it still tells, after a mistake, which cell failed. Take
    // the columns Id, Rarity, JobType and the cells [7, Archer]: Archer is no number, reading
    // stops at 1, and the message says to look at Rarity. Had both cells been readable, the index
    // would be 2 and the message would name JobType, the first column without a cell.
    std::size_t index = 0;
    const std::size_t count = std::min(order.size(), row.items.size());
    const auto read = [&] {
      for (; index < count; ++index) ReadCell(*order[index], record, row.items[index]);
    };
    if (row.items.size() == order.size()) return read();
    // From the place on where one is missing or too many, columns get what is meant for their neighbours.
    try {
      read();
    } catch (const Engine::ContentMistake&) {}
    // The index may stand one past the last cell read, hence the limit. An empty row has no cell
    // to point to, so the row itself is refused.
    const ContentNode& place = count > 0 ? row.items[std::min(index, count - 1)] : row;
    place.Refuse(Engine::Format("a row has {0} cells for {1} columns; look at {2}", row.items.size(), order.size(),
                                order.empty() ? "them" : order[std::min(index, order.size() - 1)]->Name));
  }
  void ReadNamed(void* record, const ContentNode& cells) const {
    if (!cells.IsMap()) cells.Expected("a row");
    for (std::size_t index = 0; index < cells.items.size(); ++index)
      if (cells.keys[index] != "like") ReadCell(ColumnOf(cells.keys[index], cells.items[index]), record, cells.items[index]);
  }
  void ReadCell(const Engine::Field& column, void* record, const ContentNode& cell) const {
    // A map holds one text for each language, of which the reader's own is taken; any other cell
    // may be an enumeration's word.
    Read(*column.Type, column.In(record), cell.IsMap() ? Engine::Localization::TextIn(language, cell) : Numbered(cell, column.Name));
  }
  static void Read(const Engine::ValueType& type, void* to, const ContentNode& cell) {
    if (type.Kind == FieldKind::Optional) {
      // An optional value is handled as a list of none or one, and the value inside is read by its
      // own type.
      type.Resize(to, cell.IsNothing() ? 0 : 1);
      if (!cell.IsNothing()) Read(*type.Element, type.At(to, 0), cell);
    } else if (type.Kind == FieldKind::List) {
      // Lists are written as hex digits, two for each element: "0aff" gives 10 and 255. The bytes
      // are copied straight in, so an element has to be one byte wide.
      const Bytes bytes = Engine::FromHex(cell.text);
      type.Resize(to, bytes.size());
      if (!bytes.empty()) std::copy(bytes.begin(), bytes.end(), static_cast<std::byte*>(type.At(to, 0)));
    } else {
      Engine::ReadPlainValue(type, to, cell);
    }
  }

  const Path& content;
  const Protocol::TableInfo& table;
  std::string_view language;
  const Engine::RecordType& columns;
  std::shared_ptr<void> rows;
  std::vector<WrittenRow> written;
};

TableReader ReadFileOf(const Path& content, const Protocol::TableInfo& table, std::string_view language) {
  TableReader reader(content, table, language);
  // A table without a file has no written rows, which is no mistake. A file holds one group or a
  // list of them, each with its own columns, and all add to the same rows.
  if (const std::string name = FileOf(table); std::filesystem::exists(content / name)) {
    const ContentNode node = Engine::ParseContent(Engine::ReadText(content / name), name);
    Engine::InContentFile(name, [&] {
      if (node.IsList())
        for (const ContentNode& group : node.items) reader.ReadGroup(group);
      else
        reader.ReadGroup(node);
    });
  }
  return reader;
}

}  // namespace

std::shared_ptr<void> ReadWritten(const Path& content, const Protocol::TableInfo& table, std::string_view language) {
  return ReadFileOf(content, table, language).Records();
}

std::vector<WrittenRow> FindWrittenRows(const Path& content, const Protocol::TableInfo& table) {
  // Places and ids are the same in each language, so the first will do.
  return ReadFileOf(content, table, Engine::Localization::Languages[0]).Written();
}

std::shared_ptr<void> ReadRecords(const Path& content, const Protocol::TableInfo& table, std::string_view language) {
  const std::shared_ptr<void> records = ReadWritten(content, table, language);
  // Derived rows must come after the written ones, as their places are matched by row number. The
  // casts below hold only because the short name tells which record type the rows were made of.
  AddDerivedRows(content, table, records.get());
  if (table.ShortName == Protocol::Gacha::ShortName)
    AddGachaNotices(content, language, *static_cast<std::vector<Protocol::Gacha>*>(records.get()));
  if (table.ShortName == Protocol::EventQuest::ShortName)
    AddEventNotices(content, language, *static_cast<std::vector<Protocol::EventQuest>*>(records.get()));
  return records;
}

Bytes ReadTable(const Path& content, const Protocol::TableInfo& table, std::string_view language) {
  return Protocol::SealTable(Engine::PackRows(*table.Rows, ReadRecords(content, table, language).get()), table.Set);
}

void PlanTables(OutputFolder& output, const Path& content) {
  std::set<std::string, std::less<>> known;
  for (const Protocol::TableInfo& table : Protocol::AllTables()) {
    const Path file = content / FileOf(table);
    // Noted before a table can be skipped below, so that its file is still known at the end.
    known.insert(file.filename());
    const std::string text = std::filesystem::exists(file) ? Engine::ReadText(file) : "";
    const bool hasTexts =
        std::ranges::any_of(table.Columns().Fields, [](const Engine::Field& column) { return column.Type->Kind == FieldKind::Text; });
    const std::string heroes = text.find("rows: heroes") == std::string::npos ? "" : SourcesOfHeroRows(content);
    const std::string sources = table.ShortName == Protocol::Gacha::ShortName        ? SourcesOfGachaNotices(content)
                                : table.ShortName == Protocol::EventQuest::ShortName ? SourcesOfEventNotices(content)
                                                                                     : SourcesOfDerivedRows(content, table);
    if (text.empty() && sources.empty()) continue;
    // The first language always gets a file. Another gets one only if the text has its name with a
    // colon, or if hero rows fill a table that has text columns. The work copies the path and the
    // table, so it does not depend on this loop.
    for (const std::string_view language : Engine::Localization::Languages)
      if (language == Engine::Localization::Languages[0] || text.find(std::string(language) + ":") != std::string::npos ||
          (!heroes.empty() && hasTexts))
        output.Plan(Protocol::TableFileName(table.ShortName, language), Recipe("table").Add(text).Add(heroes).Add(sources),
                    [content, table, language] { return ReadTable(content, table, language); });
  }
  // Catches a misspelt file name, whose rows would otherwise never be read.
  for (const Path& file : Engine::FilesIn(content / "tables"))
    if (!known.contains(file.filename().native()))
      throw Engine::FormatError("tables/" + file.filename().string(), "there is no such table");
}

}  // namespace Radez::QV::Tools
