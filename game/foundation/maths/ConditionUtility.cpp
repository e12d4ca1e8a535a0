/*
 * Both overloads decide equality in their own way, the float one with a tolerance, and hand the
 * verdict to one template that picks the comparison by mode.
 */
#include "game/foundation/maths/ConditionUtility.h"

#include "engine/maths/Vectors.h"

namespace Radez::QV {
namespace {

template <class Number>
bool Compare(ConditionMode mode, Number lhs, Number rhs, bool areEqual) {
  switch (mode) {
    case ConditionMode::Equals: return areEqual;
    case ConditionMode::NotEqual: return !areEqual;
    // The four ordered modes compare the numbers exactly; areEqual matters to the first two alone.
    case ConditionMode::Greater: return lhs > rhs;
    case ConditionMode::Less: return lhs < rhs;
    case ConditionMode::GreaterEqual: return lhs >= rhs;
    case ConditionMode::LessEqual: return lhs <= rhs;
  }
  // Reached when mode holds a number outside the enumeration; such a condition counts as not met.
  return false;
}

}  // namespace

bool ConditionUtility::Evaluate(ConditionMode mode, float lhs, float rhs) {
  return Compare(mode, lhs, rhs, Engine::Approximately(lhs, rhs));
}
bool ConditionUtility::Evaluate(ConditionMode mode, std::int32_t lhs, std::int32_t rhs) { return Compare(mode, lhs, rhs, lhs == rhs); }

}  // namespace Radez::QV
