#pragma once
#include "engine/render/Camera.h"
#include "engine/render/ParticleSystem.h"
#include "game/foundation/EngineNames.h"

namespace Radez::QV {

// A burst where the finger comes down, and a trail behind it. They run in real time, and keep still while a battle reads the finger.
class TapEffectController : public Engine::Component {
  FIELDS(TapEffectController, (Ref<Engine::Camera>, targetCamera), (Ref<Engine::Transform>, tapEffectRoot),
         (Ref<Engine::ParticleSystem>, tapEffect), (Ref<Engine::Transform>, tapTrailEffectRoot),
         (Ref<Engine::ParticleSystem>, tapTrailEffect), (float, simulateTime, 0.7f))  // seconds that they go on after the finger has left

public:
  void OnCreated() override;
  void OnFrame() override;

private:
  void FollowFinger();

  bool isIgnoreEffect = false;
  float countDownTimer = 0;
};

}  // namespace Radez::QV
