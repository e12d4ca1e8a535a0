#pragma once
// The tables that the game and its servers know. A table's columns are listed once, as the fields of its record; what a row means and
// how it is related to others is the game's. The columns' names on the wire follow from the members' names.
#include "engine/core/Fields.h"
#include "engine/data/Bytes.h"
#include "engine/data/DateTime.h"

namespace Radez::QV::Protocol {

enum class DataSet : std::uint8_t {
  Master,  // the game's design, the same for all players
  Player,  // the player's own records
};

struct TableInfo {
  std::string_view Name;       // "Heroes"
  std::string_view ShortName;  // "h": on the wire, in versions and file names
  DataSet Set;
  const Engine::RecordType& (*Columns)();
  // An empty list of its records, and how to handle it, for whoever knows the table only at run time.
  std::shared_ptr<void> (*MakeRows)();
  const Engine::ValueType* Rows;
};

#define TABLE(Name, shortName, set)                                           \
  static constexpr std::string_view TableName = #Name, ShortName = shortName; \
  static constexpr ::Radez::QV::Protocol::DataSet Set = ::Radez::QV::Protocol::DataSet::set;

template <class Record>
constexpr TableInfo InfoOf() {
  return {Record::TableName,
          Record::ShortName,
          Record::Set,
          &Engine::RecordTypeOf<Record>,
          [] {
            void (*const end)(void*) = [](void* rows) { delete static_cast<std::vector<Record>*>(rows); };  // one type for all tables
            return std::shared_ptr<void>(static_cast<void*>(new std::vector<Record>), end);
          },
          &Engine::valueTypeOf<std::vector<Record>>};
}

// Every table, with those that are synchronised first, in the order in which all caches are cleared.
const std::vector<TableInfo>& AllTables();
const TableInfo* FindTable(std::string_view shortName);
// The short names of the tables that are checked before a battle, in the order of their digests.
std::span<const std::string_view> BattleTables();
// The short names of the synchronised tables, in the order in which all caches are cleared.
std::span<const std::string_view> SynchronisedTables();

}  // namespace Radez::QV::Protocol
