#pragma once
#include "engine/animation/AnimatorController.h"
#include "game/foundation/EngineNames.h"

namespace Radez::QV::Mannequin {

// The clips that are one character's own outside the battle. Where one is empty, the display controller's own plays.
class UniqueClipPackage : public Engine::Asset {
  using Clip = Ref<Engine::AnimationClip>;
  FIELDS(UniqueClipPackage, (Clip, facialIdle), (Clip, commonAppealStart), (Clip, gachaAppealStart), (Clip, gachaAppealLoop),
         (Clip, gachaAppealStartFace), (Clip, gachaAppealLoopFace), (Clip, gachaAppealStartCamera), (Clip, gachaAppealLoopCamera),
         (Clip, walk), (Clip, bareHandsIdle), (Clip, uniqueIdle), (Clip, talkStart), (Clip, talkLoop), (Clip, talkEnd), (Clip, think1Start),
         (Clip, think1Loop), (Clip, think1End), (Clip, think2Start), (Clip, think2Loop), (Clip, think2End), (Clip, waveHandsStart),
         (Clip, waveHandsLoop), (Clip, waveHandsEnd), (Clip, proudStart), (Clip, proudLoop), (Clip, proudEnd), (Clip, surpriseStart),
         (Clip, surpriseLoop), (Clip, surpriseEnd))

public:
  // All but the camera's, each in place of the clip that is named like it: `talkStart` for "talk_start".
  void SetPackageClips(Engine::AnimatorOverrideController& controller) const;

  const Clip& UniqueIdle() const { return uniqueIdle; }
  const Clip& CommonAppealStart() const { return commonAppealStart; }
  // Of the draw's camera, which they move about the character's feet.
  const Clip& GachaAppealStartCamera() const { return gachaAppealStartCamera; }
  const Clip& GachaAppealLoopCamera() const { return gachaAppealLoopCamera; }
};

}  // namespace Radez::QV::Mannequin
