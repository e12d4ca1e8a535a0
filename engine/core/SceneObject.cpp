/*
 * Builds scene objects, gives them components, copies them and searches for them. Components come
 * in through Adopt, which binds them to their host and lets a later transform replace the first
 * one. New objects and copies go the same way: they get their parent and place first, then the
 * World owns them, and last they enter a scene. Searches walk the tree depth first from the active
 * roots, while streams are made only when somebody asks for them.
 */
#include "engine/core/SceneObject.h"

#include "engine/core/SceneObjectStreams.h"
#include "engine/core/Transform.h"
#include "engine/core/World.h"
#include "engine/reactive/Scheduler.h"

namespace Engine {

SceneObject::SceneObject(std::string name) : SceneObject(std::move(name), ClassOf<Engine::Transform>()) {}

// The transform is adopted before anything else, so it is the first component and transform is set
// from then on. The object is not active yet, so Adopt does not announce it to the World.
SceneObject::SceneObject(std::string name, const ClassInfo& transformClass) {
  SetName(std::move(name));
  std::unique_ptr<Object> made = transformClass.Create();
  Adopt(std::unique_ptr<Component>(&dynamic_cast<Component&>(*made.release())), transformClass);
}

// Defined here because destroying the unique_ptr needs the complete Streams, which the header only
// declares.
SceneObject::~SceneObject() = default;

Scene SceneObject::Scene() const { return Engine::Scene(isInWorld ? scene : 0); }

const SceneObject* SceneObject::ParentObject() const { return transform->Parent() ? transform->Parent()->Host() : nullptr; }

std::size_t SceneObject::ChildObjects() const { return transform->Children().size(); }
SceneObject* SceneObject::ChildObject(std::size_t index) const { return transform->Children()[index]->Host(); }

// Takes ownership, for the constructor's transform as well. A component must lie at the very start
// of its object: Fitting adds a remembered offset to the component's address and reads an offset
// below zero as "none".
Component& SceneObject::Adopt(std::unique_ptr<Component> component, const ClassInfo& info) {
  Component& added = *component;
  // Look-ups go by where a class lies behind its component.
  if (dynamic_cast<const void*>(&added) != &added)
    throw std::logic_error(std::string(info.FullName) + " has another base before Component");
  added.host = this;
  added.info = &info;
  if (auto* place = dynamic_cast<Engine::Transform*>(&added)) {
    // An object has one transform. A rectangle that comes later takes over its place in the tree.
    if (transform) {
      if (transform->Class().Type == info.Type) throw std::logic_error(Name() + " has a place already");
      // The new transform takes over from the old one while both are alive. Then it gets the old
      // one's slot at the front, and the World receives the old one, so the order of the other
      // components does not change.
      place->TakeOver(*transform);
      transform = place;
      World::Get().Replace(std::exchange(components.front(), std::move(component)), added);
      return added;
    }
    transform = place;
  }
  components.push_back(std::move(component));
  if (transform != &added) {
    // A component that needs another class of transform brings it along. That call comes back into
    // Adopt and returns from the replacing branch above, so transform is already the new one when
    // it is told below.
    if (const ClassInfo* place = added.NeededTransform(); place && place->Type != transform->Class().Type) AddComponent(*place);
    transform->OnComponentsChanged();
  }
  if (activeInHierarchy) World::Get().Created(added);
  return added;
}

Ref<Component> SceneObject::AddComponent(const ClassInfo& info) {
  std::unique_ptr<Object> made = info.Create();
  // Tested while made still owns the object, so one that is no component is freed when the
  // exception leaves.
  auto* component = dynamic_cast<Component*>(made.get());
  if (!component) throw std::invalid_argument(std::string(info.FullName) + " is no component");
  made.release();
  return Ref<Component>(&Adopt(std::unique_ptr<Component>(component), info));
}

void SceneObject::SetActive(bool value) {
  if (activeSelf == value) return;
  // The flag changes before the parent and the World are told, so they read the new value.
  activeSelf = value;
  ++World::Get().treeVersion;
  if (Engine::Transform* parent = transform->Parent()) parent->OnChildrenChanged();
  World::Get().RefreshActivity(*this);
}

SceneObject::Streams& SceneObject::OwnStreams() {
  if (!streams) streams = std::make_unique<Streams>();
  return *streams;
}

Observable<Unit> SceneObject::WhenEnabled() { return OwnStreams().enabled; }
Observable<Unit> SceneObject::WhenDisabled() { return OwnStreams().disabled; }

// Made apart from the other streams, so an object with listeners for WhenEnabled alone has no
// touches.
SceneObject::Streams::Touches& SceneObject::Streams::OwnTouches() {
  if (!touches) touches.emplace();
  return *touches;
}
Observable<Ref<Collider>> SceneObject::WhenTriggerEnter() { return OwnStreams().OwnTouches().enter; }
Observable<Ref<Collider>> SceneObject::WhenTriggerStay() { return OwnStreams().OwnTouches().stay; }
Observable<Ref<Collider>> SceneObject::WhenTriggerExit() { return OwnStreams().OwnTouches().exit; }

Observable<Unit> SceneObject::EveryFrame() {
  // The filter is asked at each frame, so the stream falls silent while the object is inactive and
  // goes on when it is active again. It holds a bare this, which is why the subscription is tied
  // to the object's life.
  return Engine::EveryFrame().Where([this] { return activeInHierarchy && !isLeaving; }).TakeUntilDestroyed(this);
}
Observable<Unit> SceneObject::EveryLateFrame(int order) {
  return Engine::EveryLateFrame(order).Where([this] { return activeInHierarchy && !isLeaving; }).TakeUntilDestroyed(this);
}
Observable<Unit> SceneObject::EveryPhysicsStep() {
  return Engine::EveryPhysicsStep().Where([this] { return activeInHierarchy && !isLeaving; }).TakeUntilDestroyed(this);
}

// Depth first: a match deep below the first child wins over the second child itself.
Ref<SceneObject> SceneObject::FindBelow(std::string_view name) const {
  if (Name() == name) return Ref<SceneObject>(const_cast<SceneObject*>(this));
  for (const Engine::Transform* child : transform->Children())
    if (const Ref<SceneObject> found = child->Host()->FindBelow(name)) return found;
  return {};
}

// Null and a set that is held already are passed over, so holding one set repeatedly keeps one
// entry.
void SceneObject::Hold(std::shared_ptr<AssetSet> set) {
  if (set && std::find(held.begin(), held.end(), set) == held.end()) held.push_back(std::move(set));
}

std::shared_ptr<AssetSet> SceneObject::OwnSet() {
  auto set = std::make_shared<AssetSet>();
  held.push_back(set);
  return set;
}

Ref<SceneObject> NewObject(std::string name, Ref<Transform> parent) {
  // A child of a rectangle is a rectangle.
  auto* object = parent ? new SceneObject(std::move(name), parent->Class()) : new SceneObject(std::move(name));
  if (parent) object->Transform()->SetParent(parent, false);
  World& world = World::Get();
  world.Own(*object);
  world.Enter(*object, parent ? parent->Host()->Scene().Id() : world.activeScene);
  return Ref<SceneObject>(object);
}

Ref<SceneObject> Instantiate(const Ref<SceneObject>& original, Ref<Transform> parent, const Placement& placement) {
  SceneObject& copy = World::Clone(*original);
  Transform& place = *copy.Transform();
  World& world = World::Get();
  const mat4 world_ = original->Transform()->LocalToWorld();
  if (parent) place.SetParent(parent, false);
  // Placed only after the parent is set, since these are world values. KeepWorld takes position
  // and rotation from the original, not its scale; a given Position or Rotation then overrides its
  // part.
  if (placement.KeepWorld) place.Set(vec3(world_[3]), original->Transform()->Rotation());
  if (placement.Position) place.SetPosition(*placement.Position);
  if (placement.Rotation) place.SetRotation(*placement.Rotation);
  world.Own(copy);
  world.Enter(copy, parent ? parent->Host()->Scene().Id() : world.activeScene);
  return Ref<SceneObject>(&copy);
}

Ref<Component> InstantiateComponent(const Ref<Component>& original, Ref<Transform> parent, const Placement& placement) {
  // The copy has its components in the same order.
  std::size_t index = 0, wanted = 0;
  // Leaving components are not counted, as the copy has none of them. With A leaving and B and C
  // staying, C gets index 1, and the copy's second component is C.
  original->Host()->ForEachComponent([&](const Component& component) {
    if (&component == original.Get()) wanted = index;
    if (!component.IsLeaving()) ++index;
  });
  const Ref<SceneObject> copy = Instantiate(Ref<SceneObject>(original->Host()), parent, placement);
  Ref<Component> found;
  index = 0;
  copy->ForEachComponent([&](Component& component) {
    if (index++ == wanted) found = Ref<Component>(&component);
  });
  return found;
}

std::vector<SceneObject*> Detail::ActiveRoots() {
  std::vector<SceneObject*> found;
  for (const auto& scene : World::Get().scenes)
    for (Transform* root : scene->roots)
      if (root->Host()->ActiveInHierarchy()) found.push_back(root->Host());
  return found;
}

namespace {

Ref<SceneObject> FindTagged(SceneObject& object, std::string_view tag) {
  // An inactive object ends the search for its whole branch, since nothing below it can be active
  // either.
  if (!object.ActiveInHierarchy()) return {};
  if (object.Tag() == tag) return Ref<SceneObject>(&object);
  for (Transform* child : object.Transform()->Children())
    if (const Ref<SceneObject> found = FindTagged(*child->Host(), tag)) return found;
  return {};
}

}  // namespace

Ref<SceneObject> FindWithTag(std::string_view tag) {
  for (SceneObject* root : Detail::ActiveRoots())
    if (const Ref<SceneObject> found = FindTagged(*root, tag)) return found;
  return {};
}

Ref<SceneObject> FindAtPath(std::string_view path) {
  // For "A/B/C" the root must be named A, and "B/C" is sought below it. Without a slash the whole
  // path is the root's name. A root that fits but lacks the rest does not end the search, as
  // another may have the same name.
  const auto slash = path.find('/');
  for (SceneObject* root : Detail::ActiveRoots()) {
    if (root->Name() != path.substr(0, slash)) continue;
    if (slash == std::string_view::npos) return Ref<SceneObject>(root);
    if (const Ref<Transform> found = root->Transform()->FindChild(path.substr(slash + 1)); found && found->Host()->ActiveInHierarchy())
      return Ref<SceneObject>(found->Host());
  }
  return {};
}

}  // namespace Engine
