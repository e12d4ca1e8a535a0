#pragma once
#include <span>
#include <vector>

#include "engine/core/Transform.h"

namespace Engine {
class Collider;
struct Hit;
}  // namespace Engine

namespace Radez::QV {

struct CollisionUtility {
  // Where the line from begin to end passes through the surface of an upright box: in, then out. None, one or both lie on the line; an
  // edge that is only touched counts twice.
  static std::vector<Engine::vec3> IntersectLineBox(Engine::vec3 lineBegin, Engine::vec3 lineEnd, Engine::vec3 boxCenter,
                                                    Engine::vec3 boxSize);

  // What a body would run into on its way: sweeps the volume of its own collider along a direction of length 1. Triggers do not count, the
  // body itself does. The volume has its size without the scale of the transform; a mesh counts as the box around it. Gives how many hits
  // were written, and where the sweep began.
  static int VolumnCastAll(const Engine::Ref<Engine::Collider>& collider, const Engine::Ref<Engine::Transform>& trans,
                           std::span<Engine::Hit> hits, Engine::vec3& volumnCenter, Engine::vec3 volumnDirection, float maxDistance,
                           std::uint32_t layerMask);
  // The nearest hit alone.
  static bool VolumnCast(const Engine::Ref<Engine::Collider>& collider, const Engine::Ref<Engine::Transform>& trans, Engine::Hit& hit,
                         Engine::vec3& volumnCenter, Engine::vec3 volumnDirection, float maxDistance, std::uint32_t layerMask);
};

}  // namespace Radez::QV
