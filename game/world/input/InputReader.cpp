/*
 * Turns the raw positions of one finger into messages about presses, moves, long presses, taps and
 * flicks. OnPointerDown resets all state, OnDrag merely stores the newest position, and
 * UpdateJoystick compares it with the frame before, kept in touch and was, publishing a begin or
 * end where a state changed. OnPointerUp decides between flick and tap and closes what is still
 * open. The messages point to the one touch record, so the order of publishing and updating
 * decides what a listener sees.
 */
#include "game/world/input/InputReader.h"

#include "game/foundation/events/InputSystems.h"

namespace Radez::QV::InputSystems {

namespace Messages = Events::InputSystems;

void InputReader::OnPointerDown(int id, vec2 position, int order) {
  isReading = true;
  touch = {.Id = id,
           .Order = order,
           .JoystickOrigin = position,
           .JoystickPosition = position,
           .LastJoystickPosition = position,
           .IsJoystickInsideDeadZone = settings.IsDeadZoneEnabled()};
  // Starting as inside keeps the first frame on the full dead zone radius and keeps it from
  // counting as an entry that would fix a direction.
  was = {.IsInsideDeadZone = touch.IsJoystickInsideDeadZone};
  pointerPosition = position;
  directionWhenEnterDeadZone = vec2(0);
  startTime = Engine::Clock::RealTime();
  // With no earlier frame to measure from, the first update has a velocity of 0 and cannot start a
  // flick.
  lastUpdateTime.reset();
  totalDistance = 0;
  startFlickDistance.reset();
  settings.Publish<Messages::BeginInput>(touch);
  settings.Publish<Messages::Input>(touch);
}

bool InputReader::IsLongPress() const {
  return settings.IsMaybeTap(totalDistance) && settings.IsLongPressTimeout(Engine::Clock::RealTime() - startTime);
}

void InputReader::UpdateJoystick() {
  const double now = Engine::Clock::RealTime();
  // JoystickPosition still holds the finger of the frame before; it moves on at the end of this
  // method.
  const float delta = glm::distance(pointerPosition, touch.JoystickPosition);
  const float velocity = lastUpdateTime && now > *lastUpdateTime ? delta / static_cast<float>(now - *lastUpdateTime) : 0;
  totalDistance += delta;

  Doing is{.IsPointerMoving = delta > 0, .IsLongPress = IsLongPress()};
  // One frame publishes at most one of these three. The path never gets shorter, so under
  // unchanged settings a long press ended by moving does not return within the same touch.
  PublishIf<Messages::BeginLongPress>(is.IsLongPress && !was.IsLongPress);
  PublishIf<Messages::LongPress>(is.IsLongPress && was.IsLongPress);
  PublishIf<Messages::EndLongPress>(!is.IsLongPress && was.IsLongPress);

  // A finger that was outside is measured against the smaller return radius, so one resting near
  // the rim does not flip in and out.
  is.IsInsideDeadZone = settings.IsInsideDeadZone(pointerPosition, touch.JoystickOrigin, !was.IsInsideDeadZone);
  is.IsJoystickMoving =
      !settings.IsMaybeTap(totalDistance) && (!is.IsInsideDeadZone || settings.CanContinuePointerMovingDetectionInsideDeadZone(velocity));
  touch.IsJoystickInsideDeadZone = is.IsInsideDeadZone;
  // The dead zone was tested against the old origin; the direction below is taken from the pulled
  // one.
  touch.JoystickOrigin = settings.FollowPointer(pointerPosition, touch.JoystickOrigin);
  PublishIf<Messages::BeginPointerMove>(is.IsPointerMoving && !was.IsPointerMoving);
  PublishIf<Messages::BeginJoystickMove>(is.IsJoystickMoving && !was.IsJoystickMoving);
  // Goes out before direction and position are renewed, so its listeners see those of the last
  // frame, whereas PointerMove and JoystickMove already carry the new direction.
  settings.Publish<Messages::Input>(touch);

  UpdateDirection(is.IsInsideDeadZone);
  PublishIf<Messages::PointerMove>(is.IsPointerMoving);
  PublishIf<Messages::JoystickMove>(is.IsJoystickMoving);
  PublishIf<Messages::EndJoystickMove>(!is.IsJoystickMoving && was.IsJoystickMoving);
  PublishIf<Messages::EndPointerMove>(!is.IsPointerMoving && was.IsPointerMoving);

  DetectFlick(velocity);
  // Both places move up one frame: the old JoystickPosition becomes the last one, and the pointer
  // takes its place.
  touch.LastJoystickPosition = std::exchange(touch.JoystickPosition, pointerPosition);
  lastUpdateTime = now;
  was = is;
}

void InputReader::UpdateDirection(bool isInsideDeadZone) {
  const vec2 direction = Engine::Normalized(pointerPosition - touch.JoystickOrigin);
  // Remembered at the moment of entry, because close to the origin a tiny movement would swing the
  // direction widely.
  if (isInsideDeadZone && !was.IsInsideDeadZone) directionWhenEnterDeadZone = direction;
  touch.JoystickDirection = isInsideDeadZone && settings.isFixingDirectionInsideDeadZoneEnabled ? directionWhenEnterDeadZone : direction;
}

// One slow frame ends a flick; a later fast one begins another.
void InputReader::DetectFlick(float velocity) {
  // Starting and continuing have separate limits. If 30 starts a flick and 20 keeps it, speeds of
  // 35, 25, 22 are one flick, and 15 ends it. The path is noted after the starting frame was
  // added, so that frame's own length does not count.
  if (!startFlickDistance && settings.CanStartFlickDetection(velocity))
    startFlickDistance = totalDistance;
  else if (!settings.CanContinueFlickDetection(velocity))
    startFlickDistance.reset();
}

void InputReader::OnPointerUp() {
  // Measures the fast part alone: a path of 900 dots that became fast at 300 offers 600 to the
  // test.
  const bool isFlick = startFlickDistance && settings.IsMaybeFlick(totalDistance - *startFlickDistance);
  // A flick takes precedence, so a short fast stroke is not reported as a tap as well.
  if (!isFlick && settings.IsMaybeTap(totalDistance)) {
    PublishIf<Messages::EndLongPress>(was.IsLongPress);
    PublishIf<Messages::Tap>(!IsLongPress());
  }
  // Open moves are closed before Flick, and EndInput follows as the last message of the touch.
  PublishIf<Messages::EndJoystickMove>(was.IsJoystickMoving);
  PublishIf<Messages::EndPointerMove>(was.IsPointerMoving);
  PublishIf<Messages::Flick>(isFlick);
  settings.Publish<Messages::EndInput>(touch);
  isReading = false;
}

void InputReader::Abort() {
  // Stands in for all closing messages: long presses and moves still open get no end of their own,
  // so their listeners must heed Aborted too.
  settings.Publish<Messages::Aborted>(touch);
  isReading = false;
}

}  // namespace Radez::QV::InputSystems
