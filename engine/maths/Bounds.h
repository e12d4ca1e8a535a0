#pragma once
#include "engine/maths/Vectors.h"

namespace Engine {

// An upright box in space; its extents are half its size.
struct Bounds {
  FIELDS(Bounds, (vec3, centre), (vec3, extents))

  static Bounds FromCorners(vec3 min, vec3 max) { return {(min + max) * 0.5f, (max - min) * 0.5f}; }

  vec3 Min() const { return centre - extents; }
  vec3 Max() const { return centre + extents; }
  vec3 Size() const { return extents * 2.0f; }
};

}  // namespace Engine
