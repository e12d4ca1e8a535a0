#pragma once
#include <cstddef>
#include <span>

namespace Radez::QV::Security {

// Before a battle, the tables that decide it must be the server's. The digest of a quest holds theirs, one behind the other.
struct BattleMasterValidator {
  // False at the first table that differs: it is dropped, and comes with one of the next answers.
  static bool ValidateCaches(std::span<const std::byte> digest);
};

}  // namespace Radez::QV::Security
