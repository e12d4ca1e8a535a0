#pragma once
#include "engine/maths/Colour.h"
#include "engine/maths/Rounding.h"
#include "engine/maths/Vectors.h"

namespace Engine {

// What can be animated, behind one type, so that all tweens share one code: a float, a whole number, a vector, a colour, a rotation.
class TweenValue {
public:
  TweenValue() = default;
  TweenValue(std::floating_point auto number) : reals{static_cast<float>(number)} {}
  TweenValue(std::integral auto number) : whole(RoundedInto<std::int64_t>(number)), kind(Kind::Whole) {}
  TweenValue(vec2 v) : reals{v.x, v.y}, kind(Kind::Vector) {}
  TweenValue(vec3 v) : reals{v.x, v.y, v.z}, kind(Kind::Vector) {}
  TweenValue(vec4 v) : reals{v.x, v.y, v.z, v.w}, kind(Kind::Vector) {}
  TweenValue(Colour c) : reals{c.r, c.g, c.b, c.a}, kind(Kind::Vector) {}
  TweenValue(quat q) : reals{q.x, q.y, q.z, q.w}, kind(Kind::Rotation) {}

  template <class T>
  T As() const {
    if constexpr (std::is_integral_v<T>)
      return kind == Kind::Whole ? RoundedInto<T>(whole) : RoundEven<T>(reals[0]);
    else if constexpr (std::is_floating_point_v<T>)
      return kind == Kind::Whole ? static_cast<T>(whole) : reals[0];
    else if constexpr (std::is_same_v<T, vec2>)
      return {reals[0], reals[1]};
    else if constexpr (std::is_same_v<T, vec3>)
      return {reals[0], reals[1], reals[2]};
    else if constexpr (std::is_same_v<T, quat>)
      return quat(reals[3], reals[0], reals[1], reals[2]);
    else
      return {reals[0], reals[1], reals[2], reals[3]};
  }
  // The same in the other's kind: the end of a count may be given as a float, that of a rotation as three angles.
  TweenValue Like(const TweenValue& other) const;

  // Beyond both ends when the factor is. Rotations go the shorter way; factors 0 and 1 give the ends exactly.
  static TweenValue Between(const TweenValue& from, const TweenValue& to, float factor);
  // Length of the way, in degrees for rotations.
  static double Distance(const TweenValue& from, const TweenValue& to);

private:
  enum class Kind : std::uint8_t { Real, Whole, Vector, Rotation };
  template <class T>
  static T RoundedInto(std::integral auto number) {
    using Range = std::numeric_limits<T>;
    return std::cmp_less(number, Range::min())      ? Range::min()
           : std::cmp_greater(number, Range::max()) ? Range::max()
                                                    : static_cast<T>(number);
  }

  union {
    float reals[4] = {};
    std::int64_t whole;
  };
  Kind kind = Kind::Real;
};

}  // namespace Engine
