/*
 * Keeps the measures of a capsule and puts them to two uses: casts work from the stored numbers
 * alone, while an optional collider on a child object carries them into the world. Each setter
 * stores its value, then hands all three measures to that collider.
 */
#include "game/battle/motion/BoundingCapsule.h"

#include "engine/maths/Vectors.h"
#include "engine/physics/Collider.h"
#include "game/foundation/objects/ObjectExtensions.h"

namespace Radez::QV::Battle {

BoundingCapsule::BoundingCapsule(float length, float radius, vec3 center, AxisType axis)
    : Axis(axis), center(center), length(std::max(length, 0.0f)), radius(std::max(radius, 0.0f)) {}

void BoundingCapsule::SetCenter(vec3 value) {
  center = value;
  ApplyCapsuleProperty();
}

void BoundingCapsule::SetLength(float value) {
  length = std::max(value, 0.0f);
  ApplyCapsuleProperty();
}

void BoundingCapsule::SetRadius(float value) {
  radius = std::max(value, 0.0f);
  ApplyCapsuleProperty();
}

bool BoundingCapsule::Cast(Engine::Hit& hit, vec3 origin, float radiusOffset, vec3 direction, float reach, std::uint32_t mask,
                           Engine::Triggers triggers) const {
  if (mask == 0) return false;
  const vec3 middle = center + origin;
  const float castRadius = radius + radiusOffset;
  // Without a straight part between its round ends the shape is cast as a ball, and the length no
  // longer counts.
  if (IsSphere()) return Engine::Physics::SphereCast(middle, castRadius, direction, reach, mask, hit, triggers);
  vec3 half(0);
  // From the middle to the centre of each round end: length 2 and radius 0.5 give 0.5, so the tips
  // stay 1 from the middle. A radius offset thickens the capsule but does not lengthen it.
  half[static_cast<int>(Axis)] = length / 2 - castRadius;
  return Engine::Physics::CapsuleCast(middle + half, middle - half, castRadius, direction, reach, mask, hit, triggers);
}

void BoundingCapsule::CreateCapsuleCollider(const Ref<Engine::Transform>& parent, int layer) {
  const auto place = ExtensionMethods::ResetLocal(ExtensionMethods::NewChild(parent, "BoundingCapsuleCollider"));
  place->Host()->SetLayer(layer);
  capsuleCollider = place->AddComponent<Engine::CapsuleCollider>();
  // Must follow the assignment above, or the new collider would not get the measures.
  ApplyCapsuleProperty();
}

void BoundingCapsule::ApplyCapsuleProperty() {
  // Before a collider exists, changes are only stored; its creation applies them.
  if (!capsuleCollider) return;
  capsuleCollider->SetRadius(radius);
  capsuleCollider->SetCentre(center);
  capsuleCollider->SetHeight(length);
}

}  // namespace Radez::QV::Battle
