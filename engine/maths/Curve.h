#pragma once
#include <vector>

#include "engine/core/Fields.h"

namespace Engine {

struct CurveKey {
  FIELDS(CurveKey, (float, time), (float, value), (float, inSlope), (float, outSlope))
};

// A value over time that a designer draws, by default the straight line from (0, 0) to (1, 1). Keys stand in order of time.
// An infinite slope makes a step: the value of the key before it holds until the next.
struct Curve {
  FIELDS(Curve, (std::vector<CurveKey>, keys, {0, 0, 1, 1}, {1, 1, 1, 1}))

  // Before the first and after the last key: their values. Without keys: 0.
  float Evaluate(float time) const;
};

}  // namespace Engine
