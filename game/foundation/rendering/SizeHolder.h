#pragma once
#include "engine/core/Component.h"
#include "engine/maths/Vectors.h"

namespace Radez::QV {

// On the template of a character: how much room it takes.
class SizeHolder : public Engine::Component {
  FIELDS(SizeHolder, (Engine::vec3, hitboxSize), (Engine::vec3, hitboxOffset), (float, navMeshSize))

public:
  Engine::vec3 HitboxSize() const { return hitboxSize; }
  Engine::vec3 HitboxOffset() const { return hitboxOffset; }
  float NavMeshSize() const { return navMeshSize; }  // across, not from the middle
};

}  // namespace Radez::QV
