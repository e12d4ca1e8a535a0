#pragma once
#include "engine/maths/Vectors.h"

namespace Engine {

// An upright rectangle, by its corners.
struct Rect {
  FIELDS(Rect, (vec2, min), (vec2, max))

  static Rect Sized(vec2 min, vec2 size) { return {min, min + size}; }

  vec2 Size() const { return max - min; }
  vec2 Centre() const { return (min + max) * 0.5f; }
  // The lower and left edges belong to it, the upper and right ones do not: of two neighbours one has the point between them.
  bool Contains(vec2 point) const { return point.x >= min.x && point.y >= min.y && point.x < max.x && point.y < max.y; }
  bool operator==(const Rect& other) const { return min == other.min && max == other.max; }
};

}  // namespace Engine
