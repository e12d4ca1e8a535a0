#pragma once
#include "protocol/api/Endpoint.h"

namespace Radez::QV::Security {

// The keys on this device: the application's, and the player's once he has an account.
struct Keychain {
  // Raises FileNotFound while there is no player.
  static const Protocol::SecureSessionPad& Of(Protocol::KeyOwner owner);
  // As an answer of the server brings it. What is no key raises, and the old one stays.
  static void SetUserKey(std::span<const std::byte> key, std::uint64_t accountId);
  static bool HasUserKey();                                                    // one that can be read
  static bool Holds(std::span<const std::byte> key, std::uint64_t accountId);  // to the last byte
  // Whose key it is: with that, the account comes back when all its tables are lost.
  static std::optional<std::uint64_t> AccountId();
};

}  // namespace Radez::QV::Security
