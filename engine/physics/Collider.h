#pragma once
#include "engine/core/Transform.h"
#include "engine/maths/Bounds.h"

namespace Engine {

class Mesh;
struct Hit;
struct Shape;

// A shape on an object that queries find and that reports what it touches. It follows its object's place, turn and scale. Every change
// counts at once: moved, switched off or put on another layer, it is found accordingly by the next query.
class Collider : public Component, private MoveListener {
  FIELDS(Collider, (bool, isTrigger))

public:
  Collider();
  ~Collider() override;
  void OnEnabled() override;
  void OnDisabled() override;

  // A trigger stops nobody; it tells what enters it.
  bool IsTrigger() const { return isTrigger; }
  void SetTrigger(bool value) { isTrigger = value; }
  Engine::Bounds Bounds() const;  // the upright box around it in the world
  // Whether a ray meets this collider, whatever its layer.
  bool Raycast(vec3 origin, vec3 direction, float reach, Hit& hit) const;
  bool CanBeMet() const;  // switched on, on an active object, and not on its way out

protected:
  virtual void MakeShape(Shape& shape) const = 0;
  void ShapeChanged();  // after a change of what MakeShape uses

private:
  friend struct ColliderTree;
  friend struct TouchReports;
  void OnMoved() override { ShapeChanged(); }

  std::unique_ptr<Shape> shape;  // as it was when a query or a step last began
  void* leaf = nullptr;          // its place in the tree of colliders
  std::size_t place = 0;         // its place in the list of colliders
  bool hasChanged = false;
  std::uint32_t life = 0;  // another one each time it is switched on
};

class BoxCollider : public Collider {
  FIELDS(BoxCollider, (vec3, centre), (vec3, size, 1, 1, 1))

public:
  vec3 Centre() const { return centre; }
  vec3 Size() const { return size; }
  void SetCentre(vec3 value);
  void SetSize(vec3 value);

protected:
  void MakeShape(Shape& shape) const override;
};

// On an unevenly scaled object it stays a ball, as large as the greatest scale makes it.
class SphereCollider : public Collider {
  FIELDS(SphereCollider, (vec3, centre), (float, radius, 0.5f))

public:
  vec3 Centre() const { return centre; }
  float Radius() const { return radius; }
  void SetCentre(vec3 value);
  void SetRadius(float value);

protected:
  void MakeShape(Shape& shape) const override;
};

enum class CapsuleAxis : std::int32_t { X, Y, Z };
ENUM_NAMES(CapsuleAxis, X, Y, Z)

// Its height counts from end to end; one that is no more than twice the radius makes a ball.
class CapsuleCollider : public Collider {
  FIELDS(CapsuleCollider, (vec3, centre), (float, radius, 0.5f), (float, height, 1), (CapsuleAxis, axis, CapsuleAxis::Y))

public:
  vec3 Centre() const { return centre; }
  float Radius() const { return radius; }
  float Height() const { return height; }
  CapsuleAxis Axis() const { return axis; }
  void SetCentre(vec3 value);
  void SetRadius(float value);
  void SetHeight(float value);
  void SetAxis(CapsuleAxis value);

protected:
  void MakeShape(Shape& shape) const override;
};

// The triangles of a mesh block from both sides and have no inside. Made convex, it is the solid hull around them.
class MeshCollider : public Collider {
  FIELDS(MeshCollider, (Ref<Engine::Mesh>, mesh), (bool, isConvex))

public:
  Ref<Engine::Mesh> Mesh() const;
  bool IsConvex() const { return isConvex; }
  void SetMesh(Ref<Engine::Mesh> value);  // also takes over what has changed in the mesh that it has
  void SetConvex(bool value);

protected:
  void MakeShape(Shape& shape) const override;
};

}  // namespace Engine
