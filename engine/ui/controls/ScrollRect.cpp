/*
 * Moves a content rectangle inside a view by finger, wheel and momentum. A drag arrives in React;
 * Follow adds the finger's units to the place and records them, and FingerSpeed turns recent ones
 * into a velocity, with which OnFrame lets RollOn go on after the release. Follow, RollOn and
 * SetPosition all write through Put, which tells OnMoved, and Beyond measures how far a place has
 * passed the ends. While isSteered is set, OnFrame moves nothing.
 */
#include "engine/ui/controls/ScrollRect.h"

#include "engine/input/Input.h"
#include "engine/ui/Hits.h"
#include "engine/ui/RectTransform.h"
#include "engine/ui/Screen.h"

namespace Engine {

REGISTER(ScrollRect)

namespace {

constexpr float leftAfterSecond = 1.0f / 8;  // of the velocity, when it rolls out
constexpr float leastSpeed = 10;
constexpr float springTime = 0.1f;
constexpr double speedWindow = 0.1;      // seconds that count for the finger's speed
constexpr double longestWay = 1.0 / 30;  // a finger that rested has moved only just before it told

}  // namespace

const ClassInfo* ScrollRect::NeededTransform() const { return &ClassOf<RectTransform>(); }

RectTransform& ScrollRect::View() const { return *RectTransform::Of(Transform()); }

void ScrollRect::OnCreated() {
  Input::OnWheel().Subscribe([this](const WindowEvent& event) { TurnWheel(event.position, event.notches); }).AddTo(this);
}

// Each notch is a flick of a finger: whoever turns pages by flicks turns one, and all else rolls on.
void ScrollRect::TurnWheel(vec2 screenPoint, float notches) {
  constexpr float push = 500;   // units a second
  constexpr float flick = 100;  // units, in no time
  if (!Enabled() || !Host()->ActiveInHierarchy() || isSteered || isDragging) return;
  const std::vector<TouchHit> hits = HitsAt(screenPoint);
  // Of nested scroll rectangles only the innermost one around the front hit turns.
  if (hits.empty() || hits.front().Object->GetComponentInParents<ScrollRect>().Get() != this) return;
  // The speed is worked out before the drag is told: EndDrag finds no recorded ways, so React sets
  // the velocity to 0, and the last line puts the speed back. From rest one notch gives 500 units
  // a second.
  const vec2 way = WithoutLocked(vertical ? vec2(0, -notches) : vec2(notches, 0)), speed = velocity + way * push;
  if (way == vec2(0)) return;
  const auto finger = std::make_shared<PointerEvent>();
  finger->Position = finger->PressPosition = screenPoint;
  finger->Time = Clock::RealTime();
  finger->HasMoved = true;
  const Ref<SceneObject> self(Host());
  Pointer::Tell(finger, PointerKind::BeginDrag, self);
  finger->Position += glm::sign(way) * flick * Screen::PixelsPerUnit();
  Pointer::Tell(finger, PointerKind::EndDrag, self);
  if (!isSteered) velocity = speed;
}

void ScrollRect::OnDisabled() {
  const bool wasMoving = std::exchange(isDragging, false) || velocity != vec2(0);
  velocity = vec2(0);
  if (wasMoving) moved.OnNext();
}

bool ScrollRect::Takes(PointerKind kind) const {
  return kind == PointerKind::BeginDrag || kind == PointerKind::Drag || kind == PointerKind::EndDrag;
}

void ScrollRect::React(PointerKind kind, const PointerEventRef& event) {
  if (kind == PointerKind::BeginDrag) {
    if (!IsActiveAndEnabled() || !content) return;
    isDragging = true;
    isSteered = false;
    ways.clear();
    // NaN equals nothing, so the first Follow takes loosePlace from where the content really is.
    shownPlace = vec2(std::numeric_limits<float>::quiet_NaN());
    grabbed.OnNext();
  } else if (kind == PointerKind::Drag && isDragging) {
    Follow(*event);
  } else if (kind == PointerKind::EndDrag && isDragging) {
    isDragging = false;
    velocity = FingerSpeed(event->Time);
  }
}

void ScrollRect::Follow(const PointerEvent& finger) {
  if (!content) return;
  const auto to = Ui::ScreenPointToLocal(View(), finger.Position), from = Ui::ScreenPointToLocal(View(), finger.Position - finger.Delta);
  const vec2 units = to && from ? WithoutLocked(*to - *from) : vec2(0);
  // After half a second of rest, a move of 10 units counts as 1/30 s, thus 300 units a second and
  // not 20.
  ways.push_back({finger.Time, std::min(finger.DeltaTime, longestWay), units});
  lastTime = finger.Time;
  restTime = 0;
  hasFollowed = true;
  velocity = FingerSpeed(finger.Time);

  // The finger keeps the point that it holds, also when it comes back from beyond an end.
  const vec2 place = content->AnchoredPosition(), beyond = Beyond(place);
  // If something else has moved the content since the last Put, the loose place starts again from
  // there. Elastic shows half the overshoot, so 30 units seen beyond an end stand for 60 loose
  // ones; adding beyond once restores them.
  if (place != shownPlace) loosePlace = place + (movement == ScrollMovement::Elastic ? beyond : vec2(0));
  loosePlace += units;
  const vec2 past = WithoutLocked(Beyond(loosePlace));
  const float follows = movement == ScrollMovement::Free ? 0.0f : movement == ScrollMovement::Elastic ? 0.5f : 1.0f;
  shownPlace = loosePlace - past * follows;
  Put(shownPlace);
}

// Divides the units of the last 0.1 s by their time plus the rest since. Three ways of 10 units in
// 1/60 s each give 600 units a second, after 0.05 s of rest 300, and 0 once all have left the
// window. The floor of 1/240 s keeps the divisor above zero.
vec2 ScrollRect::FingerSpeed(double now) const {
  vec2 units{0};
  double seconds = ways.empty() ? 0 : now - ways.back().end;
  for (const Way& way : ways) {
    if (way.end <= now - speedWindow) continue;
    units += way.units;
    seconds += way.seconds;
  }
  return units / static_cast<float>(std::max(seconds, 1.0 / 240));
}

void ScrollRect::OnFrame() {
  if (!content || isSteered) return;
  if (isDragging) {
    // A finger that rests sends nothing.
    if (!std::exchange(hasFollowed, false)) restTime += Clock::RealFrameTime();
    velocity = FingerSpeed(lastTime + restTime);
  } else if (IsMoving()) {
    RollOn(Clock::RealFrameTime());
  }
}

void ScrollRect::RollOn(float seconds) {
  vec2 place = content->AnchoredPosition();
  const vec2 beyond = WithoutLocked(Beyond(place));
  velocity = WithoutLocked(velocity);
  // The power, and its integral as the way, make the roll independent of the frame rate. From 1000
  // units a second it ends after about 2.2 s and 476 units, at leastSpeed; without that limit it
  // would never reach 0.
  const float left = std::pow(leftAfterSecond, seconds);
  for (int axis = 0; axis < 2; ++axis) {
    if (beyond[axis] != 0 && movement == ScrollMovement::Elastic) {
      const float end = place[axis] - beyond[axis];
      place[axis] = SmoothDamp(place[axis], end, velocity[axis], springTime, std::numeric_limits<float>::infinity(), seconds);
      if (std::abs(place[axis] - end) > 0.5f || std::abs(velocity[axis]) > leastSpeed) continue;
      place[axis] = end;
      velocity[axis] = 0;
    } else {
      place[axis] += velocity[axis] * (1 - left) / -std::log(leftAfterSecond);
      velocity[axis] *= left;
      if (std::abs(velocity[axis]) < leastSpeed) velocity[axis] = 0;
    }
  }
  if (movement == ScrollMovement::Clamped) {
    const vec2 past = WithoutLocked(Beyond(place));
    place -= past;
    for (int axis = 0; axis < 2; ++axis)
      if (past[axis] != 0) velocity[axis] = 0;
  }
  Put(place);
}

// True also at rest beyond an end, so that OnFrame brings back content that code has put there,
// unless movement is Free.
bool ScrollRect::IsMoving() const {
  if (isDragging || velocity != vec2(0)) return true;
  return content && !isSteered && IsActiveAndEnabled() && movement != ScrollMovement::Free &&
         WithoutLocked(Beyond(content->AnchoredPosition())) != vec2(0);
}

// The rest of a drag that is lost here is passed over by React. The next BeginDrag clears the flag
// before OnGrabbed, so a listener may set it again.
void ScrollRect::SetSteered(bool value) {
  isSteered = value;
  if (!value) return;
  isDragging = false;
  velocity = vec2(0);
}

void ScrollRect::Put(vec2 place) {
  content->SetAnchoredPosition(place);
  moved.OnNext();
}

// How far content at a place has left the ends behind; a small one belongs where its pivot says.
vec2 ScrollRect::Beyond(vec2 place) const {
  const Rect& view = View().Rect();
  const vec2 scale = vec2(content->LocalScale());
  const vec2 origin = vec2(content->LocalPosition()) - content->AnchoredPosition() + place;
  // Room is what small content leaves free. Shared out by the pivot, it makes min and max equal,
  // so the sum below counts the offset once. For larger content at most one term counts: from 20
  // to 320 in a view from 0 to 100 gives 20, from -230 to 70 gives -30.
  const vec2 room = glm::max(view.Size() - content->Size() * scale, vec2(0));
  const vec2 min = origin + content->Rect().min * scale - room * content->Pivot() - view.min;
  const vec2 max = origin + content->Rect().max * scale + room * (vec2(1) - content->Pivot()) - view.max;
  vec2 beyond = glm::max(min, vec2(0)) + glm::min(max, vec2(0));
  for (int axis = 0; axis < 2; ++axis)
    if (std::abs(beyond[axis]) < 0.01f) beyond[axis] = 0;  // what rounding leaves
  return beyond;
}

// Content that fits counts as left and top. If 300 units stand in a view of 100 with 50 hidden on
// the left, x is 50 / 200 = 0.25. Beyond an end the result leaves 0 to 1.
vec2 ScrollRect::Position() const {
  vec2 position{0, 1};
  if (!content) return position;
  const Rect& view = View().Rect();
  const vec2 scale = vec2(content->LocalScale());
  const vec2 hidden = content->Size() * scale - view.Size();
  const vec2 before = view.min - vec2(content->LocalPosition()) - content->Rect().min * scale;
  for (int axis = 0; axis < 2; ++axis)
    if (hidden[axis] > 0) position[axis] = before[axis] / hidden[axis];
  return position;
}

void ScrollRect::SetPosition(vec2 position) {
  const vec2 hidden = glm::max(content->Size() * vec2(content->LocalScale()) - View().Size(), vec2(0));
  velocity = vec2(0);
  // The difference is applied as a shift: from 0.25 to 0.75 with 200 hidden units it is -100. An
  // axis that hides nothing stays.
  Put(content->AnchoredPosition() + (Position() - position) * hidden);
}

}  // namespace Engine
