/*
 * Follows one finger and turns its positions into pointer events for the objects it means. The
 * press fixes the touched object and the press target; moves update hovering and may begin a drag;
 * Release or Cancel closes everything. All steps share one live record, into which receivers may
 * write other targets. FollowTargets compares these with the ones last told, and so runs at the
 * start of each later step.
 */
#include "engine/input/Gesture.h"

#include "engine/core/Transform.h"

namespace Engine {

Gesture::Gesture(const TouchSurface& surface, int id, vec2 position, double time)
    : surface(surface), event(std::make_shared<PointerEvent>()) {
  event->Id = id;
  event->Position = event->PressPosition = position;
  event->Time = time;
  touched = HitNow();
  event->Selected = touched;
  Hover(touched);
  Pointer::TellTouched(touched);
  // A Down handler wins over a Click handler, even one nearer to the finger. The object chosen
  // here is also the one that may be clicked later.
  pressed = Pointer::FindHandler(PointerKind::Down, touched);
  if (!pressed) pressed = Pointer::FindHandler(PointerKind::Click, touched);
  event->PressTarget = pressed;
  Pointer::Tell(event, PointerKind::Down, pressed);
}

// The move that begins a drag also gives the first Drag event.
void Gesture::Move(vec2 position, double time) {
  FollowTargets();
  Advance(position, time);
  Hover(HitNow());
  if (!event->IsDragging) BeginDragWhenFar();
  if (event->IsDragging) Pointer::Tell(event, PointerKind::Drag, dragged);
}

void Gesture::Release(vec2 position, double time) {
  // After this Move the second Advance finds the same place and time, so Delta and DeltaTime are 0
  // at the release.
  if (position != event->Position) Move(position, time);
  FollowTargets();
  Advance(position, time);
  event->HasEnded = true;
  const Ref<SceneObject> hit = HitNow();
  // The drop comes first: a lifted icon destroys itself when it hears of the release.
  if (event->IsDragging) Pointer::Send(event, PointerKind::Drop, hit);
  Pointer::Tell(event, PointerKind::Up, pressed);
  // This is asked after the Up, whose receivers may have switched the target off, and before End,
  // which clears the IsDragging that MayClick reads.
  if (MayClick(pressed, hit)) Pointer::Tell(event, PointerKind::Click, pressed);
  End();
}

void Gesture::Cancel() {
  FollowTargets();
  event->HasEnded = event->IsCancelled = true;
  Pointer::Tell(event, PointerKind::Up, pressed);
  End();
}

void Gesture::End() {
  if (event->IsDragging) Pointer::Tell(event, PointerKind::EndDrag, dragged);
  event->IsDragging = false;
  Hover({});
}

void Gesture::StepFrame() {
  FollowTargets();
  if (!pressed || pressed->ActiveInHierarchy()) return;
  // It cannot be clicked any more. What is being dragged goes on: the button may be one that left a list's sight.
  TakeBack(PointerKind::Up, pressed);
  // Clearing both keeps FollowTargets from seeing a difference and telling the Up again.
  pressed = event->PressTarget = {};
}

void Gesture::Advance(vec2 position, double time) {
  event->Delta = position - event->Position;
  event->Position = position;
  // Once set it stays, even if the finger returns. At 2 pixels a unit, 24 pixels are 12 units and
  // exceed the 10 allowed.
  event->HasMoved = event->HasMoved || Way() > PointerEvent::Tremble;
  event->DeltaTime = std::max(time - event->Time, 0.0);
  event->Time = time;
}

// Only differences are told: from one cell of a list to the next, the old cell gets Exit and the
// new one Enter, while the list hears nothing.
void Gesture::Hover(const Ref<SceneObject>& hit) {
  if (!hovered.empty() && hovered.front() == hit) return;
  std::vector<Ref<SceneObject>> now;
  for (const Transform* each = hit ? hit->Transform() : nullptr; each; each = each->Parent()) now.emplace_back(each->Host());
  const std::vector<Ref<SceneObject>> before = std::exchange(hovered, now);
  const auto tellNew = [this](PointerKind kind, const auto& objects, const auto& known) {
    for (const Ref<SceneObject>& object : objects)
      if (std::find(known.begin(), known.end(), object) == known.end()) Pointer::Tell(event, kind, object);
  };
  tellNew(PointerKind::Exit, before, now);
  tellNew(PointerKind::Enter, now, before);
}

void Gesture::FollowTargets() {
  // The new target gets no Down from here, only what follows, such as the Up.
  if (event->PressTarget != pressed) {
    TakeBack(PointerKind::Up, pressed);
    pressed = event->PressTarget;
  }
  if (event->DragTarget != dragged) {
    if (event->IsDragging) TakeBack(PointerKind::EndDrag, dragged);
    dragged = event->DragTarget;
    // An emptied target ends the drag. A drag that begins by distance does not pass here and so
    // never counts as lifted.
    isLifted = event->IsDragging = static_cast<bool>(dragged);
    Pointer::Tell(event, PointerKind::BeginDrag, dragged);
  }
}

void Gesture::TakeBack(PointerKind kind, const Ref<SceneObject>& object) const {
  // For this object the finger never moved: a list behind it must not take the end for a flick.
  const auto ended = std::make_shared<PointerEvent>(*event);
  ended->Position = ended->PressPosition;
  ended->Delta = vec2(0);
  ended->PressTarget = pressed;
  ended->DragTarget = dragged;
  ended->HasMoved = false;
  ended->HasEnded = true;
  Pointer::Tell(ended, kind, object);
}

void Gesture::BeginDragWhenFar() {
  // The search starts at what the press hit, not at what lies under the finger now.
  const Ref<SceneObject> handler = Pointer::FindDragHandler(touched);
  if (!handler) return;
  if (Way() <= Pointer::DragThreshold(*handler)) return;
  dragged = event->DragTarget = handler;
  event->IsDragging = true;
  Pointer::Tell(event, PointerKind::BeginDrag, dragged);
}

float Gesture::Way() const { return glm::distance(event->Position, event->PressPosition) / surface.PixelsPerUnit(); }

bool Gesture::MayClick(const Ref<SceneObject>& target, const Ref<SceneObject>& hit) const {
  if (!target || !hit || !hit->Transform()->IsBelow(*target->Transform())) return false;
  if (event->IsDragging && dragged != target) return false;
  // A finger may slide on a button. What it turned or flicked on its way was not tapped.
  if (event->HasMoved && (event->IsDragging || event->IsHandedOn)) return false;
  return target->ActiveInHierarchy() && !target->IsLeaving() && Pointer::AllowsClicks(*target);
}

// A lifted object hangs under the finger and would hide the place it is to be dropped on.
Ref<SceneObject> Gesture::HitNow() const { return surface.FrontMost(event->Position, isLifted ? dragged : Ref<SceneObject>()); }

}  // namespace Engine
