/*
 * Owns the objects that live in scenes and takes them through their lives. Own stores a tree,
 * EnterAll marks it as part of a scene and finds what has become active, and TurnOn tells those
 * components that they are created and enabled; frame hooks then start new ones, run their frames
 * and sweep. Destroying only marks and queues: Sweep tells the components, ends their lives and
 * moves the memory to a graveyard, which Bury empties later. Clone copies a tree and turns its
 * inner references to the copy, while AssetSet owns assets and templates.
 */
#include "engine/core/World.h"
#include "engine/core/Transform.h"

#include "engine/core/ErrorHook.h"
#include "engine/core/SceneObjectStreams.h"
#include "engine/core/Single.h"
#include "engine/reactive/Scheduler.h"

namespace Engine {
namespace {

const FrameLoop::Hook startHook(Phase::Starts, [] { World::Get().StartNew(); });
const FrameLoop::Hook frameHook(Phase::Frame, [] { World::Get().RunFrameCallbacks(); });
const FrameLoop::Hook sweepHook(
    Phase::FrameEnd, [] { World::Get().Sweep(); }, 100);

// Calls the action with every reference below a value: fields, lists, inner records.
void ForEachReference(const ValueType& type, void* value, const std::function<void(const ValueType&, void*)>& action) {
  switch (type.Kind) {
    case FieldKind::Reference: return action(type, value);
    case FieldKind::Record:
      for (const Field& field : type.Record().Fields) ForEachReference(*field.Type, field.In(value), action);
      return;
    case FieldKind::List:
    case FieldKind::Optional:
      // Depends on the order of FieldKind: the kinds from List on are the ones that may hold
      // references, so a list of a lower kind is skipped without a look at its elements.
      if (type.Element->Kind < FieldKind::List) return;  // plain values
      for (std::size_t i = 0; i < type.Count(value); ++i) ForEachReference(*type.Element, type.At(value, i), action);
      return;
    default: return;
  }
}

}  // namespace

World& World::Get() { return Single<World>(); }

World::World() { scenes.push_back(std::make_unique<SceneData>(SceneData{.id = 0, .name = "", .roots = {}, .held = {}, .isLoaded = true})); }

World::~World() {
  // Objects may refer to one another while they go: all lose their ties first.
  for (const auto& object : objects) {
    object->ForEachComponent([](Component& component) { ObjectLife::EndTies(component); });
    ObjectLife::EndTies(*object);
  }
}

// --- Coming to life ---

void World::Own(SceneObject& root) {
  // An object's place is its index in `objects`, and Sweep relies on that to take it out without a
  // search. A tree must come here only once, since each object is handed to a unique_ptr.
  root.place = objects.size();
  objects.emplace_back(&root);
  for (Transform* child : root.transform->Children()) Own(*child->Host());
}

World::Gathering::Gathering(World& world) : world(world) {
  // Callbacks that run over a gathered list may enter or switch off further trees, so each
  // Gathering needs a list of its own. Spare ones come back cleared but keep their capacity.
  if (world.spareLists.empty()) return;
  objects = std::move(world.spareLists.back());
  world.spareLists.pop_back();
}
World::Gathering::~Gathering() {
  objects.clear();
  world.spareLists.push_back(std::move(objects));
}

void World::Enter(SceneObject& root, std::int32_t scene) {
  SceneObject* const roots[] = {&root};
  EnterAll(roots, scene);
}

void World::EnterAll(std::span<SceneObject* const> entering, std::int32_t scene) {
  const std::function<void(SceneObject&)> mark = [&](SceneObject& object) {
    object.isInWorld = true;
    object.scene = scene;
    for (Transform* child : object.transform->Children()) mark(*child->Host());
  };
  Gathering starting(*this);
  SceneData* const home = FindScene(scene);
  for (SceneObject* root : entering) {
    const bool isNew = !root->isInWorld;
    if (isNew || root->scene != scene) mark(*root);
    // A root that was in the world already has been listed by EnterSiblings when SetParent moved
    // it; pushing it here too would list it twice.
    if (isNew && home && !root->transform->Parent()) home->roots.push_back(root->transform);
  }
  // All are there before the first of them is told.
  const auto collect = [&](const auto& collectChild, SceneObject& object) -> void {
    object.activeInHierarchy = true;
    starting.objects.push_back(&object);
    for (Transform* child : object.transform->Children())
      if (child->Host()->activeSelf) collectChild(collectChild, *child->Host());
  };
  for (SceneObject* root : entering) {
    const SceneObject* parent = root->ParentObject();
    // Put below a parent that is going, a tree goes too. Sweep may have gathered that parent
    // already, so the tree is queued for itself and not left to the walk through the parent's
    // children.
    if (parent && parent->isLeaving && !root->isLeaving) LetGo(*root);
    const bool isActive = root->activeSelf && (!parent || parent->activeInHierarchy);
    // What has gone is never switched on again, nor what is built in a scene that goes: there would be no end if that built anew in turn.
    const bool mayBegin = !root->isGone && !(isSweeping && home && home->isLeaving);
    // Only a change counts: where the state already fits, nobody is told, so entering the same
    // scene again switches nothing twice.
    if (!isActive && root->activeInHierarchy)
      TurnOff(*root);
    else if (isActive && !root->activeInHierarchy && mayBegin)
      collect(collect, *root);
  }
  TurnOn(starting.objects);
}

void World::RefreshActivity(SceneObject& object) {
  if (object.isInWorld) Enter(object, object.scene);
}

void World::TurnOn(const std::vector<SceneObject*>& starting) {
  for (SceneObject* object : starting) {
    // Components may be added, and the object may be switched off, by what they do here.
    for (std::size_t i = 0; i < object->components.size() && object->activeInHierarchy; ++i) Created(*object->components[i]);
    // Heard after the object's components, and not at all if one of them has switched it off.
    if (object->streams && object->activeInHierarchy) object->streams->enabled.OnNext();
  }
}

void World::Created(Component& component) {
  if (component.isLeaving) return;
  if (!component.wasCreated) TellCreated(component);
  // OnCreated may have switched off the component or its object, so both are looked at after it.
  if (component.isEnabled && component.host->activeInHierarchy) Enable(component);
}

void World::TellCreated(Component& component) {
  component.wasCreated = true;
  if (component.info->HasFrame) withFrame.push_back(&component);
  // Switching the component off does not end the subscription; the test inside is made at each
  // call instead.
  if (component.info->HasLateFrame)
    EveryLateFrame(component.LateFrameOrder())
        .Subscribe([&component] {
          if (component.isOn && component.wasStarted && !component.host->isLeaving) component.OnLateFrame();
        })
        .AddTo(&component);
  if (component.info->HasPhysicsStep)
    EveryPhysicsStep()
        .Subscribe([&component] {
          if (component.isOn && component.wasStarted && !component.host->isLeaving) component.OnPhysicsStep();
        })
        .AddTo(&component);
  Guarded([&] { component.OnCreated(); });
}

void World::EnabledChanged(Component& component) {
  // Before creation the flag is only kept; Created reads it when its time comes.
  if (!component.wasCreated || component.isLeaving) return;
  if (!component.isEnabled)
    Disable(component);
  else if (component.host->activeInHierarchy)
    Enable(component);
}

void World::Replace(std::unique_ptr<Component> old, Component& successor) {
  successor.wasCreated = old->wasCreated;
  successor.wasStarted = old->wasStarted;
  successor.isOn = old->isOn;
  // Swapped in place, so the order of calls stays and a loop of StartNew or RunFrameCallbacks that
  // is under way keeps its index.
  std::ranges::replace(toStart, old.get(), &successor);
  std::ranges::replace(withFrame, old.get(), &successor);
  ObjectLife::EndTies(*old);
  ObjectLife::Vanish(*old);
  graveyard.push_back({std::move(old), Clock::FrameCount(), true});  // as long as any that stood below it
}

void World::Enable(Component& component) {
  if (component.isOn) return;
  component.isOn = true;
  // Switched on, off and on again before the start phase, a component stands here twice. StartNew
  // starts it at the first entry and skips the second by wasStarted.
  if (!component.wasStarted) toStart.push_back(&component);
  if (component.info->HasEnabled) Guarded([&] { component.OnEnabled(); });
}

void World::Disable(Component& component) {
  if (!component.isOn) return;
  component.isOn = false;
  Guarded([&] { component.OnDisabled(); });
}

void World::TurnOff(SceneObject& root) {
  Gathering ending(*this);
  const std::function<void(SceneObject&)> collect = [&](SceneObject& object) {
    if (!object.activeInHierarchy) return;
    object.activeInHierarchy = false;
    ending.objects.push_back(&object);
    for (Transform* child : object.transform->Children()) collect(*child->Host());
  };
  collect(root);
  for (SceneObject* object : ending.objects) {
    // If a callback switches the object on again, the components not yet reached stay as they are.
    for (std::size_t i = 0; i < object->components.size() && !object->activeInHierarchy; ++i) Disable(*object->components[i]);
    if (object->streams && !object->activeInHierarchy) object->streams->disabled.OnNext();
  }
}

void World::StartNew() {
  // One made by a start callback is started in the same phase.
  for (std::size_t i = 0; i < toStart.size(); ++i) {
    Component* component = toStart[i];
    // One that is off now can be dropped with the list: Enable queues it again when it is next
    // switched on.
    if (!component || component->wasStarted || !component->isOn || component->isLeaving || component->host->isLeaving) continue;
    component->wasStarted = true;
    Guarded([&] { component->OnStarted(); });
  }
  toStart.clear();
}

void World::RunFrameCallbacks() {
  // Counted beforehand, so a component created by a frame callback gets its first frame no earlier
  // than the next run.
  const std::size_t present = withFrame.size();
  for (std::size_t i = 0; i < present; ++i) {
    Component* component = withFrame[i];
    if (!component->isOn || !component->wasStarted || component->isLeaving || component->host->isLeaving) continue;
    Guarded([&] { component->OnFrame(); });
  }
}

void World::TellPaused(bool isPaused) {
  for (std::size_t i = 0; i < objects.size(); ++i)
    for (std::size_t j = 0; j < objects[i]->components.size(); ++j) {
      Component& component = *objects[i]->components[j];
      if (component.wasCreated && !component.isLeaving) Guarded([&] { component.OnAppPaused(isPaused); });
    }
}

// --- The end ---

void World::AskToDestroy(SceneObject& object) {
  if (!object.isInWorld && !object.templateOf) return;
  // Left out at once for whoever looks from outside; its own place in the world stays as it was.
  object.transform->LeaveSiblings();
  // A template is not swept: references to it read as none at once, while its memory stays with
  // the AssetSet that owns it.
  object.isInWorld ? LetGo(object) : ObjectLife::Vanish(object);
}

void World::LetGo(SceneObject& object) {
  const std::function<void(SceneObject&)> mark = [&](SceneObject& each) {
    each.isLeaving = true;
    for (Transform* child : each.transform->Children()) mark(*child->Host());
  };
  mark(object);
  // Only the top is queued; Sweep finds the rest through the children. An object asked for twice
  // is still gathered once, thanks to isGone.
  leavingObjects.push_back(&object);
}

void World::AskToDestroy(Component& component) {
  if (component.isLeaving || component.host->isLeaving || &component == component.host->transform) return;
  component.isLeaving = true;
  component.host->transform->OnComponentsChanged();
  leavingComponents.push_back(&component);
}

void World::AskUnloading() {
  // AskToDestroy takes the front root off the list, which is what ends the inner loop.
  for (const auto& scene : scenes)
    while (scene->isLeaving && !scene->roots.empty()) AskToDestroy(*scene->roots.front()->Host());
}

void World::Sweep() {
  isSweeping = true;
  // Ending ties and subscriptions can ask for more destruction, so the rounds go on until both
  // queues are empty and leaving scenes have no roots.
  for (AskUnloading(); !leavingObjects.empty() || !leavingComponents.empty(); AskUnloading()) {
    std::vector<SceneObject*> gone;
    std::vector<Component*> parts;
    const std::function<void(SceneObject&)> collect = [&](SceneObject& object) {
      if (std::exchange(object.isGone, true)) return;  // it was asked for itself, and with what it is below
      gone.push_back(&object);
      for (Transform* child : object.transform->Children()) collect(*child->Host());
    };
    // 1. They are told while all of them can still be used. What is destroyed by that joins.
    const auto tell = [this](Component& component) {
      Disable(component);
      // Once, also when its object goes after it.
      if (std::exchange(component.wasCreated, false)) Guarded([&] { component.OnDestroyed(); });
    };
    // The queues are emptied again before each object or part, so what a callback destroys is told
    // in this same round. Single components wait until no gathered object is left to tell.
    for (std::size_t next = 0, nextPart = 0;;) {
      for (SceneObject* object : std::exchange(leavingObjects, {})) collect(*object);
      for (Component* component : std::exchange(leavingComponents, {}))
        if (!component->host->isLeaving) parts.push_back(component);
      if (next < gone.size()) {
        SceneObject& object = *gone[next++];
        // Off before the callbacks: Created and EnabledChanged look at this flag, so enabling a
        // component of this object from a callback does not switch it on again.
        const bool wasActive = std::exchange(object.activeInHierarchy, false);
        for (std::size_t i = 0; i < object.components.size(); ++i) tell(*object.components[i]);
        if (wasActive && object.streams) object.streams->disabled.OnNext();
      } else if (nextPart < parts.size()) {
        tell(*parts[nextPart++]);
      } else {
        break;
      }
    }
    // 2. Their lives end, all at once before the first stream hears of it, so that nothing renews itself.
    const auto forEach = [&](auto action) {
      for (SceneObject* object : gone) {
        object->ForEachComponent(action);
        action(*object);
      }
      for (Component* component : parts) action(*component);
    };
    forEach([](Object& object) { ObjectLife::MarkEnded(object); });
    forEach([](Object& object) { ObjectLife::EndTies(object); });
    forEach([](Object& object) {
      // The cast to void gives the address of the whole component and not of a base within it, so
      // that address and the class's size together span its own fields.
      if (const auto* component = dynamic_cast<const Component*>(&object))
        SubscriptionHolder::ClearAllWithin(dynamic_cast<const void*>(component), component->Class().Size);
    });
    // 3. References read as none.
    forEach([](Object& object) { ObjectLife::Vanish(object); });

    const std::uint64_t frame = Clock::FrameCount();
    // These lists hold bare pointers, so the ended ones are taken out while their memory still
    // stands.
    std::erase_if(withFrame, [](const Component* component) { return component->HasEnded(); });
    std::erase_if(toStart, [](const Component* component) { return component->HasEnded(); });
    for (Component* component : parts) {
      auto& siblings = component->host->components;
      const auto found = std::find_if(siblings.begin(), siblings.end(), [&](const auto& each) { return each.get() == component; });
      graveyard.push_back({std::move(*found), frame, false});
      siblings.erase(found);
    }
    for (SceneObject* object : gone) {
      const SceneData* scene = FindScene(object->scene);
      std::unique_ptr<SceneObject>& place = objects[object->place];
      graveyard.push_back({std::move(place), frame, !scene || scene->isLeaving});
      // With five objects and the one at place 1 going, the last moves from 4 to 1 and its place
      // becomes 1. If the last one itself goes, only the pop is needed.
      if (object->place + 1 < objects.size()) {
        place = std::move(objects.back());
        place->place = object->place;
      }
      objects.pop_back();
    }
  }
  isSweeping = false;
  // Nothing stands in them any more. Their assets end last: whoever hears of that finds all in order.
  std::vector<std::unique_ptr<SceneData>> over;
  // `over` lives until Sweep returns, so the scenes and what they hold end after the active scene
  // is chosen and Bury is done.
  std::erase_if(scenes, [&over](auto& scene) { return scene->isLeaving && (over.push_back(std::move(scene)), true); });
  // The scene loaded last takes over from the active one.
  if (!FindScene(activeScene)) activeScene = (*std::ranges::find_if(scenes.rbegin(), scenes.rend(), &SceneData::isLoaded))->id;
  Bury();
}

void World::Bury() {
  // The memory of what went in this frame is kept for one more; that of whole scenes until the next one stands.
  const std::uint64_t frame = Clock::FrameCount();
  // Graves are moved here and destroyed on return, so no destructor runs while the graveyard is
  // being rearranged.
  std::vector<Buried> freed;
  std::erase_if(graveyard, [&](Buried& grave) {
    // What was buried in frame 10 is kept by the sweep of frame 10, as 10 >= 10, and freed by that
    // of frame 11 unless it is kept as part of a scene.
    if (grave.frame >= frame || (grave.isOfScene && keepsUnloaded)) return false;
    freed.push_back(std::move(grave));
    return true;
  });
}

// --- Copies ---

std::unique_ptr<Asset> World::CloneAsset(const Asset& asset) {
  std::unique_ptr<Object> made = asset.info->Create();
  std::unique_ptr<Asset> copy(dynamic_cast<Asset*>(made.release()));
  copy->SetName(asset.Name());
  copy->info = asset.info;
  CopyFields(asset.info->Fields(), copy.get(), &dynamic_cast<const Asset&>(asset));
  return copy;
}

SceneObject& World::Clone(const SceneObject& original) {
  std::vector<std::pair<const SceneObject*, SceneObject*>> pairs;
  const std::function<SceneObject&(const SceneObject&)> copyTree = [&](const SceneObject& from) -> SceneObject& {
    auto* to = new SceneObject(from.Name(), *from.transform->info);
    // A note for the second pass, which turns references by it. It is reset at the end, or a later
    // clone could point into this copy.
    from.twin = to;
    pairs.emplace_back(&from, to);
    to->tag = from.tag;
    to->layer = from.layer;
    to->activeSelf = from.activeSelf;
    for (const auto& component : from.components) {
      if (component->isLeaving) continue;
      // The new object already has a transform of the same class, so its fields are filled in and
      // no second one is adopted.
      Component& copy =
          component.get() == from.transform
              ? *to->transform
              : to->Adopt(std::unique_ptr<Component>(dynamic_cast<Component*>(component->info->Create().release())), *component->info);
      component->twin = &copy;
      CopyFields(component->info->Fields(), dynamic_cast<void*>(&copy), dynamic_cast<const void*>(component.get()));
    }
    // Without keepWorld the copied local values stand as they are, and children are added in their
    // old order.
    for (const Transform* child : from.transform->Children()) copyTree(*child->Host()).transform->SetParent(to->transform, false);
    return *to;
  };
  SceneObject& copy = copyTree(original);

  // References inside the tree point into the copy; settings written inline are copied with it.
  std::shared_ptr<AssetSet> own;
  std::unordered_map<const Asset*, Asset*> settings;
  std::function<void(const ValueType&, void*)> point;
  const auto pointAll = [&](const RecordType& record, void* object) {
    for (const Field& field : record.Fields)
      if (field.Type->Kind >= FieldKind::List) ForEachReference(*field.Type, field.In(object), point);
  };
  point = [&](const ValueType& type, void* reference) {
    Object* target = type.Get(reference);
    if (!target) return;
    if (const auto* object = dynamic_cast<const SceneObject*>(target)) {
      // No twin means that the target lies outside the copied tree; the reference then stays where
      // it points.
      if (object->twin) type.Set(reference, object->twin);
    } else if (const auto* component = dynamic_cast<const Component*>(target)) {
      if (component->twin) type.Set(reference, component->twin);
    } else if (const auto* asset = dynamic_cast<const Asset*>(target); asset && asset->isInline) {
      // Noted before its own references are followed: settings used by two fields are copied once,
      // and settings that lead back to themselves do not recurse without end. The reference into
      // the map stays valid while deeper calls add entries.
      Asset*& twin = settings[asset];
      if (!twin) {
        if (!own) own = copy.OwnSet();
        std::unique_ptr<Asset> made = CloneAsset(*asset);
        twin = made.get();
        own->Take(std::move(made), *asset->info, true);
        pointAll(asset->info->Fields(), dynamic_cast<void*>(twin));
      }
      type.Set(reference, twin);
    }
  };
  for (const auto& [from, to] : pairs)
    for (const auto& component : to->components) pointAll(component->info->Fields(), dynamic_cast<void*>(component.get()));

  // The copy keeps what the original lives on.
  for (const SceneObject* each = &original; each; each = each->ParentObject()) {
    if (each->templateOf) copy.Hold(each->templateOf->shared_from_this());
    for (const auto& set : each->held) copy.Hold(set);
  }
  for (const auto& [from, to] : pairs) {
    from->twin = nullptr;
    for (const auto& component : from->components) component->twin = nullptr;
    if (from != &original)
      for (const auto& set : from->held) to->Hold(set);
  }
  return copy;
}

// For trees that neither Own nor AddTemplate has taken, since their unique_ptrs would delete the
// objects again. Children go first because the list of them is read from the root's transform.
void World::DeleteTree(SceneObject& root) {
  for (Transform* child : root.transform->Children()) DeleteTree(*child->Host());
  delete &root;
}

// --- Scenes ---

World::SceneData* World::FindScene(std::int32_t id) {
  for (const auto& scene : scenes)
    if (scene->id == id) return scene.get();
  return nullptr;
}

// --- Assets ---

AssetSet::~AssetSet() {
  for (const auto& asset : assets) ObjectLife::EndTies(*asset);
  for (const auto& asset : assets) ObjectLife::Vanish(*asset);
}

void AssetSet::Take(std::unique_ptr<Asset> asset, const ClassInfo& info, bool isInline) {
  asset->info = &info;
  asset->isInline = isInline;
  assets.push_back(std::move(asset));
}

Ref<Asset> AssetSet::Add(const ClassInfo& info, bool isInline) {
  std::unique_ptr<Object> made = info.Create();
  auto* asset = dynamic_cast<Asset*>(made.get());
  if (!asset) throw std::invalid_argument(std::string(info.FullName) + " is no asset");
  // Released only once the cast has held: on the throw above, `made` still owns the object and
  // frees it.
  made.release();
  Take(std::unique_ptr<Asset>(asset), info, isInline);
  return Ref<Asset>(asset);
}

void AssetSet::AddTemplate(SceneObject& root) {
  // Marks the object as a template: AskToDestroy accepts it by this although it is not in the
  // world, and Clone uses it to keep the set alive for the copy.
  root.templateOf = this;
  assets.emplace_back(&root);
  for (Transform* child : root.transform->Children()) AddTemplate(*child->Host());
}

void AssetSet::Uses(std::shared_ptr<AssetSet> other) {
  // A set that held itself would never be freed, as its count could not reach zero.
  if (other && other.get() != this && std::find(used.begin(), used.end(), other) == used.end()) used.push_back(std::move(other));
}

Ref<Asset> DuplicateAsset(const Ref<Asset>& asset, Component& owner) {
  std::unique_ptr<Asset> copy = World::CloneAsset(*asset);
  Asset* made = copy.get();
  // Not inline, so a clone of the owner refers to this same asset and does not copy it.
  owner.Host()->OwnSet()->Take(std::move(copy), *made->info, false);
  return Ref<Asset>(made);
}

}  // namespace Engine
