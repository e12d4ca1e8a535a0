#pragma once
#include "engine/animation/Animator.h"
#include "game/foundation/EngineNames.h"

namespace Radez::QV {

// A further controller on a figure's animator, which also tells what its controller has: stories name states freely.
class AnimatorControllerMixer : public Engine::AnimatorMixer {
public:
  AnimatorControllerMixer(const Ref<Engine::Animator>& animator, const Ref<Engine::RuntimeAnimatorController>& controller, float weight = 1)
      : AnimatorMixer(animator, controller), controller(controller) {
    SetWeight(weight);
  }

  const Ref<Engine::RuntimeAnimatorController>& AnimatorController() const { return controller; }
  void Pause(bool isPaused) { isPaused ? Stop() : Play(); }

private:
  Ref<Engine::RuntimeAnimatorController> controller;
};

}  // namespace Radez::QV
