#pragma once
#include <array>

#include "engine/data/Crypto.h"

namespace Engine {

// Names one content for ever: the first half of its SHA-256. All zero stands for "no such thing".
struct Hash128 {
  std::array<std::byte, 16> Digits{};

  static Hash128 Of(std::span<const std::byte> content) { return From(Sha256(content)); }
  // Of at least 16 bytes.
  static Hash128 From(std::span<const std::byte> bytes) {
    Hash128 hash;
    std::copy_n(bytes.begin(), hash.Digits.size(), hash.Digits.begin());
    return hash;
  }

  bool IsValid() const { return *this != Hash128(); }
  std::string ToText() const { return Hex(Digits); }
  friend bool operator==(const Hash128&, const Hash128&) = default;
};

}  // namespace Engine
