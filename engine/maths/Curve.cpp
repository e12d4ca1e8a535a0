/*
 * Evaluates a keyed curve by finding the two keys around a time and blending them with a cubic
 * that meets both values and slopes.
 */
#include "engine/maths/Curve.h"

#include <algorithm>
#include <cmath>

namespace Engine {

namespace {

float Between(const CurveKey& left, const CurveKey& right, float time) {
  if (std::isinf(left.outSlope) || std::isinf(right.inSlope)) return left.value;
  const float length = right.time - left.time;
  const float t = (time - left.time) / length;
  const float rest = 1 - t;
  // Slopes are per unit of time, so length converts them to the 0 to 1 span of t.
  const float from = left.value * (1 + 2 * t) + left.outSlope * length * t;
  const float to = right.value * (1 + 2 * rest) - right.inSlope * length * rest;
  return from * rest * rest + to * t * t;
}

}  // namespace

float Curve::Evaluate(float time) const {
  if (keys.empty()) return 0;
  // The first key strictly later than time. Of keys at the same time the last one therefore wins,
  // and length above cannot be 0.
  const auto next = std::upper_bound(keys.begin(), keys.end(), time, [](float at, const CurveKey& key) { return at < key.time; });
  if (next == keys.begin()) return next->value;
  if (next == keys.end()) return keys.back().value;
  return Between(next[-1], *next, time);
}

}  // namespace Engine
