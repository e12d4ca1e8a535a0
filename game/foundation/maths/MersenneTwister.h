#pragma once
#include <cstdint>
#include <random>

namespace Radez::QV {

// Where several players must draw the same numbers: what each enemy of a quest drops. The same seed gives the same stream everywhere, so
// neither the order of the draws, nor their number, nor a step of this arithmetic may change.
class MersenneTwister {
public:
  explicit MersenneTwister(std::uint64_t seed) : generator(static_cast<std::uint32_t>(seed)) {}  // the upper half does not count
  void seed_mt(std::uint32_t seed) { generator.seed(seed); }

  std::uint32_t Random() { return static_cast<std::uint32_t>(generator()); }
  float Random01();                   // both ends possible
  float Range(float min, float max);  // both ends possible, in either order
  // `min` is possible, `max` is not, in either order. When they are equal nothing is drawn.
  std::int32_t Range(std::int32_t min, std::int32_t max);
  std::int32_t Next(std::int32_t max) { return Range(0, max); }
  std::int32_t Next(std::int32_t min, std::int32_t max) { return Range(min, max); }

private:
  std::mt19937 generator;
};

}  // namespace Radez::QV
