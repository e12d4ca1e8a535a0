/*
 * Loads the records of all tables and looks for ids that two rows share and for ids that lead to
 * no row. Links reads everything first, because a column may lead to a table that comes later;
 * Check then goes through the tables one by one and gathers sentences instead of stopping at the
 * first mistake. The ids of a target are collected once, when a column first leads there.
 * CheckTables turns the sentences into a single error.
 */
#include "tools/TableLinks.h"

#include <cctype>
#include <cstring>
#include <unordered_set>

#include "protocol/tables/Items.h"
#include "tools/Tables.h"

namespace Radez::QV::Tools {
namespace {

using Protocol::TableInfo;

struct Table {
  const TableInfo* Info;
  std::shared_ptr<void> Records;

  std::size_t Count() const { return Info->Rows->Count(Records.get()); }
  std::uint64_t Number(const Engine::Field& column, std::size_t row) const {
    std::uint64_t number = 0;
    // The column may be narrower than 64 bits: its bytes go to the front of a zeroed number, which
    // on a little-endian machine leaves the value as it was. It must not be wider than 8 bytes.
    std::memcpy(&number, column.In(Info->Rows->At(Records.get(), row)), column.Type->Size);
    return number;
  }
};

// Where the name of a column says too little.
struct Exception {
  std::string_view Table, Column, Target, TargetColumn;
};
// These are asked before the name is taken apart. TargetOf could not serve the first two, as a
// link found by name always leads to a column Id.
constexpr Exception exceptions[] = {
    {"Enemies", "EnemySkillSetId", "EnemySkills", "EnemySkillSetId"},
    {"Enemies", "AilmentResistSetId", "AilmentResists", "AilmentResistSetId"},
    {"ItemSources", "SourceId", "Quests", "Id"},
};

// Columns in which 0 stands for none. So it does where something follows something else.
constexpr std::pair<std::string_view, std::string_view> optional[] = {
    {"Areas", "EventQuestId"},
    {"Enemies", "AilmentResistSetId"},
    {"Enemies", "EnemySkillSetId"},
    {"EventQuests", "ShopId"},
    {"GachaWeightBonuses", "SacrificeGachaRewardRarityId"},
    {"Quests", "LocationId"},
    {"Quests", "NoAreaEventQuestLevelId"},
    {"Quests", "QuestMission1Id"},
    {"Quests", "QuestMission2Id"},
    {"Quests", "QuestMission3Id"},
    {"UserShopProducts", "CurrentShopPriceId"},
};
// This excuses only the number 0; any other number has to exist in the target.
bool MayBeNone(const Table& table, std::string_view column) {
  return column.starts_with("From") || std::ranges::find(optional, std::pair(table.Info->Name, column)) != std::end(optional);
}

class Links {
public:
  explicit Links(const Path& content) : content(content) {
    for (const TableInfo& info : Protocol::AllTables()) {
      tables.push_back({&info, ReadRecords(content, info)});
      const std::string_view record = info.Columns().Name;
      // Keeps what follows the last colon, so that a record "A::HeroSkin" is found as "HeroSkin".
      // Without a colon, npos + 1 is 0 and the whole name stays. Places are stored, not pointers,
      // since the vector moves its tables as it grows.
      byRecord.emplace(record.substr(record.rfind(':') + 1), tables.size() - 1);
      byName.emplace(info.Name, tables.size() - 1);
    }
  }

  std::vector<std::string> Check() {
    for (const Table& table : tables) {
      CheckIds(table);
      for (const Engine::Field& column : table.Info->Columns().Fields) CheckColumn(table, column);
      CheckPresents(table);
    }
    return std::move(problems);
  }

private:
  using Numbers = std::unordered_set<std::uint64_t>;

  // The table and the column must exist, for neither lookup is checked. The reference stays good
  // while other sets are added, because a std::map does not move its elements. The keys are views,
  // so the names have to outlive this object.
  const Numbers& NumbersOf(std::string_view table, std::string_view column) {
    const auto [found, isNew] = numbers.try_emplace({table, column});
    if (isNew) {
      const Table& target = tables[byName.find(table)->second];
      const Engine::Field& field = *target.Info->Columns().Find(column);
      for (std::size_t row = 0; row < target.Count(); ++row) found->second.insert(target.Number(field, row));
    }
    return found->second;
  }

  void CheckIds(const Table& table) {
    const Engine::Field* id = table.Info->Columns().Find("Id");
    Numbers known;
    // A table without a column Id is passed over. Of three rows with the id 7, the second and the
    // third are reported.
    for (std::size_t row = 0; id && row < table.Count(); ++row)
      if (!known.insert(table.Number(*id, row)).second)
        Report(table, row, "an earlier row has the id " + std::to_string(table.Number(*id, row)));
  }

