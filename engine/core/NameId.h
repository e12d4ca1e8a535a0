#pragma once
// Names as numbers: what is looked up often, or stored with the game's data, goes by the checksum of its name.
#include <array>
#include <bit>
#include <cstdint>
#include <string_view>

namespace Engine {

namespace Detail {
inline constexpr auto crc32Table = [] {
  std::array<std::uint32_t, 256> table{};
  for (std::uint32_t index = 0; index < table.size(); ++index) {
    std::uint32_t value = index;
    for (int bit = 0; bit < 8; ++bit) value = (value >> 1) ^ (value & 1 ? 0xEDB88320u : 0u);
    table[index] = value;
  }
  return table;
}();
}  // namespace Detail

// The checksum of ZIP files.
constexpr std::uint32_t Crc32(std::string_view bytes) {
  std::uint32_t sum = 0xFFFFFFFFu;
  for (const char byte : bytes) sum = Detail::crc32Table[(sum ^ static_cast<std::uint8_t>(byte)) & 0xFF] ^ (sum >> 8);
  return ~sum;
}

// 0 stands for "no name", so only the empty name has it.
constexpr std::int32_t NameId(std::string_view name) {
  const auto sum = std::bit_cast<std::int32_t>(Crc32(name));
  return sum == 0 && !name.empty() ? 1 : sum;
}

}  // namespace Engine
