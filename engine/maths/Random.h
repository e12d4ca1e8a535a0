#pragma once
#include <cstdint>
#include <string>

#include "engine/maths/Fwd.h"

namespace Engine {

// Chance for this device alone. Where clients must agree, the game has a generator of its own.
struct Random {
  static void Seed(std::uint32_t seed);  // for tests

  static float Value();                  // 0 to 1, both possible
  static float Range(float a, float b);  // both ends possible, in either order
  static int Range(int first, int end);  // `end` is left out; `first` when nothing lies between
  static vec2 InUnitCircle();
  static vec3 InUnitSphere();

  // "0b7e4a52-93c1-4f0e-8d26-5a1c9e3b7f48", from the system's generator: nobody can guess it.
  static std::string Guid();
};

}  // namespace Engine
