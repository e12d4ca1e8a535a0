#pragma once
#include "engine/core/Component.h"
#include "engine/maths/Fwd.h"

namespace Engine {

class Asset;
class AssetSet;
class Scene;
class Transform;

inline constexpr bool IncludeInactive = true;

// A named place in a scene (or in a template) that components make into something.
class SceneObject final : public Object {
public:
  explicit SceneObject(std::string name);
  SceneObject(std::string name, const ClassInfo& transformClass);
  ~SceneObject() override;

  Engine::Transform* Transform() const { return transform; }

  // --- Active: the own flag, and with the parents' ---
  bool ActiveSelf() const { return activeSelf; }
  bool ActiveInHierarchy() const { return activeInHierarchy; }
  void SetActive(bool value);

  // Text that searches and triggers go by, and a layer 0..31 for physics masks and cameras. Their names are the game's.
  const std::string& Tag() const { return tag; }
  void SetTag(std::string value) { tag = std::move(value); }
  int Layer() const { return layer; }
  void SetLayer(int value) { layer = value; }

  Engine::Scene Scene() const;  // none for templates
  bool IsTemplate() const { return templateOf != nullptr; }
  bool IsLeaving() const { return isLeaving; }

  // --- Components, in the order in which they were added ---
  template <class T>
  Ref<T> AddComponent() {
    return Ref<T>(static_cast<T*>(&Adopt(std::make_unique<T>(), ClassOf<T>())));
  }
  Ref<Component> AddComponent(const ClassInfo& info);
  template <class T>
  Ref<T> GetComponent() const {
    for (const auto& component : components)
      if (T* fitting = Fitting<T>(*component)) return Ref<T>(fitting);
    return {};
  }
  template <class T>
  std::vector<Ref<T>> GetComponents() const {
    std::vector<Ref<T>> found;
    Collect(found);
    return found;
  }
  template <class T>
  Ref<T> GetComponentInParents() const {
    for (const SceneObject* object = this; object; object = object->ParentObject())
      if (const Ref<T> found = object->GetComponent<T>()) return found;
    return {};
  }
  template <class T>
  Ref<T> GetComponentInChildren(bool includeInactive = false) const {
    if (!includeInactive && !activeInHierarchy) return {};
    if (const Ref<T> found = GetComponent<T>()) return found;
    for (std::size_t i = 0; i < ChildObjects(); ++i)
      if (const Ref<T> found = ChildObject(i)->GetComponentInChildren<T>(includeInactive)) return found;
    return {};
  }
  template <class T>
  std::vector<Ref<T>> GetComponentsInChildren(bool includeInactive = false) const {
    std::vector<Ref<T>> found;
    CollectBelow(found, includeInactive);
    return found;
  }
  template <class Action>
  void ForEachComponent(Action action) const {
    for (std::size_t i = 0; i < components.size(); ++i) action(*components[i]);
  }

  // --- Streams ---
  Observable<Unit> EveryFrame();
  Observable<Unit> EveryLateFrame(int order = LateOrder::Followers);
  Observable<Unit> EveryPhysicsStep();
  Observable<Unit> WhenEnabled();
  Observable<Unit> WhenDisabled();
  Observable<Ref<Collider>> WhenTriggerEnter();
  Observable<Ref<Collider>> WhenTriggerStay();
  Observable<Ref<Collider>> WhenTriggerExit();

  // The first object below with that name, inactive ones too; itself counts.
  Ref<SceneObject> FindBelow(std::string_view name) const;

  // Keeps what the set holds as long as this object lives: the template that it was copied from, its inline settings.
  void Hold(std::shared_ptr<AssetSet> set);
  const std::vector<std::shared_ptr<AssetSet>>& Held() const { return held; }

private:
  friend class AssetSet;
  friend class Component;
  friend class Transform;
  friend struct TouchReports;
  friend struct World;
  friend Ref<Asset> DuplicateAsset(const Ref<Asset>& asset, Component& owner);
  struct Streams;

