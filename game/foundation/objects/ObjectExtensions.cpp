/*
 * Helpers that work directly on scene objects and transforms and keep nothing between calls. The
 * transform functions change what they are given and hand the same transform back. Functions for
 * whole trees follow child or parent links, and SetChildCount relies on NewChild when it has
 * nothing to copy.
 */
#include "game/foundation/objects/ObjectExtensions.h"

#include "engine/physics/Physics.h"

namespace Radez::QV::ExtensionMethods {

bool CompareTags(const Ref<SceneObject>& object, std::span<const std::string> tags) {
  return std::ranges::find(tags, object->Tag()) != tags.end();
}

void SetLayerRecursively(const Ref<SceneObject>& object, int layer) {
  object->SetLayer(layer);
  // Each descendant gets the layer too, whatever layer it had before.
  for (Engine::Transform* child : object->Transform()->Children()) SetLayerRecursively(child->Host(), layer);
}

// Asks physics about each of the 32 layers in turn. If all but 13 and 14 are ignored, the mask is
// 8192 + 16384 = 24576. It is a snapshot: a later change of layer needs a new call.
std::uint32_t GetCollisionMask(const Ref<SceneObject>& object) {
  std::uint32_t mask = 0;
  for (int layer = 0; layer < 32; ++layer)
    if (!Engine::Physics::IsIgnored(object->Layer(), layer)) mask |= 1u << layer;
  return mask;
}

TransformRef ResetLocal(const TransformRef& transform) {
  transform->SetLocalPosition(vec3(0));
  // w comes first, so this is the rotation that turns nothing.
  transform->SetLocalRotation(quat(1, 0, 0, 0));
  transform->SetLocalScale(vec3(1));
  return transform;
}

TransformRef AddOffset(const TransformRef& transform, vec3 offset) {
  transform->SetLocalPosition(transform->LocalPosition() + offset);
  return transform;
}

TransformRef AddRotation(const TransformRef& transform, vec3 eulerAngle) {
  // Multiplied on the right to turn about the transform's own axes; on the left it would turn
  // about the world's.
  transform->SetRotation(transform->Rotation() * Engine::FromEuler(eulerAngle));
  return transform;
}

TransformRef SyncTransform(const TransformRef& transform, const TransformRef& origin) {
  transform->Set(origin->Position(), origin->Rotation());
  // The local scale is copied as it is, so under parents of different scale the two still differ
  // in size in the world.
  transform->SetLocalScale(origin->LocalScale());
  return transform;
}

TransformRef SyncLocalTransform(const TransformRef& transform, const TransformRef& origin) {
  transform->SetLocalPosition(origin->LocalPosition());
  transform->SetLocalRotation(origin->LocalRotation());
  transform->SetLocalScale(origin->LocalScale());
  return transform;
}

bool IsForward(const TransformRef& transform, vec3 position) {
  return glm::dot(transform->Forward(), position - transform->Position()) > 0;
}

std::string GetPath(const TransformRef& transform) {
  std::string path = transform->Name();
  // Walks up to the root and puts each name in front.
  for (const Engine::Transform* above = transform->Parent(); above; above = above->Parent()) path = above->Name() + "/" + path;
  return path;
}

TransformRef NewChild(const TransformRef& transform, std::string name) {
  return Engine::NewObject(std::move(name), transform)->Transform();
}

void SetChildCount(const TransformRef& transform, int count, Ref<SceneObject> original) {
  // Taken once, before anything is added, so both loops work from the count at the start.
  const int present = transform->ChildCount();
  if (!original && present > 0) original = transform->Child(present - 1)->Host();
  for (int i = present; i < count; ++i) {
    if (original)
      Engine::Instantiate(original, transform);
    else
      original = NewChild(transform, "Child")->Host();
  }
  std::vector<Ref<SceneObject>> tooMany;
  // A negative count is treated as 0 and removes all children.
  for (int i = std::max(count, 0); i < present; ++i) tooMany.push_back(transform->Child(i)->Host());
  // Destroyed only after all are collected, so the child numbers above hold whatever this does to
  // the list.
  for (const Ref<SceneObject>& child : tooMany) Engine::Destroy(child);
}

}  // namespace Radez::QV::ExtensionMethods
