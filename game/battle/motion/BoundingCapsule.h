#pragma once
#include "engine/physics/Physics.h"
#include "game/foundation/EngineNames.h"

namespace Radez::QV::Battle {

// The room that a body takes when it moves. It does not turn with the body.
class BoundingCapsule {
public:
  enum class AxisType : std::int32_t { X, Y, Z };
  FIELDS(BoundingCapsule, (AxisType, Axis, AxisType::Y), (vec3, center), (float, length, 2), (float, radius, 0.5f))

  BoundingCapsule() = default;
  BoundingCapsule(float length, float radius, vec3 center = vec3(0), AxisType axis = AxisType::Y);

  vec3 Center() const { return center; }
  float Length() const { return length; }  // from end to end
  float Radius() const { return radius; }
  void SetCenter(vec3 value);
  void SetLength(float value);
  void SetRadius(float value);
  bool IsSphere() const { return length <= 2 * radius; }

  bool Cast(Engine::Hit& hit, vec3 origin, float radiusOffset, vec3 direction, float reach, std::uint32_t mask,
            Engine::Triggers triggers = Engine::Triggers::Ignore) const;
  // Gives the same shape to the world, for others to run into. It follows later changes of size.
  void CreateCapsuleCollider(const Ref<Engine::Transform>& parent, int layer);
  const Ref<Engine::CapsuleCollider>& CapsuleCollider() const { return capsuleCollider; }

private:
  void ApplyCapsuleProperty();

  Ref<Engine::CapsuleCollider> capsuleCollider;
};
ENUM_NAMES(BoundingCapsule::AxisType, X, Y, Z)

}  // namespace Radez::QV::Battle
