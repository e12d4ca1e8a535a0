/*
 * Turns colours into hex text and back through 8-bit channels, so a trip through text rounds each
 * channel to a 255th and cuts any glow above 1.
 */
#include "engine/maths/Colour.h"

#include <algorithm>
#include <charconv>
#include <cmath>
#include <cstdint>

namespace Engine {

std::optional<Colour> Colour::FromHex(std::string_view text) {
  if (text.starts_with('#')) text.remove_prefix(1);
  std::uint32_t value = 0;
  const char* textEnd = text.data() + text.size();
  if (std::from_chars(text.data(), textEnd, value, 16).ptr != textEnd) return std::nullopt;
  // Six digits lack alpha, so opaque FF is appended: E83750 becomes E83750FF. Empty text and
  // overlong numbers also parse to their end; the length check rejects them.
  if (text.size() == 6)
    value = value << 8 | 0xFF;
  else if (text.size() != 8)
    return std::nullopt;
  const auto channel = [value](int shift) { return static_cast<float>(value >> shift & 0xFF) / 255.0f; };
  return Colour{channel(24), channel(16), channel(8), channel(0)};
}

std::string Colour::ToHex() const {
  std::string text;
  for (const float channel : {r, g, b, a}) {
    // Rounds to the nearest step: 0.5 gives 127.5, then 128, written "80".
    const int value = static_cast<int>(std::lround(std::clamp(channel, 0.0f, 1.0f) * 255));
    for (const int digit : {value / 16, value % 16}) text += "0123456789ABCDEF"[digit];
  }
  return text;
}

}  // namespace Engine
