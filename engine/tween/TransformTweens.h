#pragma once
// Tweens of places, turns and sizes. They end with their target.
#include "engine/core/Transform.h"
#include "engine/tween/Tween.h"

namespace Engine {

// Turns go the shorter way, or straight through the angles as given: 720 turns twice.
inline constexpr bool FullTurn = true;

Tween MoveTo(const Ref<Transform>& target, vec3 end, Seconds duration);
Tween MoveLocalTo(const Ref<Transform>& target, vec3 end, Seconds duration);
Tween RotateTo(const Ref<Transform>& target, vec3 degrees, Seconds duration, bool isFullTurn = false);
Tween RotateLocalTo(const Ref<Transform>& target, vec3 degrees, Seconds duration, bool isFullTurn = false);
Tween LookAtTo(const Ref<Transform>& target, vec3 point, Seconds duration);
Tween ScaleTo(const Ref<Transform>& target, vec3 end, Seconds duration);
Tween ScaleTo(const Ref<Transform>& target, float end, Seconds duration);
// Adds its share to the present rotation at each step: two of them turn twice as fast.
Tween TurnBy(const Ref<Transform>& target, vec3 worldAxis, float degrees, Seconds duration);

// Shakes the local place or rotation about where it stands at the beginning, and ends exactly there.
struct Shaking {
  Seconds Duration{0.5};
  vec3 Strength{1, 1, 1};   // for each axis: units, or degrees
  int Vibrato = 10;         // swings a second
  float Randomness = 90;    // degrees by which a swing may leave the line of the one before
  bool IsSnapping = false;  // to whole numbers
  bool FadesOut = true;
};
Tween ShakePosition(const Ref<Transform>& target, const Shaking& shaking);
Tween ShakeRotation(const Ref<Transform>& target, const Shaking& shaking);

}  // namespace Engine
