#include "server/MasterData.h"

#include "engine/core/NameId.h"
#include "engine/data/Files.h"

namespace Radez::QV::Server {
namespace {

std::string VersionOf(std::span<const std::byte> body) {
  std::string text;
  for (std::uint32_t sum = std::max(Engine::Crc32(Engine::AsText(body)), 1u); sum != 0; sum >>= 4)
    text.insert(text.begin(), "0123456789abcdef"[sum & 15]);
  return text;
}

}  // namespace

void MasterData::Load(const Engine::Path& content) {
  for (const std::string_view name : Protocol::SynchronisedTables()) {
    const Protocol::TableInfo& table = *Protocol::FindTable(name);
    const Engine::Path file = content / "tables" / (std::string(name) + ".bin");
    // A table without rows is sent all the same: the game wants to hold every table before a battle.
    if (std::filesystem::exists(file))
      Give(name, Engine::ReadFile(file));
    else if (table.Set == Protocol::DataSet::Master)
      Give(name, Protocol::PackEmptyTable(table));
  }
}

void MasterData::Give(std::string_view shortName, Engine::Bytes body) {
  std::string version = VersionOf(body);
  files.insert_or_assign(std::string(shortName), File{std::move(version), std::move(body)});
}

}  // namespace Radez::QV::Server
