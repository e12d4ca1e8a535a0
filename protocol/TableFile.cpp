#include "protocol/TableFile.h"

#include "protocol/Ciphers.h"

namespace Radez::QV::Protocol {
namespace {

std::int32_t EpochOf(DataSet set) { return EpochOf(set == DataSet::Master ? Target::MasterData : Target::UserData); }

}  // namespace

Engine::Bytes SealTable(std::span<const std::byte> flatArray, DataSet set) { return Encrypt(flatArray, ApplicationPad(), EpochOf(set)); }

Engine::Bytes OpenTable(std::span<const std::byte> file, DataSet set) { return Decrypt(file, ApplicationPad(), EpochOf(set)); }

Engine::Bytes PackEmptyTable(const TableInfo& table) {
  return SealTable(Engine::FlatArrayWriter(Engine::WireNames(table.Columns())).Finish(), table.Set);
}

std::string ObfuscatedName(std::string_view shortName) {
  std::string name;
  for (const std::byte byte : Engine::Sha1(Engine::AsBytes(shortName))) {
    if (!name.empty()) name += '-';
    for (const char digit : Engine::Hex({&byte, 1})) name += static_cast<char>(std::toupper(digit));
  }
  return name;
}

bool IsFileCorrect(const Engine::Path& file, std::span<const std::byte> digest) {
  try {
    return Engine::SameBytes(Engine::Sha256OfFile(file), digest);
  } catch (const Engine::FileNotFound&) { return false; }
}

}  // namespace Radez::QV::Protocol
