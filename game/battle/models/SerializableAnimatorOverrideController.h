#pragma once
#include "engine/animation/AnimatorController.h"
#include "game/app/bundles/AssetReferenceData.h"

namespace Radez::QV::Animations {

// Characters share a few controllers and differ by their clips: this says which controller, and which clips in place of which.
class SerializableAnimatorOverrideController : public Engine::Asset {
public:
  struct ClipPair {
    FIELDS(ClipPair, (std::string, OriginalClip), (Ref<Engine::AnimationClip>, OverrideClip))  // the original by its name
  };
  FIELDS(SerializableAnimatorOverrideController, (Ref<Engine::AnimatorController>, originalAnimator), (std::vector<ClipPair>, clipPairs))

public:
  // A new one each time, which its user may change. It lives until he destroys it, or this asset goes.
  Ref<Engine::AnimatorOverrideController> ToRuntimeAnimatorController() const;
  // Of the first such asset in the bundle; std::invalid_argument when there is none.
  static Ref<Engine::AnimatorOverrideController> Get(const AssetManagements::AssetReferenceData& bundle);

private:
  struct Made {
    Ref<Engine::AnimatorOverrideController> Controller;
    std::unique_ptr<Engine::AssetSet> Keeper;
  };
  mutable std::vector<Made> made;
};

}  // namespace Radez::QV::Animations
