#include "game/net/BattleMasterValidator.h"

#include "game/data/Table.h"

namespace Radez::QV::Security {

bool BattleMasterValidator::ValidateCaches(std::span<const std::byte> digest) {
  constexpr std::size_t size = 32;  // of SHA-256
  const auto tables = Protocol::BattleTables();
  for (std::size_t index = 0; index < tables.size(); ++index) {
    if (digest.size() < (index + 1) * size) return false;
    if (!Models::Reloader::ValidateCache(tables[index], digest.subspan(index * size, size))) return false;
  }
  return true;
}

}  // namespace Radez::QV::Security
