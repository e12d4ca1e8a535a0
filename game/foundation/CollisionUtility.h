#pragma once
#include <vector>

#include "engine/maths/Vectors.h"

namespace Radez::QV {

struct CollisionUtility {
  // Where the line from begin to end passes through the surface of an upright box: in, then out. None, one or both lie on the line; an
  // edge that is only touched counts twice.
  static std::vector<Engine::vec3> IntersectLineBox(Engine::vec3 lineBegin, Engine::vec3 lineEnd, Engine::vec3 boxCenter,
                                                    Engine::vec3 boxSize);
};

}  // namespace Radez::QV
