/*
 * Turns raw 32-bit draws into floats and whole numbers within bounds, at most one draw for each
 * call.
 */
#include "game/foundation/maths/MersenneTwister.h"

namespace Radez::QV {

float MersenneTwister::Random01() {
  constexpr std::uint32_t greatest = 8'388'607;  // 23 bits: each has a float of its own
  constexpr float step = 1.0f / greatest;
  return static_cast<float>(Random() & greatest) * step;
}

float MersenneTwister::Range(float min, float max) {
  const float span = max - min;
  const float share = span * Random01();
  return share + min;
}

std::int32_t MersenneTwister::Range(std::int32_t min, std::int32_t max) {
  if (min == max) return min;
  // In 64 bits, since the span between two 32-bit numbers can exceed 32.
  const std::int64_t span = std::int64_t{max} - min;
  const std::int64_t step = std::int64_t{Random()} % std::abs(span);
  // Range(5, 2) has a span of -3: a draw of 7 gives step 1 and the result 4.
  return static_cast<std::int32_t>(span > 0 ? min + step : min - step);
}

}  // namespace Radez::QV
