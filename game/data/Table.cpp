/*
 * Loads tables from their files, finds rows by the value of a column, and drops what is in memory
 * when files change. A slot gets its type from Reloader::Register and its TableCore from
 * Detail::Open; Find then indexes a column the first time it is searched. Indices hold places in
 * rows, so ClearCache discards both together. A file that is missing, unreadable or of the wrong
 * digest also loses its entry in SyncableVersions, so that the device claims no more than it
 * holds.
 */
#include "game/data/Table.h"

#include <algorithm>
#include "engine/data/Files.h"
#include "engine/data/Log.h"
#include "game/app/boot/AppInfo.h"
#include "game/data/sorting/Places.h"
#include "protocol/TableFile.h"

namespace Radez::QV::Models {

Engine::Path SyncableFile(std::string_view shortName) {
  return AppInfo::PersistentSyncableCachePath() / (Protocol::ObfuscatedName(shortName) + ".bin");
}

MissingRowException::MissingRowException(std::string_view table, std::uint64_t key)
    : QVError("no row of " + std::string(table) + " was found for " + std::to_string(key)) {}

namespace Detail {

// Copies before writing unless this is the only owner, so a list that somebody else holds never
// changes under him. A null pointer has a count of 0 and gets a new list.
void Add(std::shared_ptr<Rows>& rows, const Row& row) {
  if (rows.use_count() != 1) rows = rows ? std::make_shared<Rows>(*rows) : std::make_shared<Rows>();
  rows->push_back(row);
}

// Needs one key for each row, in the order of the rows; the source list stays as it is.
std::shared_ptr<Rows> Ordered(const std::shared_ptr<Rows>& rows, std::span<const SortKey> keys) {
  const auto ordered = std::make_shared<Rows>();
  ordered->reserve(keys.size());
  for (const std::uint32_t place : OrderedPlaces(keys)) ordered->push_back((*rows)[place]);
  return ordered;
}

void TableCore::LoadFile() {
  const Engine::Path file = BinaryPath();
  // The server sends what the device does not claim to have.
  if (!std::filesystem::exists(file)) return ForgetVersion();
  try {
    rows = type.Read(Protocol::OpenTable(Engine::ReadFile(file), type.Info.Set));
    // Set only after Read has succeeded: a table that raised does not pass for loaded.
    isLoaded = true;
  } catch (const Engine::DataError& error) {
    Engine::Log::Info("The table {} cannot be read: {}", type.Info.Name, error.what());
    Engine::DeleteIfThere(file);
    ForgetVersion();
  }
}

void TableCore::ClearCache() {
  isLoaded = false;
  indices.clear();
  // Lists handed out earlier live on with their holders, as they are shared.
  rows = nullptr;
  if (type.AfterClear) type.AfterClear();
}

bool TableCore::ValidateCache(std::span<const std::byte> digest) {
  if (Protocol::IsFileCorrect(BinaryPath(), digest)) return true;
  ForgetVersion();
  ClearCache();
  return false;
}

void TableCore::ForgetVersion() {
  SyncableVersion& versions = SyncableVersions::Of(type.Info.Set);
  // The store is written only if there was an entry to remove.
  if (versions.Remove(type.Info.ShortName)) versions.Write();
}

Group* TableCore::Find(Column column, std::uint64_t value) {
  if (!All()) return nullptr;
  const auto [index, isNew] = indices.try_emplace(column);
  // With column values 7, 9, 7 the group of 7 gets places 0 and 2 and that of 9 gets place 1; a
  // search for 8 finds none. Places ascend within a group.
  if (isNew)
    for (std::uint32_t place = 0; place < rows->size(); ++place) index->second[column((*rows)[place].get())].Places.push_back(place);
  const auto found = index->second.find(value);
  return found == index->second.end() ? nullptr : &found->second;
}

Row TableCore::First(Column column, std::uint64_t value) {
  const Group* group = Find(column, value);
  // A group comes into being together with its first place, so front is there; it is the earliest
  // matching row.
  return group ? (*rows)[group->Places.front()] : nullptr;
}

// No match gives a null pointer, not an empty list. The list is built once and kept in the group,
// so callers share it, and Add copies it before it writes.
std::shared_ptr<Rows> TableCore::Every(Column column, std::uint64_t value) {
  Group* group = Find(column, value);
  if (!group) return nullptr;
  if (!group->List) {
    group->List = std::make_shared<Rows>();
    for (const std::uint32_t place : group->Places) group->List->push_back((*rows)[place]);
  }
  return group->List;
}

namespace {

// The tables in use. Tests let go of them together.
struct OpenTables {
  // Clears the slots, which would otherwise point to destroyed tables; the next use can open them
  // anew.
  ~OpenTables() {
    for (const auto& [slot, table] : tables) slot->Table = nullptr;
  }
  std::vector<std::pair<TableSlot*, std::unique_ptr<TableCore>>> tables;
};

}  // namespace

TableCore& Open(TableSlot& slot) {
  if (!slot.Type) throw std::logic_error("a table is read that no source file registers");
  // The unique_ptr keeps the table at its address while the vector grows. The slot must have no
  // table yet, as Reloader::Find checks.
  slot.Table = Engine::Single<OpenTables>().tables.emplace_back(&slot, std::make_unique<TableCore>(*slot.Type)).second.get();
  return *slot.Table;
}

}  // namespace Detail

namespace {

struct KnownTable {
  Detail::TableSlot& slot;
  Detail::TableCore::Type type;
};
std::unordered_map<std::string_view, KnownTable>& KnownTables() {
  // A local static exists from the first registration on, whatever the order in which source files
  // initialise. It is never deleted, so the types that slots point to last until the program ends.
  static auto* tables = new std::unordered_map<std::string_view, KnownTable>();
  return *tables;
}

}  // namespace

bool Reloader::Register(Detail::TableSlot& slot, const Detail::TableCore::Type& type) {
  // A short name that is already known keeps its first entry, and the result is false. The map's
  // elements do not move when it grows, so the address taken below stays good.
  const auto [known, isNew] = KnownTables().emplace(type.Info.ShortName, KnownTable{slot, type});
  slot.Type = &known->second.type;
  return isNew;
}

Detail::TableCore* Reloader::Find(std::string_view shortName) {
  const auto names = Protocol::SynchronisedTables();
  // Names outside the synchronised set give none even when a table is registered under them.
  if (std::find(names.begin(), names.end(), shortName) == names.end()) return nullptr;
  const auto found = KnownTables().find(shortName);
  if (found == KnownTables().end()) return nullptr;
  Detail::TableSlot& slot = found->second.slot;
  return slot.Table ? slot.Table : &Detail::Open(slot);
}

void Reloader::Reload(std::string_view shortName) {
  if (Detail::TableCore* table = Find(shortName)) table->ClearCache();
}

void Reloader::ReloadAll() {
  for (const std::string_view name : Protocol::SynchronisedTables()) Reload(name);
}

void Reloader::ForgetDamaged() {
  // Asking for the rows makes a table load its file, and LoadFile deletes what it cannot read and
  // forgets its version.
  for (const std::string_view name : Protocol::SynchronisedTables())
    if (Detail::TableCore* table = Find(name)) table->All();
}

bool Reloader::ValidateCache(std::string_view shortName, std::span<const std::byte> digest) {
  Detail::TableCore* table = Find(shortName);
  // An unknown table counts as not valid.
  return table && table->ValidateCache(digest);
}

}  // namespace Radez::QV::Models
