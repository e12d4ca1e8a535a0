#include "server/MasterData.h"

#include <charconv>

#include "engine/core/NameId.h"
#include "engine/data/Files.h"
#include "protocol/tables/ServerOwn.h"

namespace Radez::QV::Server {

std::string VersionText(std::uint32_t version) {
  char text[8];
  return std::string(text, std::to_chars(text, std::end(text), version, 16).ptr);
}

void MasterData::Load(const Engine::Path& content, std::string_view language) {
  std::vector<std::string_view> names(std::begin(Protocol::ServerOwnTables), std::end(Protocol::ServerOwnTables));
  std::ranges::copy(Protocol::SynchronisedTables(), std::back_inserter(names));
  for (const std::string_view name : names) {
    const Protocol::TableInfo& table = *Protocol::FindTable(name);
    Engine::Path file = content / Protocol::TableFileName(name, language);
    if (!std::filesystem::exists(file)) file = content / Protocol::TableFileName(name);
    // A table without rows is sent all the same: the game wants to hold every table before a battle.
    if (std::filesystem::exists(file))
      Give(name, Engine::ReadFile(file));
    else if (table.Set == Protocol::DataSet::Master)
      Give(name, Protocol::PackEmptyTable(table));
  }
}

void MasterData::Give(std::string_view shortName, Engine::Bytes body) {
  std::string version = VersionText(std::max(Engine::Crc32(Engine::AsText(body)), 1u));
  unpacked.erase(shortName);
  files.insert_or_assign(std::string(shortName), File{std::move(version), std::move(body)});
}

}  // namespace Radez::QV::Server
