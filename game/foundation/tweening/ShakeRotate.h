#pragma once
#include "engine/tween/Tween.h"
#include "game/foundation/EngineNames.h"

namespace Radez::QV::Tweening {

// How a camera trembles when something hits hard.
class ShakeRotate {
  FIELDS(ShakeRotate, (float, duration, 0.5f), (vec3, strength, 1, 1, 0), (std::int32_t, vibrato, 30), (float, randomness, 90),
         (bool, fadeOut, true))

public:
  float Duration() const { return duration; }  // seconds
  void SetDuration(float value) { duration = std::max(value, 0.0f); }
  vec3 Strength() const { return strength; }  // degrees about each axis
  void SetStrength(vec3 value) { strength = value; }
  std::int32_t Vibrato() const { return vibrato; }
  void SetVibrato(std::int32_t value) { vibrato = std::max(value, 0); }
  float Randomness() const { return randomness; }  // degrees
  void SetRandomness(float value) { randomness = std::max(value, 0.0f); }
  bool FadeOut() const { return fadeOut; }
  void SetFadeOut(bool value) { fadeOut = value; }

  // A shake of the same target that still runs ends first, and the target goes back to where it was when it was first shaken.
  Engine::Tween Shake(const Ref<Engine::Transform>& target) const;
};

}  // namespace Radez::QV::Tweening
