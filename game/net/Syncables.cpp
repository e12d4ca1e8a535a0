#include "game/net/Syncables.h"

#include "game/data/Table.h"

namespace Radez::QV::Networking {

using Models::SyncableVersion;

void WriteSyncables(std::string_view playerPrefsKey, std::vector<Protocol::SyncableData> tables) {
  // The names go back in the head of every request.
  std::erase_if(tables, [](const Protocol::SyncableData& table) {
    return table.Name.empty() ||
           !std::ranges::all_of(table.Name, [](unsigned char letter) { return std::isalnum(letter) || letter == '_'; });
  });
  if (tables.empty()) return;
  for (const Protocol::SyncableData& table : tables)
    if (!table.Version.empty()) SyncableVersion::Hex2UInt(table.Version);

  std::vector<Engine::GrowingFile> files;
  for (const Protocol::SyncableData& table : tables) files.emplace_back(Models::SyncableFile(table.Name)).Write(table.Body);

  SyncableVersion versions{std::string(playerPrefsKey)};
  for (std::size_t index = 0; index < tables.size(); ++index) {
    // A file that a power cut damages cannot be read, and is asked for again.
    files[index].Finish(Engine::GrowingFile::Survives::Process);
    versions.Set(tables[index].Name, tables[index].Version);
    Models::Reloader::Reload(tables[index].Name);
  }
  versions.Write();
  Models::SyncableVersions::Install(playerPrefsKey, std::move(versions));
}

}  // namespace Radez::QV::Networking
