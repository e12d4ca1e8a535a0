/*
 * Keeps a tree of places and works out world matrices only when they are asked for. Setters change
 * the local values and mark this transform and those below it as moved; the next LocalToWorld
 * climbs through the parents, rebuilds what is marked and caches it. World setters turn the value
 * into the parent's terms and pass it to the local ones. SetParent edits the child lists or the
 * scene's roots, then lets World bring scene and activity up to date.
 */
#include "engine/core/Transform.h"

#include "engine/core/World.h"

namespace Engine {

REGISTER(Transform)

Transform::~Transform() = default;

const mat4& Transform::LocalToWorld() const {
  ResolvePlace();
  if (!hasMoved) return world;
  hasMoved = false;
  mat4 local = glm::mat4_cast(localRotation);
  local[0] *= localScale.x;
  local[1] *= localScale.y;
  local[2] *= localScale.z;
  local[3] = vec4(localPosition, 1);
  world = parent ? parent->LocalToWorld() * local : local;
  return world;
}

mat4 Transform::WorldToLocal() const {
  const mat4& toWorld = LocalToWorld();
  // A scale of (1, 0, 1) gives determinant 0, and 1 / 0 is infinite, so the zero matrix comes back
  // and PointToLocal yields the origin instead of infinities.
  return std::isfinite(1 / glm::determinant(toWorld)) ? glm::inverse(toWorld) : mat4(0);
}

quat Transform::Rotation() const {
  quat rotation = localRotation;
  for (const Transform* above = parent; above; above = above->parent) rotation = above->localRotation * rotation;
  return rotation;
}

vec3 Transform::WorldScale() const {
  const mat4& matrix = LocalToWorld();
  return vec3(glm::length(vec3(matrix[0])), glm::length(vec3(matrix[1])), glm::length(vec3(matrix[2])));
}

void Transform::MarkMoved() const {
  // The early return relies on those below being marked too: reading a child's matrix reads, and
  // so clears, its parents' as well.
  if (hasMoved) return;  // nobody has looked since
  hasMoved = true;
  for (MoveListener* listener : listeners) listener->OnMoved();
  for (const Transform* child : children) child->MarkMoved();
}

void Transform::SetLocalPosition(vec3 value) {
  ResolvePlace();
  localPosition = value;
  OnLocalPositionSet();
  MarkMoved();
}

void Transform::SetLocalRotation(quat value) {
  localRotation = value;
  MarkMoved();
}

void Transform::SetLocalScale(vec3 value) {
  localScale = value;
  MarkMoved();
}

// With the parent at (10, 0, 0), unturned and of scale 2, the world point (14, 0, 0) becomes the
// local (2, 0, 0).
void Transform::SetPosition(vec3 value) { SetLocalPosition(parent ? parent->PointToLocal(value) : value); }
void Transform::SetRotation(quat value) { SetLocalRotation(parent ? glm::inverse(parent->Rotation()) * value : value); }

void Transform::Set(vec3 position, quat rotation) {
  SetPosition(position);
  SetRotation(rotation);
}

void Transform::SetForward(vec3 direction) {
  if (Normalized(direction) != vec3(0)) SetRotation(LookRotation(direction));
}

void Transform::SetUp(vec3 direction) {
  if (Normalized(direction) != vec3(0)) SetRotation(TurnBetween(Axis::Up, direction));
}

void Transform::LookAt(vec3 point, vec3 up) {
  const vec3 direction = point - Position();
  if (Normalized(direction) != vec3(0)) SetRotation(LookRotation(direction, up));
}

std::vector<Transform*>& Transform::Siblings() const {
  // Roots outside the world, or of an unknown scene, get this one shared list. It is emptied on
  // each such call, so what is inserted there does not last.
  static std::vector<Transform*> none;
  if (parent) return parent->children;
  World::SceneData* scene = Host()->isInWorld ? World::Get().FindScene(Host()->scene) : nullptr;
  return scene ? scene->roots : (none.clear(), none);
}

void Transform::LeaveSiblings() {
  ++World::Get().treeVersion;
  std::erase(Siblings(), this);
  if (parent) parent->OnChildrenChanged();
}

void Transform::EnterSiblings(int index) {
  ++World::Get().treeVersion;
  auto& siblings = Siblings();
  const bool isLast = index < 0 || index >= static_cast<int>(siblings.size());
  siblings.insert(isLast ? siblings.end() : siblings.begin() + index, this);
  if (parent) parent->OnChildrenChanged();
}

void Transform::SetParent(Ref<Transform> newParent, bool keepWorld) {
  Transform* wanted = newParent.Get();
  if (wanted == parent && (wanted || Host()->isInWorld)) return;
  if (wanted && wanted->IsBelow(*this)) throw std::invalid_argument("an object was to become a child of itself: " + Name());
  // Without need nothing is read: the object may still be waiting for its data.
  const vec3 position = keepWorld ? Position() : vec3(0), scale = keepWorld ? WorldScale() : vec3(1);
  const quat rotation = keepWorld ? Rotation() : quat(1, 0, 0, 0);
  // Cut from its old parent, a leaving object would be missed by the sweep's walk down from there,
  // so it is queued for itself.
  if (Host()->isLeaving)
    World::Get().AskToDestroy(*Host());  // it goes by itself then
  else
    LeaveSiblings();
  parent = wanted;
  if (!Host()->isLeaving) EnterSiblings();
  OnParentChanged(keepWorld);
  MarkMoved();
  hasMoved = true;
  if (keepWorld) {
    const vec3 above = parent ? parent->WorldScale() : vec3(1);
    // World scale 6 under a parent of 2 gives local 3. On an axis where the parent is flat there
    // is nothing to divide by, so the local scale stays.
    for (int i = 0; i < 3; ++i) localScale[i] = above[i] != 0 ? scale[i] / above[i] : localScale[i];
    SetRotation(rotation);
    SetPosition(position);
  }
  if (Host()->isInWorld) World::Get().Enter(*Host(), parent ? parent->Host()->scene : Host()->scene);
}

int Transform::SiblingIndex() const {
  const auto& siblings = Siblings();
  return static_cast<int>(std::find(siblings.begin(), siblings.end(), this) - siblings.begin());
}

void Transform::SetSiblingIndex(int index) {
  if (Host()->isLeaving) return;
  // Taken out first, so the index counts among the others: A of [A, B, C] set to 1 goes into [B,
  // C] and gives [B, A, C].
  std::erase(Siblings(), this);
  EnterSiblings(index);
}

void Transform::DetachChildren() {
  while (!children.empty()) children.front()->SetParent({});
}

Ref<Transform> Transform::FindChild(std::string_view path) const {
  const auto slash = path.find('/');
  for (Transform* child : children) {
    if (child->Name() != path.substr(0, slash)) continue;
    if (slash == std::string_view::npos) return Ref<Transform>(child);
    // If the rest of the path is not below this child, a later sibling of the same name is still
    // tried.
    if (const Ref<Transform> found = child->FindChild(path.substr(slash + 1))) return found;
  }
  return {};
}

bool Transform::IsBelow(const Transform& other) const {
  for (const Transform* each = this; each; each = each->parent)
    if (each == &other) return true;
  return false;
}

void Transform::TakeOver(Transform& old) {
  localRotation = old.localRotation;
  localScale = old.localScale;
  std::replace(old.Siblings().begin(), old.Siblings().end(), &old, this);
  parent = old.parent;
  children = std::exchange(old.children, {});
  for (Transform* child : children) {
    child->parent = this;
    // A transform starts out marked, so MarkMoved on this one would stop before it reached the
    // children; they are told one by one.
    child->MarkMoved();
  }
  listeners = std::exchange(old.listeners, {});
  ++World::Get().treeVersion;
  OnTookOver();
  SetLocalPosition(old.localPosition);
}

}  // namespace Engine
