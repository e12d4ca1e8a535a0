/*
 * Does the arithmetic of animated values: a point between two of them, the distance, and the
 * change of one into another's kind. Between and Distance choose their branch by the kind of `to`
 * alone, so both ends must share a kind, which Like can arrange beforehand. Whole numbers take a
 * path of their own, since they lie in the union as 64-bit integers.
 */
#include "engine/tween/TweenValue.h"

namespace Engine {

namespace {

// Exact also where the difference does not fit into 64 bits with its sign.
double Difference(std::int64_t from, std::int64_t to) {
  // Unsigned subtraction wraps without undefined behaviour: from -3 to 4 gives 7, and even the
  // full span of 64 bits fits.
  const auto a = static_cast<std::uint64_t>(from), b = static_cast<std::uint64_t>(to);
  return to >= from ? static_cast<double>(b - a) : -static_cast<double>(a - b);
}

std::int64_t Between(std::int64_t from, std::int64_t to, float factor) {
  const auto change = RoundEven<std::int64_t>(Difference(from, to) * factor);
  std::int64_t sum = 0;
  if (!__builtin_add_overflow(from, change, &sum)) return sum;
  // The sum can only overflow in the direction of the change, so its sign picks the limit.
  return change > 0 ? std::numeric_limits<std::int64_t>::max() : std::numeric_limits<std::int64_t>::min();
}

}  // namespace

TweenValue TweenValue::Like(const TweenValue& other) const {
  if (other.kind == Kind::Whole && kind == Kind::Real) return As<std::int64_t>();
  if (other.kind == Kind::Real && kind == Kind::Whole) return As<float>();
  if (other.kind == Kind::Rotation && kind == Kind::Vector) return FromEuler(As<vec3>());
  return *this;
}

TweenValue TweenValue::Between(const TweenValue& from, const TweenValue& to, float factor) {
  // Returned untouched, as rounding in the sums below could miss the end.
  if (factor == 0) return from;
  if (factor == 1) return to;
  if (to.kind == Kind::Whole) return Engine::Between(from.whole, to.whole, factor);
  // Not our own Slerp, which stops at the ends: an ease may swing beyond them.
  if (to.kind == Kind::Rotation) return glm::slerp(from.As<quat>(), to.As<quat>(), factor);
  TweenValue value = from;
  for (int i = 0; i < 4; ++i) value.reals[i] += (to.reals[i] - from.reals[i]) * factor;
  return value;
}

double TweenValue::Distance(const TweenValue& from, const TweenValue& to) {
  if (to.kind == Kind::Whole) return std::abs(Difference(from.whole, to.whole));
  if (to.kind == Kind::Rotation) return Angle(from.As<quat>(), to.As<quat>());
  return glm::length(to.As<vec4>() - from.As<vec4>());
}

}  // namespace Engine
