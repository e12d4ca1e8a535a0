#pragma once
#include "engine/core/Asset.h"
#include "engine/render/Camera.h"
#include "engine/tween/Sequence.h"
#include "engine/tween/TweenPath.h"
#include "game/foundation/tweening/ShakeRotate.h"

namespace Radez::QV::Home {

// The camera's pose by how far the hero is from the middle of the town. Angles are degrees.
class TownCameraSettings : public Engine::Asset {
public:
  struct CameraSetting {
    FIELDS(CameraSetting, (float, Height), (float, Offset), (float, Pitch), (float, Fov))
  };
  // From the normal pose at its start to its limits at its end, which may lie nearer to the middle.
  struct ZoomSetting {
    FIELDS(ZoomSetting, (float, StartDistance), (float, EndDistance), (float, LimitHeight), (float, LimitOffset), (float, LimitPitch),
           (float, LimitFov))

    float Ratio(float targetDistance) const;
  };
  FIELDS(TownCameraSettings, (float, SmoothDamping, 1), (CameraSetting, NormalCameraSetting, 13, 0, 0, 36),
         (ZoomSetting, InsideZoomSetting, 16, 20, 0, 0, 0, 30), (ZoomSetting, OutsideZoomSetting, 29, 33, 0, 0, 0, 45))

  CameraSetting PoseAt(float targetDistance) const;
};

// Turns about the middle of the town and looks outwards, past the hero. Its rig: `height` (the pivot) > `offset` (the boom) >
// `cameraObject` (which flies in) > `mainCamera` (which shakes).
class TownCamera : public Engine::Component {
  FIELDS(TownCamera, (Ref<TownCameraSettings>, settings), (Ref<Engine::Camera>, mainCamera), (Ref<Engine::Transform>, cameraObject),
         (Ref<Engine::Transform>, height), (Ref<Engine::Transform>, offset), (Ref<Engine::TweenPath>, introductionTweenPath),
         (Ref<Engine::Transform>, introductionLookAtTarget), (Seconds, forceFocusTweenDuration, 2),
         (Seconds, resetForceFocusTweenDuration, 1))

public:
  void RegisterTarget(const Ref<Engine::Transform>& value);
  vec2 WorldToScreenPoint(vec3 worldPosition) const;

  Routine StartIntroduction();
  void SkipIntroduction() const { introductionTweenPath->Tween().Complete(); }

  // Swings to a building, and stays there until it is told to go back. During another focus or the flight, a tween that has ended.
  Engine::Tween StartForceFocus(vec3 focusTargetPosition);
  Routine StopForceFocus();

  void OnCreated() override;
  void OnLateFrame() override;
  int LateFrameOrder() const override { return Engine::LateOrder::Cameras; }

private:
  void Follow(float turnShare) const;
  void RefreshIntroductionCamera() const;

  Ref<Engine::Transform> target;
  bool isForceFocus = false, isTweeningIntroduction = false;
  vec3 lastCameraRotation{0}, lastOffsetPosition{0};
  Tweening::ShakeRotate cachedShakeRotate;
};

}  // namespace Radez::QV::Home
