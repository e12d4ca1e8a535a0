/*
 * Moves the map's camera by shifting its three joints together, either at once or as a tween.
 * Zooms, glides and finger moves share `motion`, so that no two of them write to the joints
 * together, and `status` tells other code when a zoom has arrived.
 */
#include "game/screens/worldmap/scenery/RegionCamera.h"

namespace Radez::QV::World {

// While zooming, the offset's progress is projected on the line from far to near. From (0, 100,
// -100) to (0, 30, -40), the offset (0, 65, -70) gives 4250 / 8500 = 0.5. The two offsets must
// differ, since the squared distance between them is the divisor.
float RegionCamera::ZoomRate() const {
  if (status != StatusType::Zooming) return status == StatusType::ZoomIn ? 1 : 0;
  const vec3 way = nowZoomInOffset - zoomOut.Offset;
  return glm::dot(offset->LocalPosition() - zoomOut.Offset, way) / glm::dot(way, way);
}

void RegionCamera::PlayZoomIn(const AreaSettingData::FocusCameraSettings& setting, vec3 focusPosition, bool isSkipTween) {
  nowZoomInOffset = setting.Offset;
  Play({setting.Offset, setting.Angle}, {focusPosition.x, 0, focusPosition.z}, StatusType::ZoomIn, isSkipTween);
}

void RegionCamera::Play(const ZoomSetting& view, vec3 focusPosition, StatusType arrived, bool isSkipTween) {
  motion.Kill();
  if (isSkipTween) {
    center->SetLocalPosition(focusPosition);
    offset->SetLocalPosition(view.Offset);
    angle->SetLocalEuler({view.Angle, 0, 0});
    status = arrived;
    return;
  }
  status = StatusType::Zooming;
  motion = Engine::NewSequence()
               .Join(Engine::MoveLocalTo(center, focusPosition, zoomDuration).Ease(Engine::Ease::Linear))
               .Join(Engine::MoveLocalTo(offset, view.Offset, zoomDuration).Ease(Engine::Ease::Linear))
               .Join(Engine::RotateLocalTo(angle, {view.Angle, 0, 0}, zoomDuration).Ease(Engine::Ease::Linear))
               .Ease(zoomEase)
               .OnComplete([this, arrived] { status = arrived; })
               .BoundTo(center);
}

void RegionCamera::Move(vec2 velocity, const AreaSettingData::FocusCameraSettings& setting) const {
  // A running zoom or glide has precedence over the finger.
  if (motion.IsPlaying()) return;
  center->SetLocalPosition(setting.CorrectCameraPosition(center->LocalPosition() + vec3(velocity.x, 0, velocity.y) * velocityRate));
}

Engine::Tween RegionCamera::TweenMoveToTarget(vec3 target, Seconds duration) {
  // Finished, not killed, so that a zoom cut short still arrives and does not leave its status at
  // Zooming.
  motion.Complete();
  return motion = Engine::MoveLocalTo(center, {target.x, 0, target.z}, duration).Ease(Engine::Ease::InOutSine);
}

}  // namespace Radez::QV::World
