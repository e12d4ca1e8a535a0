#pragma once
#include "engine/render/Camera.h"
#include "engine/tween/Sequence.h"
#include "game/screens/worldmap/scenery/AreaSettingData.h"

namespace Radez::QV::World {

// Sees a whole region from afar, or one area from close by. It hangs on three joints: `center` lies on the ground where it looks, `offset`
// holds it away from there, and `angle` tips it down.
class RegionCamera {
public:
  enum class StatusType : std::uint8_t { Zooming, ZoomIn, ZoomOut };
  struct ZoomSetting {
    FIELDS(ZoomSetting, (vec3, Offset), (float, Angle))
  };

private:
  FIELDS(RegionCamera, (Ref<Engine::Camera>, camera), (Ref<Engine::Transform>, center), (Ref<Engine::Transform>, offset),
         (Ref<Engine::Transform>, angle), (ZoomSetting, zoomOut), (Seconds, zoomDuration, 0.6),
         (Engine::Ease, zoomEase, Engine::Ease::InOutCubic), (float, velocityRate, 0.001f))

public:
  StatusType Status() const { return status; }
  float ZoomRate() const;  // 0 from afar, 1 from close by
  const Ref<Engine::Camera>& UsingCamera() const { return camera; }
  vec3 Centre() const { return center->LocalPosition(); }

  void PlayZoomIn(const AreaSettingData::FocusCameraSettings& setting, vec3 focusPosition, bool isSkipTween);
  void PlayZoomOut(bool isSkipTween) { Play(zoomOut, vec3(0), StatusType::ZoomOut, isSkipTween); }

  // A frame's share of a finger's speed, within the area's range.
  void Move(vec2 velocity, const AreaSettingData::FocusCameraSettings& setting) const;
  Engine::Tween TweenMoveToTarget(vec3 target, Seconds duration);

private:
  void Play(const ZoomSetting& view, vec3 focusPosition, StatusType arrived, bool isSkipTween);

  vec3 nowZoomInOffset{0};
  StatusType status = StatusType::ZoomOut;
  Engine::Tween motion;  // a zoom or a glide: the later takes over
};

}  // namespace Radez::QV::World
