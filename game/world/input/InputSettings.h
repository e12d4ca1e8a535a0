#pragma once
#include "game/foundation/EngineNames.h"
#include "game/world/input/Fwd.h"

namespace Radez::QV::InputSystems {

// One touch, read as a joystick. All its messages carry this one record, which goes on changing. Places are dots of the screen.
struct InputEventData {
  static constexpr int FirstOrder = 1;

  int Id = 0;
  int Order = 0;             // among the fingers that are down, by when they came
  vec2 JoystickOrigin{};     // where it came down; dragged along when the finger leaves the movable area
  vec2 JoystickDirection{};  // of length 1, or 0
  vec2 JoystickPosition{};   // the finger in the last frame
  vec2 LastJoystickPosition{};
  bool IsJoystickInsideDeadZone = false;
};

// What counts as a tap, a flick, a push. Settings are centimetres and seconds, so that they feel the same on any screen; what is
// handed to the questions is dots. A radius, a speed or a time of 0 switches its rule off.
struct InputSettings {
  FIELDS(InputSettings, (float, fallbackScreenDPI, 96), (float, longPressTimeout, 0.5f), (float, minDragDistance),
         (float, initialFlickVelocity), (float, minFlickVelocity), (float, minFlickDistance), (float, movableAreaRadius),
         (float, deadZoneRadius), (float, deadZoneRadiusAfterLeaveFromDeadZone),
         (float, deadZoneMovingThreshold),  // below 0: the joystick pushes inside the dead zone too, however slow the finger
         (bool, isFixingDirectionInsideDeadZoneEnabled))

  float ScreenDPI() const;
  float DotToPhysicalUnit(float dots) const { return dots * 2.54f / ScreenDPI(); }
  float PhysicalUnitToDot(float centimetres) const { return ScreenDPI() * centimetres / 2.54f; }

  // --- Taps and long presses ---
  float MinDragDistance() const { return IsDeadZoneEnabled() ? std::min(minDragDistance, deadZoneRadius) : minDragDistance; }
  bool IsMaybeTap(float totalDistance) const { return MinDragDistance() >= DotToPhysicalUnit(totalDistance); }
  bool IsLongPressTimeout(double elapsed) const { return longPressTimeout > 0 && elapsed >= longPressTimeout; }

  // --- Flicks ---
  float InitialFlickVelocity() const { return initialFlickVelocity > 0 ? initialFlickVelocity : minFlickVelocity; }
  float MinFlickVelocity() const { return minFlickVelocity > 0 ? minFlickVelocity : initialFlickVelocity; }
  bool IsFlickEnabled() const { return InitialFlickVelocity() > 0 && MinFlickVelocity() > 0; }
  bool CanStartFlickDetection(float velocity) const { return IsFlickEnabled() && InitialFlickVelocity() <= DotToPhysicalUnit(velocity); }
  bool CanContinueFlickDetection(float velocity) const { return IsFlickEnabled() && MinFlickVelocity() <= DotToPhysicalUnit(velocity); }
  bool IsMaybeFlick(float totalFlickDistance) const { return minFlickDistance <= DotToPhysicalUnit(totalFlickDistance); }

  // --- The joystick ---
  float MovableAreaRadius() const { return movableAreaRadius; }
  bool IsPointerFollowingEnabled() const { return movableAreaRadius > 0; }
  bool IsInsideMovableArea(vec2 pointer, vec2 origin) const;
  vec2 FollowPointer(vec2 pointer, vec2 origin) const;  // the origin, pulled to the rim of the area behind the finger
  float DeadZoneRadius() const { return deadZoneRadius; }
  float DeadZoneRadiusAfterLeaveFromDeadZone() const;
  bool IsDeadZoneEnabled() const { return deadZoneRadius > 0; }
  bool IsInsideDeadZone(vec2 pointer, vec2 origin, bool afterLeaveFromDeadZone) const;
  bool CanContinuePointerMovingDetectionInsideDeadZone(float velocity) const;

  // --- Where the messages go; without a broker nowhere ---
  Broker* Publisher = nullptr;
  Broker* Receiver = nullptr;
  template <class Message>
  void Publish(const InputEventData& touch) const {
    if (Publisher) Publisher->Publish(Message::Get(this, &touch));
  }
};

namespace InputSystemUtility {
template <class Message>
Observable<Message> OfPrimaryInput(const Observable<Message>& messages) {
  return messages.Where([](const Message& message) { return message.EventData()->Order == InputEventData::FirstOrder; });
}
// The nearest of so many evenly spaced directions, of which one is straight up.
vec2 Digitized(vec2 direction, int directionCount);
}  // namespace InputSystemUtility

}  // namespace Radez::QV::InputSystems
