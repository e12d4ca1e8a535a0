#pragma once
// Small services for scene objects and their places. What changes a transform returns it, so that calls can be chained.
#include "game/foundation/EngineNames.h"

namespace Radez::QV::ExtensionMethods {

using TransformRef = Ref<Engine::Transform>;

// --- Objects ---
bool CompareTags(const Ref<SceneObject>& object, std::span<const std::string> tags);  // it has one of them
void SetLayerRecursively(const Ref<SceneObject>& object, int layer);
// The layers whose touches an object on its layer is told of, a bit each.
std::uint32_t GetCollisionMask(const Ref<SceneObject>& object);
// The component of that class, added when there is none.
template <class T>
Ref<T> RequireComponent(const Ref<SceneObject>& object) {
  const Ref<T> present = object->GetComponent<T>();
  return present ? present : object->AddComponent<T>();
}

// --- Places ---
TransformRef ResetLocal(const TransformRef& transform);
TransformRef AddOffset(const TransformRef& transform, vec3 offset);
TransformRef AddRotation(const TransformRef& transform, vec3 eulerAngle);               // about its own axes
TransformRef SyncTransform(const TransformRef& transform, const TransformRef& origin);  // place and turn in the world, own size
TransformRef SyncLocalTransform(const TransformRef& transform, const TransformRef& origin);
bool IsForward(const TransformRef& transform, vec3 position);  // before it, not beside or behind

// --- Trees ---
std::string GetPath(const TransformRef& transform);  // "Root/Panel/Button"
TransformRef NewChild(const TransformRef& transform, std::string name);
// Adds copies of the original behind the present children, or destroys the last ones. Without an original it copies the last child.
void SetChildCount(const TransformRef& transform, int count, Ref<SceneObject> original = {});

// On the children themselves, neither on the parent nor further down.
template <class T>
void GetComponentsInImmediateChildren(const TransformRef& transform, std::vector<Ref<T>>& components) {
  for (Engine::Transform* child : transform->Children())
    for (const Ref<T>& component : child->Host()->GetComponents<T>()) components.push_back(component);
}
template <class T>
Ref<T> GetComponentInImmediateChildren(const TransformRef& transform) {
  for (Engine::Transform* child : transform->Children())
    if (const Ref<T> component = child->Host()->GetComponent<T>()) return component;
  return {};
}

}  // namespace Radez::QV::ExtensionMethods
