/*
 * Draws random numbers from one shared Mersenne Twister, seeded by the system at first and
 * restarted by Seed. Floats, integers and points all consume that one sequence, so an extra draw
 * anywhere shifts the later results. Guid bypasses it and ignores the seed.
 */
#include "engine/maths/Random.h"

#include <fmt/format.h>
#include <unistd.h>

#include <array>
#include <cerrno>
#include <random>
#include <system_error>

#include "engine/core/Single.h"
#include "engine/maths/Vectors.h"

namespace Engine {

namespace {

struct Source {
  std::mt19937 numbers{std::random_device{}()};
};
std::uint32_t Next() { return static_cast<std::uint32_t>(Single<Source>().numbers()); }

// Draws from the enclosing square or cube until a point falls inside, which spreads points evenly.
// The number of draws therefore varies.
template <class V>
V InUnitBall() {
  V point;
  do {
    for (int i = 0; i < V::length(); ++i) point[i] = Random::Range(-1.0f, 1.0f);
  } while (glm::dot(point, point) > 1);
  return point;
}

}  // namespace

void Random::Seed(std::uint32_t seed) { Single<Source>().numbers.seed(seed); }

float Random::Value() { return static_cast<float>(Next() / static_cast<double>(std::mt19937::max())); }

float Random::Range(float a, float b) { return a + (b - a) * Value(); }

int Random::Range(int first, int end) {
  if (end <= first) return first;
  const auto count = static_cast<std::uint64_t>(std::int64_t{end} - first);
  // Scales 32 random bits to the count without a division: for Range(0, 6), a draw of 2^31 gives
  // 3. 64 bits hold the product even for the widest int range.
  return static_cast<int>(first + static_cast<std::int64_t>(Next() * count >> 32));
}

vec2 Random::InUnitCircle() { return InUnitBall<vec2>(); }
vec3 Random::InUnitSphere() { return InUnitBall<vec3>(); }

std::string Random::Guid() {
  std::array<std::uint8_t, 16> bytes;
  if (getentropy(bytes.data(), bytes.size()) != 0) throw std::system_error(errno, std::generic_category(), "no random bytes");
  bytes[6] = (bytes[6] & 0x0F) | 0x40;  // version 4: random
  // The top bits 10 mark the standard variant, so this digit is 8, 9, a or b.
  bytes[8] = (bytes[8] & 0x3F) | 0x80;
  std::string text;
  for (std::size_t i = 0; i < bytes.size(); ++i) {
    if (i == 4 || i == 6 || i == 8 || i == 10) text += '-';
    text += fmt::format("{:02x}", bytes[i]);
  }
  return text;
}

}  // namespace Engine