  // The table that the column's name speaks of, without the words and figures around it.
  const Table* TargetOf(std::string_view column) const {
    std::string name(column.substr(0, column.size() - 2));
    std::erase_if(name, [](unsigned char letter) { return std::isdigit(letter); });
    // Drops one word after another from the front, so the longest name wins: CurrentShopPriceId is
    // tried as CurrentShopPrice, ShopPrice and Price. The search for the next capital begins at
    // the second letter; from the first it would find the same word again and never end.
    while (!name.empty()) {
      if (const auto found = byRecord.find(name); found != byRecord.end()) return &tables[found->second];
      const auto next = std::find_if(name.begin() + 1, name.end(), [](unsigned char letter) { return std::isupper(letter); });
      name.erase(name.begin(), next);
    }
    return nullptr;
  }

  void CheckColumn(const Table& table, const Engine::Field& column) {
    if (column.Name == "Id" || !column.Name.ends_with("Id")) return;
    for (const Exception& exception : exceptions)
      if (exception.Table == table.Info->Name && exception.Column == column.Name)
        return CheckLink(table, column, exception.Target, exception.TargetColumn);
    // A column whose name leads to no table, or to one without an Id, is not checked.
    if (const Table* target = TargetOf(column.Name); target && target->Info->Columns().Find("Id"))
      CheckLink(table, column, target->Info->Name, "Id");
  }

  void CheckLink(const Table& table, const Engine::Field& column, std::string_view target, std::string_view targetColumn) {
    const Numbers& known = NumbersOf(target, targetColumn);
    for (std::size_t row = 0; row < table.Count(); ++row)
      if (const std::uint64_t id = table.Number(column, row); !known.contains(id) && (id != 0 || !MayBeNone(table, column.Name)))
        ReportLink(table, row, column.Name, id, target);
  }

  // What is given is named by its kind and the id in the table of that kind.
  void CheckPresents(const Table& table) {
    const Engine::Field *type = table.Info->Columns().Find("PresentType"), *id = table.Info->Columns().Find("PresentId");
    if (!type || !id) return;
    for (std::size_t row = 0; row < table.Count(); ++row) {
      std::string_view target;
      switch (static_cast<Protocol::PresentType>(table.Number(*type, row))) {
        case Protocol::PresentType::Item: target = "Items"; break;
        case Protocol::PresentType::Hero: target = "HeroEvolutions"; break;
        case Protocol::PresentType::Equip: target = "EquipEvolutions"; break;
        case Protocol::PresentType::Building: target = "Placements"; break;
        // Kinds such as Jewel or Wallet have no row to look up; this goes on with the next row.
        // For the kinds above, 0 is a mistake like any other missing id, as MayBeNone is not
        // asked.
        default: continue;
      }
      if (const std::uint64_t present = table.Number(*id, row); !NumbersOf(target, "Id").contains(present))
        ReportLink(table, row, id->Name, present, target);
    }
  }

  void ReportLink(const Table& table, std::size_t row, std::string_view column, std::uint64_t id, std::string_view target) {
    Report(table, row, std::string(column) + " " + std::to_string(id) + " is not in " + std::string(target));
  }
  void Report(const Table& table, std::size_t row, const std::string& mistake) {
    // The file is read again only for a table with a mistake, and once at most. Row numbers match
    // because written rows come first in the records; a row past their end was derived and has no
    // line to name.
    const auto [rows, isNew] = written.try_emplace(table.Info->Name);
    if (isNew) rows->second = FindWrittenRows(content, *table.Info);
    const std::string derived = "what follows in " + std::string(table.Info->Name);
    problems.push_back((row < rows->second.size() ? rows->second[row].place : derived) + ": " + mistake);
  }

  const Path& content;
  std::vector<Table> tables;
  std::map<std::string, std::size_t, std::less<>> byRecord, byName;
  std::map<std::pair<std::string_view, std::string_view>, Numbers> numbers;
  std::map<std::string_view, std::vector<WrittenRow>> written;  // of tables with a mistake
  std::vector<std::string> problems;
};

}  // namespace

std::vector<std::string> FindLooseEnds(const Path& content) { return Links(content).Check(); }

void CheckTables(const Path& content) {
  std::string mistakes;
  for (const std::string& mistake : FindLooseEnds(content)) mistakes += "\n  " + mistake;
  // The file name is empty because the mistakes can come from several tables.
  if (!mistakes.empty()) throw Engine::FormatError("", "these rows do not fit together:" + mistakes);
}

}  // namespace Radez::QV::Tools