  // The component as a T, or null. Where the T lies is asked once for each class: casts take long, and components are looked up all the
  // time.
  template <class T>
  static T* Fitting(Component& component) {
    if (component.isLeaving) return nullptr;
    const std::size_t home = reinterpret_cast<std::uintptr_t>(component.info) / sizeof(ClassInfo) % answers<T>.size();
    const std::ptrdiff_t place = answers<T>[home].about == component.info ? answers<T>[home].place : PlaceOf<T>(component, home);
    return place < 0 ? nullptr : reinterpret_cast<T*>(reinterpret_cast<char*>(&component) + place);
  }
  struct Answer {
    const ClassInfo* about;
    std::ptrdiff_t place;  // -1: none
  };
  template <class T>
  static inline std::array<Answer, 32> answers{};
  // Where another class stands already, the answer is one of the next three.
  template <class T>
  [[gnu::noinline]] static std::ptrdiff_t PlaceOf(Component& component, std::size_t home) {
    Answer* answer = &answers<T>[home];
    for (std::size_t next = 1; next < 4 && answer->about && answer->about != component.info; ++next)
      answer = &answers<T>[(home + next) % answers<T>.size()];
    if (answer->about != component.info) {
      const T* fitting = dynamic_cast<T*>(&component);
      *answer = {component.info, fitting ? reinterpret_cast<const char*>(fitting) - reinterpret_cast<const char*>(&component) : -1};
    }
    return answer->place;
  }
  template <class T>
  void Collect(std::vector<Ref<T>>& found) const {
    for (const auto& component : components)
      if (T* fitting = Fitting<T>(*component)) found.push_back(Ref<T>(fitting));
  }
  template <class T>
  void CollectBelow(std::vector<Ref<T>>& found, bool includeInactive) const {
    if (!includeInactive && !activeInHierarchy) return;
    Collect(found);
    for (std::size_t i = 0; i < ChildObjects(); ++i) ChildObject(i)->CollectBelow(found, includeInactive);
  }
  const SceneObject* ParentObject() const;
  std::size_t ChildObjects() const;
  SceneObject* ChildObject(std::size_t index) const;
  Component& Adopt(std::unique_ptr<Component> component, const ClassInfo& info);
  Streams& OwnStreams();

  std::vector<std::unique_ptr<Component>> components;
  Engine::Transform* transform = nullptr;
  std::string tag;
  int layer = 0;
  std::vector<std::shared_ptr<AssetSet>> held;
  std::unique_ptr<Streams> streams;
  std::shared_ptr<AssetSet> OwnSet();  // for what is made for this object alone

  std::size_t place = 0;  // among the world's objects
  std::int32_t scene = 0;
  AssetSet* templateOf = nullptr;
  mutable SceneObject* twin = nullptr;  // while it is being copied
  bool activeSelf = true;
  bool activeInHierarchy = false;
  bool isLeaving = false;  // it works until the end of the frame; what comes below it goes with it
  bool isGone = false;     // it is being told so
  bool isInWorld = false;
};

// A new empty object; without a parent it stands in the active scene.
Ref<SceneObject> NewObject(std::string name, Ref<Transform> parent = {});

// Copies an object with all below it and its data; references inside point into the copy, others stay. Active copies have had
// OnCreated and OnEnabled when the call returns. A component gives the copy's component.
struct Placement {
  bool KeepWorld = false;
  std::optional<vec3> Position;  // in the world
  std::optional<quat> Rotation;
};
Ref<SceneObject> Instantiate(const Ref<SceneObject>& original, Ref<Transform> parent = {}, const Placement& placement = {});
Ref<Component> InstantiateComponent(const Ref<Component>& original, Ref<Transform> parent, const Placement& placement);
template <class T>
Ref<T> Instantiate(const Ref<T>& original, Ref<Transform> parent = {}, const Placement& placement = {}) {
  return InstantiateComponent(original, parent, placement).template As<T>();
}

// Searches in the loaded scenes, in order of loading; active objects only.
Ref<SceneObject> FindWithTag(std::string_view tag);
Ref<SceneObject> FindAtPath(std::string_view path);  // "A/B/C"
namespace Detail {
std::vector<SceneObject*> ActiveRoots();
}
template <class T>
Ref<T> FindObject() {
  for (SceneObject* root : Detail::ActiveRoots())
    if (const Ref<T> found = root->GetComponentInChildren<T>()) return found;
  return {};
}
template <class T>
std::vector<Ref<T>> FindObjects() {
  std::vector<Ref<T>> all;
  for (SceneObject* root : Detail::ActiveRoots())
    for (const Ref<T>& found : root->GetComponentsInChildren<T>()) all.push_back(found);
  return all;
}

// --- Component's look-ups are those of its object ---
template <class T>
Ref<T> Component::GetComponent() const {
  return host->GetComponent<T>();
}
template <class T>
std::vector<Ref<T>> Component::GetComponents() const {
  return host->GetComponents<T>();
}
template <class T>
Ref<T> Component::GetComponentInParents() const {
  return host->GetComponentInParents<T>();
}
template <class T>
Ref<T> Component::GetComponentInChildren(bool includeInactive) const {
  return host->GetComponentInChildren<T>(includeInactive);
}
template <class T>
std::vector<Ref<T>> Component::GetComponentsInChildren(bool includeInactive) const {
  return host->GetComponentsInChildren<T>(includeInactive);
}
template <class T>
Ref<T> Component::AddComponent() const {
  return host->AddComponent<T>();
}

}  // namespace Engine
