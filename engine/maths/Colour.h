/*
 * Holds a colour as four floats that arithmetic may push outside 0 to 1, since no operator here
 * clamps. The operators work on alpha just like the other channels, and the scalar product goes
 * through the channel-wise one. Clamping happens in ToHex.
 */
#pragma once
#include <optional>
#include <string>
#include <string_view>

#include "engine/core/Fields.h"

namespace Engine {

// Channels from 0 to 1, more where something glows.
struct Colour {
  float r = 0, g = 0, b = 0, a = 1;

  // Colour is still incomplete here, so the constants are declared now and defined as constexpr
  // after the struct.
  static const Colour White, Black, Clear, Grey, Red, Green, Blue, Yellow;
  // "#e83750" or "#e8375080", also without the hash sign.
  static std::optional<Colour> FromHex(std::string_view text);
  std::string ToHex() const;  // "E8375080"

  constexpr Colour WithAlpha(float alpha) const { return {r, g, b, alpha}; }
  constexpr bool operator==(const Colour&) const = default;
};

inline constexpr Colour Colour::White{1, 1, 1};
inline constexpr Colour Colour::Black{0, 0, 0};
inline constexpr Colour Colour::Clear{0, 0, 0, 0};
inline constexpr Colour Colour::Grey{0.5f, 0.5f, 0.5f};
inline constexpr Colour Colour::Red{1, 0, 0};
inline constexpr Colour Colour::Green{0, 1, 0};
inline constexpr Colour Colour::Blue{0, 0, 1};
inline constexpr Colour Colour::Yellow{1, 1, 0};

constexpr Colour operator+(Colour x, Colour y) { return {x.r + y.r, x.g + y.g, x.b + y.b, x.a + y.a}; }
constexpr Colour operator-(Colour x, Colour y) { return {x.r - y.r, x.g - y.g, x.b - y.b, x.a - y.a}; }
constexpr Colour operator*(Colour x, Colour y) { return {x.r * y.r, x.g * y.g, x.b * y.b, x.a * y.a}; }
// Alpha is scaled too: White * 0.5f is half transparent. Follow with WithAlpha to keep the
// opacity.
constexpr Colour operator*(Colour x, float factor) { return x * Colour{factor, factor, factor, factor}; }

namespace Detail {
template <>
struct KindOf<Colour> {
  static constexpr FieldKind value = FieldKind::Colour;
};
}  // namespace Detail

}  // namespace Engine
