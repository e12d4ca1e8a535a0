#pragma once
// The moments of a clip that are only seen or heard.
#include "game/battle/animation/AnimationEventBehaviour.h"

namespace Radez::QV::Animations::Behaviours {

struct HideLocatorParameter {
  FIELDS(HideLocatorParameter, (std::string, Locator), (bool, IsActive))
};

// A weapon vanishes in a puff, or comes back. It comes back by itself when the character stops attacking.
class HideLocator : public AnimationEventBehaviour {
public:
  FIELDS(HideLocator, (HideLocatorParameter, Parameter))
  void Execute(AnimationEventBridge& bridge) const override;
};

// A cue of one of the actor's own sheets: "cv", "weapon", "enemy". What he lacks is silent.
class PlaySound : public AnimationEventBehaviour {
public:
  struct ParameterType {
    FIELDS(ParameterType, (std::string, CueSheetTag), (std::string, CueName), (bool, IsInterruptible, true))
  };
  FIELDS(PlaySound, (ParameterType, Parameter))
  void Execute(AnimationEventBridge& bridge) const override;
};

struct ShakeCameraParameter {
  FIELDS(ShakeCameraParameter, (float, Magnitude))
};

// A mark in the clip and no more: the camera shakes when a blow lands, not when it is swung.
class ShakeCamera : public AnimationEventBehaviour {
public:
  FIELDS(ShakeCamera, (ShakeCameraParameter, Parameter), (float, Duration))
  void Execute(AnimationEventBridge&) const override {}
};

}  // namespace Radez::QV::Animations::Behaviours
