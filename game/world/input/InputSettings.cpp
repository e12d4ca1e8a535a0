/*
 * Answers the reader's questions about distance and speed by converting between dots and
 * centimetres with the screen's density. It also holds the geometry of the joystick: the origin
 * that follows the finger, the dead zone with its two radii, and the snapping of a direction to
 * evenly spaced ones.
 */
#include "game/world/input/InputSettings.h"

#include "engine/ui/Screen.h"

namespace Radez::QV::InputSystems {

float InputSettings::ScreenDPI() const {
  const float dpi = Engine::Screen::DotsPerInch();
  // Every conversion divides or multiplies by this, so a screen that reports no density must not
  // yield 0.
  return dpi > 0 ? dpi : fallbackScreenDPI;
}

bool InputSettings::IsInsideMovableArea(vec2 pointer, vec2 origin) const {
  return !IsPointerFollowingEnabled() || glm::distance(pointer, origin) <= PhysicalUnitToDot(movableAreaRadius);
}

vec2 InputSettings::FollowPointer(vec2 pointer, vec2 origin) const {
  if (IsInsideMovableArea(pointer, origin)) return origin;
  // With a radius of 100 dots, an origin at (0, 0) and the finger at (150, 0), the origin moves to
  // (50, 0).
  return pointer + Engine::Normalized(origin - pointer) * PhysicalUnitToDot(movableAreaRadius);
}

float InputSettings::DeadZoneRadiusAfterLeaveFromDeadZone() const {
  // 0 means no separate radius. A larger one is cut to the dead zone's, or a finger just outside
  // would at once count as back inside.
  return deadZoneRadiusAfterLeaveFromDeadZone != 0 ? std::min(deadZoneRadiusAfterLeaveFromDeadZone, deadZoneRadius) : deadZoneRadius;
}

bool InputSettings::IsInsideDeadZone(vec2 pointer, vec2 origin, bool afterLeaveFromDeadZone) const {
  const float radius = afterLeaveFromDeadZone ? DeadZoneRadiusAfterLeaveFromDeadZone() : deadZoneRadius;
  return radius > 0 && glm::distance(pointer, origin) <= PhysicalUnitToDot(radius);
}

bool InputSettings::CanContinuePointerMovingDetectionInsideDeadZone(float velocity) const {
  // At 0 any movement suffices but a resting finger does not; a negative threshold lets even a
  // velocity of 0 pass below.
  if (deadZoneMovingThreshold == 0) return velocity > 0;
  return DotToPhysicalUnit(velocity) >= deadZoneMovingThreshold;
}

vec2 InputSystemUtility::Digitized(vec2 direction, int directionCount) {
  // Also keeps the division below from meeting a count of 0.
  if (directionCount < 1) return {1, 0};
  const float width = 360.0f / static_cast<float>(directionCount);
  const float fromUp = glm::degrees(std::atan2(direction.y, direction.x)) - 90;
  // Rounds to the nearest step from straight up. With 4 directions, (1, 0.2) lies about 79 degrees
  // clockwise of up, rounds to one step of -90 and becomes (1, 0).
  const float centre = glm::radians(90 + width * std::floor(fromUp / width + 0.5f));
  return {std::cos(centre), std::sin(centre)};
}

}  // namespace Radez::QV::InputSystems
