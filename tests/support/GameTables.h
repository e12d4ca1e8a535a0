#pragma once
#include "engine/data/Files.h"
#include "game/data/Table.h"
#include "protocol/TableFile.h"
#include "tests/support/FixedKeys.h"
#include "tests/support/TemporaryFolders.h"

namespace Radez::QV {

// The tables of one test, as if the server had sent them.
class GameTables {
public:
  // Replaces the table by these rows: records of protocol/tables, or of the game.
  template <class Row>
  void Give(const std::vector<Row>& rows) {
    Models::SyncableVersion& versions = Models::SyncableVersions::Of(Row::Set);
    versions.Set(Row::ShortName, Models::SyncableVersion::UInt2Hex(++version));
    versions.Write();
    Engine::WriteFile(FileOf<Row>(), Protocol::PackTable(rows));
    Models::Reloader::Reload(Row::ShortName);
  }
  template <class Row>
  static Engine::Path FileOf() {
    return Models::SyncableFile(Row::ShortName);
  }

private:
  Engine::TemporaryFolders folders;
  std::uint32_t version = 0;
};

template <class Row>
std::vector<std::uint64_t> Ids(const Models::RowList<Row>& rows) {
  std::vector<std::uint64_t> ids;
  for (const auto& row : rows) ids.push_back(row->Id);
  return ids;
}

}  // namespace Radez::QV
