#pragma once
#include <span>

#include "engine/core/Component.h"
#include "engine/maths/Vectors.h"

namespace Engine {

// Hears of a transform's moves, for those who keep something beside it (colliders, lists of visible things).
class MoveListener {
public:
  virtual void OnMoved() = 0;  // once, until the place is read again

protected:
  ~MoveListener() = default;
};

// Where an object stands, and its place in the tree. Children keep their order: it is the order of drawing, layout and numbering.
class Transform : public Component {
  FIELDS(Transform, (vec3, localPosition), (quat, localRotation, 1, 0, 0, 0), (vec3, localScale, 1, 1, 1))

public:
  ~Transform() override;

  vec3 Position() const { return vec3(LocalToWorld()[3]); }
  quat Rotation() const;
  vec3 LocalPosition() const {
    ResolvePlace();
    return localPosition;
  }
  quat LocalRotation() const { return localRotation; }
  vec3 LocalScale() const { return localScale; }
  vec3 Euler() const { return ToEuler(Rotation()); }  // degrees
  vec3 LocalEuler() const { return ToEuler(localRotation); }
  vec3 WorldScale() const;  // without shear
  void SetPosition(vec3 value);
  void SetRotation(quat value);
  void SetLocalPosition(vec3 value);
  void SetLocalRotation(quat value);
  void SetLocalScale(vec3 value);
  void SetEuler(vec3 degrees) { SetRotation(FromEuler(degrees)); }
  void SetLocalEuler(vec3 degrees) { SetLocalRotation(FromEuler(degrees)); }
  void Set(vec3 position, quat rotation);

  vec3 Forward() const { return Rotation() * vec3(0, 0, 1); }
  vec3 Up() const { return Rotation() * vec3(0, 1, 0); }
  vec3 Right() const { return Rotation() * vec3(1, 0, 0); }
  void SetForward(vec3 direction);
  void SetUp(vec3 direction);
  void LookAt(vec3 point, vec3 up = vec3(0, 1, 0));

  const mat4& LocalToWorld() const;
  mat4 WorldToLocal() const;  // all is one point where the place is flat
  vec3 PointToWorld(vec3 point) const { return vec3(LocalToWorld() * vec4(point, 1)); }
  vec3 VectorToWorld(vec3 vector) const { return vec3(LocalToWorld() * vec4(vector, 0)); }
  vec3 DirectionToWorld(vec3 direction) const { return Rotation() * direction; }
  vec3 PointToLocal(vec3 point) const { return vec3(WorldToLocal() * vec4(point, 1)); }

  Transform* Parent() const { return parent; }
  // None: the top of its scene. With keepWorld it stays where it is in the world.
  void SetParent(Ref<Transform> newParent, bool keepWorld = true);
  int SiblingIndex() const;
  void SetSiblingIndex(int index);  // beyond the end: last
  void DetachChildren();
  int ChildCount() const { return static_cast<int>(children.size()); }
  Ref<Transform> Child(int index) const { return Ref<Transform>(children.at(static_cast<std::size_t>(index))); }
  Ref<Transform> FindChild(std::string_view path) const;  // "A/B"; inactive ones too
  std::span<Transform* const> Children() const { return children; }
  bool IsBelow(const Transform& other) const;  // itself counts

  void AddMoveListener(MoveListener& listener) { listeners.push_back(&listener); }
  void RemoveMoveListener(MoveListener& listener) { std::erase(listeners, &listener); }

protected:
  // For transforms whose place follows from more than the stored position: brings `localPosition` up to date.
  virtual void ResolvePlace() const {}
  virtual void OnLocalPositionSet() {}
  virtual void OnParentChanged(bool /*keepsWorld*/) {}  // before the place in the world is restored
  virtual void OnChildrenChanged() {}                   // count, order, or which of them are active
  virtual void OnComponentsChanged() {}                 // one came to the object, or is asked to go
  virtual void OnTookOver() {}                          // it stands where a plain transform stood
  // The place in the world must be worked out anew, here and below.
  void MarkMoved() const;
  void KeepLocalPosition(vec3 value) const { const_cast<Transform*>(this)->localPosition = value; }

private:
  friend class SceneObject;
  friend struct World;
  void TakeOver(Transform& old);
  std::vector<Transform*>& Siblings() const;
  void LeaveSiblings();
  void EnterSiblings(int index = -1);

  Transform* parent = nullptr;
  std::vector<Transform*> children;
  std::vector<MoveListener*> listeners;
  mutable mat4 world;
  mutable bool hasMoved = true;
};

}  // namespace Engine
