/*
 * Finds which objects handle a pointer event and tells them. The searches climb from the object
 * hit to its parents and ask each PointerTrigger whether it handles the kind; Tell then speaks to
 * exactly one object and climbs no further. Gestures call the two apart, because they must
 * remember whom they told, while Send does both in one go.
 */
#include "engine/input/Pointer.h"

#include "engine/core/ErrorHook.h"
#include "engine/core/Transform.h"

namespace Engine {

REGISTER(PointerTrigger)

namespace {

SceneObject* Above(const SceneObject& object) {
  const Transform* parent = object.Transform()->Parent();
  return parent ? parent->Host() : nullptr;
}

// The object itself is tested first. One fitting trigger among several on it is enough; an empty
// start gives an empty result.
template <class Test>
Ref<SceneObject> Nearest(const Ref<SceneObject>& from, Test test) {
  for (SceneObject* object = from.Get(); object; object = Above(*object)) {
    bool fits = false;
    object->ForEachComponent([&](Component& component) {
      if (const auto* trigger = dynamic_cast<const PointerTrigger*>(&component)) fits = fits || test(*trigger);
    });
    if (fits) return Ref<SceneObject>(object);
  }
  return {};
}

}  // namespace

Ref<PointerTrigger> PointerTrigger::Of(const Ref<Component>& component) { return Of(Ref<SceneObject>(component->Host())); }

Ref<PointerTrigger> PointerTrigger::Of(const Ref<SceneObject>& object) {
  if (const Ref<PointerTrigger> found = object->GetComponent<PointerTrigger>()) return found;
  return object->AddComponent<PointerTrigger>();
}

// Streams are made when first asked for. An existing stream alone does not make the object a
// handler: Handles also wants observers.
const Subject<PointerEventRef>& PointerTrigger::Stream(PointerKind kind) {
  auto& stream = streams[static_cast<std::size_t>(kind)];
  if (!stream) stream.emplace();
  return *stream;
}

bool PointerTrigger::Handles(PointerKind kind) const {
  const bool isDrag = kind == PointerKind::BeginDrag || kind == PointerKind::Drag || kind == PointerKind::EndDrag;
  // A locked list leaves the finger to the button under it.
  if (isDrag && !IsActiveAndEnabled()) return false;
  const auto& stream = streams[static_cast<std::size_t>(kind)];
  return Takes(kind) || (stream && stream->HasObservers());
}

Ref<SceneObject> Pointer::Send(const PointerEventRef& event, PointerKind kind, const Ref<SceneObject>& object) {
  const Ref<SceneObject> handler = FindHandler(kind, object);
  // Set before the telling, so that receivers see it. From then on Gesture::MayClick refuses a
  // click once the finger has moved.
  if (kind == PointerKind::Down && handler) event->IsHandedOn = true;
  Tell(event, kind, handler);
  return handler;
}

Ref<SceneObject> Pointer::FindHandler(PointerKind kind, const Ref<SceneObject>& object) {
  return Nearest(object, [kind](const PointerTrigger& trigger) { return trigger.Handles(kind); });
}

// One listener for any of the three parts is enough to make an object the target of the whole
// drag.
Ref<SceneObject> Pointer::FindDragHandler(const Ref<SceneObject>& object) {
  return Nearest(object, [](const PointerTrigger& trigger) {
    return trigger.Handles(PointerKind::BeginDrag) || trigger.Handles(PointerKind::Drag) || trigger.Handles(PointerKind::EndDrag);
  });
}

void Pointer::Tell(const PointerEventRef& event, PointerKind kind, const Ref<SceneObject>& object) {
  if (!object) return;
  // Whether a trigger handles the kind is not asked again, so a list disabled during its drag
  // still hears the end. The controls on the object react first, then the listeners of all its
  // triggers are told.
  const std::vector<Ref<PointerTrigger>> triggers = object->GetComponents<PointerTrigger>();
  for (const Ref<PointerTrigger>& trigger : triggers) Guarded([&] { trigger->React(kind, event); });
  for (const Ref<PointerTrigger>& trigger : triggers)
    if (const auto& stream = trigger->streams[static_cast<std::size_t>(kind)]) stream->OnNext(event);
}

// Goes up to the root, whoever handles the press, so a control also learns of touches that
// something inside it takes.
void Pointer::TellTouched(const Ref<SceneObject>& object) {
  for (SceneObject* each = object.Get(); each; each = Above(*each))
    for (const Ref<PointerTrigger>& trigger : each->GetComponents<PointerTrigger>()) Guarded([&] { trigger->OnTouchedInside(); });
}

// One objection is enough; an object without triggers allows clicks.
bool Pointer::AllowsClicks(const SceneObject& object) {
  const auto triggers = object.GetComponents<PointerTrigger>();
  return std::all_of(triggers.begin(), triggers.end(), [](const Ref<PointerTrigger>& trigger) { return trigger->AllowsClicks(); });
}

float Pointer::DragThreshold(const SceneObject& object) {
  // Without triggers this value remains, a distance that no finger covers.
  float smallest = std::numeric_limits<float>::max();
  for (const Ref<PointerTrigger>& trigger : object.GetComponents<PointerTrigger>()) smallest = std::min(smallest, trigger->DragThreshold());
  return smallest;
}

}  // namespace Engine
