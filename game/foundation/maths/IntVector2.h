/*
 * Whole-number pairs for grid places, with the arithmetic, products and comparison they need, and
 * the conversions to and from float vectors. The conversions from three dimensions drop the height
 * and pass x and z to their flat counterparts, so each kind of rounding is written once. Lengths
 * and distances rest on Dot, and a hash lets the pairs serve as keys in unordered containers.
 */
#pragma once
#include <cmath>
#include <string>

#include "engine/core/Fields.h"
#include "engine/maths/Rounding.h"
#include "engine/maths/Vectors.h"

namespace Radez::QV {

// A place on a grid. In the world it lies on the ground: y is the world's z.
struct IntVector2 {
  FIELDS(IntVector2, (std::int32_t, x), (std::int32_t, y))

  static const IntVector2 Zero;
  // Dot adds the squares in 32 bits before the root is taken, so the length must not exceed 46340.
  float Magnitude() const { return std::sqrt(static_cast<float>(Dot(*this, *this))); }
  static float Distance(IntVector2 a, IntVector2 b) { return (a - b).Magnitude(); }
  static IntVector2 Min(IntVector2 a, IntVector2 b) { return {std::min(a.x, b.x), std::min(a.y, b.y)}; }
  static IntVector2 Max(IntVector2 a, IntVector2 b) { return {std::max(a.x, b.x), std::max(a.y, b.y)}; }
  static std::int32_t Dot(IntVector2 a, IntVector2 b) { return a.x * b.x + a.y * b.y; }
  // Positive when b lies counterclockwise of a, with x to the right and y up: (1,0) and (0,1) give
  // 1, swapped they give -1. Parallel vectors give 0.
  static std::int32_t Cross(IntVector2 a, IntVector2 b) { return a.x * b.y - a.y * b.x; }

  // Halves are rounded to the even neighbour.
  static IntVector2 RoundFromVector2(Engine::vec2 v) {
    // So 0.5 becomes 0, while 1.5 and 2.5 both become 2.
    return {Engine::RoundEven<std::int32_t>(v.x), Engine::RoundEven<std::int32_t>(v.y)};
  }
  // Goes down for negative numbers too, where a cast would go towards zero: -0.5 becomes -1.
  static IntVector2 FloorFromVector2(Engine::vec2 v) { return {Engine::Floor<std::int32_t>(v.x), Engine::Floor<std::int32_t>(v.y)}; }
  static IntVector2 CeilFromVector2(Engine::vec2 v) { return {Engine::Ceil<std::int32_t>(v.x), Engine::Ceil<std::int32_t>(v.y)}; }
  static IntVector2 FromVector3(Engine::vec3 v) { return RoundFromVector3(v); }
  static IntVector2 RoundFromVector3(Engine::vec3 v) { return RoundFromVector2({v.x, v.z}); }
  static IntVector2 FloorFromVector3(Engine::vec3 v) { return FloorFromVector2({v.x, v.z}); }
  static IntVector2 CeilFromVector3(Engine::vec3 v) { return CeilFromVector2({v.x, v.z}); }
  Engine::vec2 ToVector2() const { return {x, y}; }
  Engine::vec3 ToVector3() const { return {x, 0, y}; }
  std::string ToString() const { return "(" + std::to_string(x) + "," + std::to_string(y) + ")"; }

  friend bool operator==(IntVector2, IntVector2) = default;
  friend IntVector2 operator+(IntVector2 a, IntVector2 b) { return {a.x + b.x, a.y + b.y}; }
  friend IntVector2 operator-(IntVector2 a, IntVector2 b) { return {a.x - b.x, a.y - b.y}; }
  friend IntVector2 operator+(IntVector2 a, std::int32_t b) { return {a.x + b, a.y + b}; }
  friend IntVector2 operator-(IntVector2 a, std::int32_t b) { return {a.x - b, a.y - b}; }
  friend IntVector2 operator*(IntVector2 a, std::int32_t scale) { return {a.x * scale, a.y * scale}; }
  // Each component is rounded by itself: (3,5) times 0.5 is (1.5,2.5) and becomes (2,2).
  friend IntVector2 operator*(IntVector2 a, float scale) { return RoundFromVector2(a.ToVector2() * scale); }
};
// Defined out here because the struct is still incomplete inside its own body.
inline constexpr IntVector2 IntVector2::Zero{};

}  // namespace Radez::QV

template <>
struct std::hash<Radez::QV::IntVector2> {
  // Mirrored places such as (1,2) and (2,1) share the hash 3; operator== tells them apart.
  std::size_t operator()(Radez::QV::IntVector2 v) const noexcept { return static_cast<std::uint32_t>(v.x ^ v.y); }
};
