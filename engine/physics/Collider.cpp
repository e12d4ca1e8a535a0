/*
 * Works out each collider's shape in the world from its own fields and its object's place, turn
 * and scale. Setters and moves only mark the collider as changed, through ShapeChanged; the tree
 * calls MakeShape later, when a query or step refreshes it. A collider is in the tree, and owns a
 * Shape, from OnEnabled to OnDisabled.
 */
#include "engine/physics/Collider.h"

#include "engine/physics/ColliderTree.h"
#include "engine/physics/CollisionMesh.h"
#include "engine/physics/Shape.h"
#include "engine/render/Mesh.h"

namespace Engine {

REGISTER(BoxCollider)
REGISTER(SphereCollider)
REGISTER(CapsuleCollider)
REGISTER(MeshCollider)

Collider::Collider() = default;
Collider::~Collider() = default;

// The shape has to exist before Add, because Add queues the collider and the next Refresh writes
// into that shape.
void Collider::OnEnabled() {
  shape = std::make_unique<Shape>();
  ColliderTree::Get().Add(*this);
  Transform()->AddMoveListener(*this);
}

// The reverse order of OnEnabled: once Remove has taken the collider out of the tree and the list
// of changes, nothing there can reach the shape that is freed last.
void Collider::OnDisabled() {
  Transform()->RemoveMoveListener(*this);
  ColliderTree::Get().Remove(*this);
  shape = nullptr;
}

// Without a leaf the collider is switched off and nothing needs marking: Add queues it anyway when
// it is switched on again.
void Collider::ShapeChanged() {
  if (leaf) ColliderTree::Get().Changed(*this);
}

bool Collider::CanBeMet() const { return Enabled() && Host()->ActiveInHierarchy() && !IsLeaving() && !Host()->IsLeaving(); }

// Builds a shape of its own instead of reading the stored one, so it holds for a collider that is
// switched off or has changed since the last Refresh.
Engine::Bounds Collider::Bounds() const {
  Shape now;
  MakeShape(now);
  return Engine::Bounds::FromCorners(now.min, now.max);
}

void BoxCollider::SetCentre(vec3 value) {
  centre = value;
  ShapeChanged();
}
void BoxCollider::SetSize(vec3 value) {
  size = value;
  ShapeChanged();
}
void BoxCollider::MakeShape(Shape& shape) const {
  shape.MakeBox(Transform()->PointToWorld(centre), glm::abs(size) * Transform()->WorldScale() * 0.5f, Transform()->Rotation());
}

void SphereCollider::SetCentre(vec3 value) {
  centre = value;
  ShapeChanged();
}
void SphereCollider::SetRadius(float value) {
  radius = value;
  ShapeChanged();
}
void SphereCollider::MakeShape(Shape& shape) const {
  const vec3 scale = Transform()->WorldScale(), middle = Transform()->PointToWorld(centre);
  // A capsule whose two ends coincide is a ball.
  shape.MakeCapsule(middle, middle, std::abs(radius) * std::max({scale.x, scale.y, scale.z}));
}

void CapsuleCollider::SetCentre(vec3 value) {
  centre = value;
  ShapeChanged();
}
void CapsuleCollider::SetRadius(float value) {
  radius = value;
  ShapeChanged();
}
void CapsuleCollider::SetHeight(float value) {
  height = value;
  ShapeChanged();
}
void CapsuleCollider::SetAxis(CapsuleAxis value) {
  axis = value;
  ShapeChanged();
}
void CapsuleCollider::MakeShape(Shape& shape) const {
  const vec3 scale = Transform()->WorldScale(), middle = Transform()->PointToWorld(centre);
  // An axis outside the enum would index past the vector's three components.
  const int along = std::clamp(static_cast<int>(axis), 0, 2);
  // The two axes across the capsule are the next ones, counted round: for Y (1) they are 2 and 0.
  // The larger scale of the two sets the thickness.
  const float thickness = std::abs(radius) * std::max(scale[(along + 1) % 3], scale[(along + 2) % 3]);
  vec3 direction(0);
  // From the middle to the centre of an end cap. At scale 1, height 2 and radius 0.5 give 2 * 0.5
  // - 0.5 = 0.5; height 1 gives 0, a ball. The floor of 0 keeps a shorter one from turning inside
  // out.
  direction[along] = std::max(std::abs(height) * scale[along] * 0.5f - thickness, 0.0f);
  const vec3 end = Transform()->Rotation() * direction;
  shape.MakeCapsule(middle - end, middle + end, thickness);
}

Ref<Engine::Mesh> MeshCollider::Mesh() const { return mesh; }
void MeshCollider::SetMesh(Ref<Engine::Mesh> value) {
  mesh = value;
  ShapeChanged();
}
void MeshCollider::SetConvex(bool value) {
  isConvex = value;
  ShapeChanged();
}
void MeshCollider::MakeShape(Shape& shape) const {
  shape.Clear();
  if (!mesh) return;
  if (isConvex)
    shape.MakeHull(CollisionMesh::Of(*mesh), Transform()->LocalToWorld());
  else
    shape.MakeMesh(CollisionMesh::Of(*mesh), Transform()->LocalToWorld());
}

}  // namespace Engine
