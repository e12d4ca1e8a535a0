#pragma once
#include "engine/core/Fields.h"

namespace Radez::QV {

// How content compares what was measured with what it asks for.
enum class ConditionMode : std::int32_t { Equals, NotEqual, Greater, Less, GreaterEqual, LessEqual };
ENUM_NAMES(ConditionMode, Equals, NotEqual, Greater, Less, GreaterEqual, LessEqual)

struct ConditionUtility {
  // Floats are equal when only rounding tells them apart.
  static bool Evaluate(ConditionMode mode, float lhs, float rhs);
  static bool Evaluate(ConditionMode mode, std::int32_t lhs, std::int32_t rhs);
};

}  // namespace Radez::QV
