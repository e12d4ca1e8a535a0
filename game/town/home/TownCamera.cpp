#include "game/town/home/TownCamera.h"

#include "engine/core/Clock.h"
#include "engine/tween/TransformTweens.h"
#include "game/foundation/events/Battle.h"
#include "game/foundation/rendering/ResolutionController.h"

namespace Radez::QV::Home {

REGISTER(TownCameraSettings)
REGISTER(TownCamera)

float TownCameraSettings::ZoomSetting::Ratio(float targetDistance) const {
  return StartDistance == EndDistance ? 0 : std::clamp((targetDistance - StartDistance) / (EndDistance - StartDistance), 0.0f, 1.0f);
}

TownCameraSettings::CameraSetting TownCameraSettings::PoseAt(float targetDistance) const {
  using Engine::Lerp;
  const CameraSetting& normal = NormalCameraSetting;
  const bool isOutside = targetDistance >= OutsideZoomSetting.StartDistance;
  if (!isOutside && targetDistance > InsideZoomSetting.StartDistance) return normal;
  const ZoomSetting& band = isOutside ? OutsideZoomSetting : InsideZoomSetting;
  const float ratio = band.Ratio(targetDistance);
  return {Lerp(normal.Height, band.LimitHeight, ratio), Lerp(normal.Offset, band.LimitOffset, ratio),
          Lerp(normal.Pitch, band.LimitPitch, ratio), Lerp(normal.Fov, band.LimitFov, ratio)};
}

void TownCamera::OnCreated() {
  Events::Battle::ShakeCamera::Receive(cachedShakeRotate, mainCamera->Transform()).AddTo(this);
  RefreshIntroductionCamera();
}

// --- Following ---

// The flight then ends in the pose from which following goes on.
void TownCamera::RegisterTarget(const Ref<Engine::Transform>& value) {
  target = value;
  if (target && !isForceFocus) Follow(1);
}

vec2 TownCamera::WorldToScreenPoint(vec3 worldPosition) const {
  return vec2(Rendering::ResolutionController::WorldToScreenPoint(mainCamera, worldPosition));
}

void TownCamera::OnLateFrame() {
  if (target && !isForceFocus && !isTweeningIntroduction) Follow(Engine::Clock::FrameTime() * settings->SmoothDamping);
}

void TownCamera::Follow(float turnShare) const {
  const TownCameraSettings::CameraSetting pose = settings->PoseAt(glm::length(target->LocalPosition()));
  mainCamera->SetFieldOfView(pose.Fov);
  height->SetRotation(Engine::Slerp(height->Rotation(), Engine::LookRotation(target->Position() - height->Position()), turnShare));
  height->SetLocalEuler({pose.Pitch, height->LocalEuler().y, 0});
  height->SetLocalPosition({0, pose.Height, 0});
  offset->SetLocalPosition({0, 0, pose.Offset});
}

// --- Looking at a building ---

Engine::Tween TownCamera::StartForceFocus(vec3 focusTargetPosition) {
  if (isForceFocus || isTweeningIntroduction) return {};
  isForceFocus = true;
  lastCameraRotation = height->LocalEuler();
  lastOffsetPosition = offset->LocalPosition();
  return Engine::NewSequence()
      .Join(LookAtTo(height, focusTargetPosition, forceFocusTweenDuration).Ease(Engine::Ease::InOutSine))
      .Join(MoveLocalTo(offset, vec3(0), forceFocusTweenDuration).Ease(Engine::Ease::InOutSine))
      .BoundTo(this);
}

Routine TownCamera::StopForceFocus() {
  if (!isForceFocus || isTweeningIntroduction) co_return;
  co_await Engine::NewSequence()
      .Join(RotateLocalTo(height, lastCameraRotation, resetForceFocusTweenDuration).Ease(Engine::Ease::InOutSine))
      .Join(MoveLocalTo(offset, lastOffsetPosition, resetForceFocusTweenDuration).Ease(Engine::Ease::InOutSine))
      .BoundTo(this);
  isForceFocus = false;
}

// --- Flying in ---

Routine TownCamera::StartIntroduction() {
  isTweeningIntroduction = true;
  co_await introductionTweenPath->Tween().OnStep([this] { RefreshIntroductionCamera(); }).Restart();
  isTweeningIntroduction = false;
  RefreshIntroductionCamera();
}

void TownCamera::RefreshIntroductionCamera() const {
  cameraObject->SetLocalPosition(introductionTweenPath->Transform()->LocalPosition());
  cameraObject->LookAt(introductionLookAtTarget->Position());
}

}  // namespace Radez::QV::Home
