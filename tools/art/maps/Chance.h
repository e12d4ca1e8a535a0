/*
 * Draws numbers by stepping a 32-bit state and stirring its bits, so the same seed and the same
 * order of calls give the same results. An added or dropped draw therefore shifts all that follow
 * from that object. `Hills` stands apart: it keeps no state and seeds a fresh chance for each
 * corner of a grid.
 */
#pragma once
// Chance that is the same on every machine, so that a seed stands for one island for ever.
#include <cstdint>

#include "engine/maths/Vectors.h"

namespace Radez::QV::Tools::MapKit {

class Chance {
public:
  explicit Chance(std::uint32_t seed) : state(Stirred(seed)) {}

  std::uint32_t Next() { return Stirred(state += 0x9e3779b9); }
  // 24 bits fit a float exactly, so the result stays below 1: `Happens(1)` is always true and
  // `Happens(0)` never.
  float Share() { return static_cast<float>(Next() >> 8) / (1 << 24); }
  float Between(float least, float most) { return least + (most - least) * Share(); }
  bool Happens(float share) { return Share() < share; }
  // Braces evaluate from left to right, so x is drawn before y with every compiler.
  Engine::vec2 Within(Engine::vec2 least, Engine::vec2 most) { return {Between(least.x, most.x), Between(least.y, most.y)}; }
  Engine::vec2 Around(float reach) { return Within(Engine::vec2(-reach), Engine::vec2(reach)); }

  // Soft hills and hollows from 0 to 1, about `size` across.
  static float Hills(Engine::vec2 point, float size, std::uint32_t seed) {
    // The grid is turned, so that its cells do not line up with the axes.
    const Engine::vec2 place = Engine::vec2(0.8f * point.x + 0.6f * point.y, 0.8f * point.y - 0.6f * point.x) / size;
    const Engine::vec2 cell = glm::floor(place), share = glm::smoothstep(0.0f, 1.0f, place - cell);
    const auto corner = [&](int x, int y) {
      const auto column = static_cast<std::uint32_t>(static_cast<int>(cell.x) + x);
      const auto row = static_cast<std::uint32_t>(static_cast<int>(cell.y) + y);
      // Neighbouring cells seed a shared corner alike, so the hills join without a seam.
      return Chance(seed * 7919 + column * 73856093 + row * 19349663).Share();
    };
    return glm::mix(glm::mix(corner(0, 0), corner(1, 0), share.x), glm::mix(corner(0, 1), corner(1, 1), share.x), share.y);
  }

private:
  static std::uint32_t Stirred(std::uint32_t bits) {
    bits = (bits ^ (bits >> 16)) * 0x7feb352d;
    bits = (bits ^ (bits >> 15)) * 0x846ca68b;
    return bits ^ (bits >> 16);
  }

  std::uint32_t state;
};

}  // namespace Radez::QV::Tools::MapKit
