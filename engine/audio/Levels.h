#pragma once
#include <cmath>

namespace Engine {

// Nothing is louder than this, a decibel below what a sound card can give.
inline constexpr float MostLevel = 0.89f;

// What is loud grows ever less and never reaches that level, so that many sounds at once do not crackle. What is not stays as it is.
inline float Bend(float sample) {
  constexpr float straight = 0.6f, rest = MostLevel - straight;
  const float over = std::abs(sample) - straight;
  return over <= 0 ? sample : std::copysign(straight + rest * over / (over + rest), sample);
}

}  // namespace Engine
