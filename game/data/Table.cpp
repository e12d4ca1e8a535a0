#include "game/data/Table.h"

#include "engine/data/Files.h"
#include "engine/data/Log.h"
#include "game/app/AppInfo.h"
#include "protocol/TableFile.h"

namespace Radez::QV::Models {

Engine::Path SyncableFile(std::string_view shortName) {
  return AppInfo::PersistentSyncableCachePath() / (Protocol::ObfuscatedName(shortName) + ".bin");
}

MissingRowException::MissingRowException(std::string_view table, std::uint64_t key)
    : QVError("no row of " + std::string(table) + " was found for " + std::to_string(key)) {}

namespace Detail {

TableCore::TableCore(const Protocol::TableInfo& info, bool deletesBrokenFile) : info(info), deletesBrokenFile(deletesBrokenFile) {}

void TableCore::LoadFile() {
  const Engine::Path file = BinaryPath();
  if (!std::filesystem::exists(file)) return;
  try {
    Read(Protocol::OpenTable(Engine::ReadFile(file), info.Set));
    isLoaded = true;
  } catch (...) {
    // The server sends what the device does not claim to have.
    if (deletesBrokenFile)
      Engine::DeleteIfThere(file);
    else
      ForgetVersion();
    throw;
  }
}

void TableCore::ClearCache() {
  isLoaded = false;
  indices.clear();
  Drop();
  AfterClear();
}

bool TableCore::ValidateCache(std::span<const std::byte> digest) {
  if (Protocol::IsFileCorrect(BinaryPath(), digest)) return true;
  ForgetVersion();
  ClearCache();
  return false;
}

void TableCore::ForgetVersion() {
  SyncableVersion& versions = SyncableVersions::Of(info.Set);
  versions.Remove(info.ShortName);
  versions.Write();
}

}  // namespace Detail

namespace {

std::unordered_map<std::string_view, Reloader::State>& KnownTables() {
  static auto* tables = new std::unordered_map<std::string_view, Reloader::State>();
  return *tables;
}

}  // namespace

bool Reloader::Register(std::string_view shortName, State state) { return KnownTables().emplace(shortName, state).second; }

Detail::TableCore* Reloader::Find(std::string_view shortName) {
  const auto names = Protocol::SynchronisedTables();
  if (std::find(names.begin(), names.end(), shortName) == names.end()) return nullptr;
  const auto found = KnownTables().find(shortName);
  return found == KnownTables().end() ? nullptr : &found->second();
}

void Reloader::Reload(std::string_view shortName) {
  if (Detail::TableCore* table = Find(shortName)) table->ClearCache();
}

void Reloader::ReloadAll() {
  for (const std::string_view name : Protocol::SynchronisedTables()) Reload(name);
}

bool Reloader::ValidateCache(std::string_view shortName, std::span<const std::byte> digest) {
  Detail::TableCore* table = Find(shortName);
  return table && table->ValidateCache(digest);
}

}  // namespace Radez::QV::Models
