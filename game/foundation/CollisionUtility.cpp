/*
 * Finds where a line enters and leaves a box by narrowing one range of shares, axis by axis.
 */
#include "game/foundation/CollisionUtility.h"

namespace Radez::QV {

using Engine::vec3;

std::vector<vec3> CollisionUtility::IntersectLineBox(vec3 lineBegin, vec3 lineEnd, vec3 boxCenter, vec3 boxSize) {
  const vec3 direction = lineEnd - lineBegin;
  const vec3 low = boxCenter - boxSize / 2.0f - lineBegin, high = boxCenter + boxSize / 2.0f - lineBegin;
  // The line is inside between these two, as shares of its length.
  float enter = std::numeric_limits<float>::lowest(), leave = std::numeric_limits<float>::max();
  for (int axis = 0; axis < 3; ++axis) {
    // A line parallel to this pair of sides can't be divided by its direction; it either misses or
    // leaves the range alone.
    if (direction[axis] == 0) {
      if (low[axis] > 0 || high[axis] < 0) return {};
      continue;
    }
    // From 0 to 10 with sides at 4 and 6, the shares are 0.4 and 0.6.
    const float a = low[axis] / direction[axis], b = high[axis] / direction[axis];
    enter = std::max(enter, std::min(a, b));
    leave = std::min(leave, std::max(a, b));
    if (enter > leave || leave < 0) return {};
  }
  std::vector<vec3> intersections;
  for (const float share : {enter, leave})
    if (share >= 0 && share <= 1) intersections.push_back(lineBegin + direction * share);
  return intersections;
}

}  // namespace Radez::QV
