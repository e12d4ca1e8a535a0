/*
 * Moves the arena's camera between stored settings. A change of mode animates position, rotation
 * and field of view together, and nowMode takes the new value only when that ends. Requests during
 * a move are dropped, not queued.
 */
#include "game/screens/coop/arena/ArenaCamera.h"

#include "engine/tween/TransformTweens.h"

namespace Radez::QV::Coop {

REGISTER(ArenaCameraSettings)
REGISTER(ArenaCamera)

void ArenaCamera::OnCreated() {
  targetCamera->Transform()->SetLocalPosition(defaultModeSetting->Position);
  targetCamera->Transform()->SetLocalEuler(defaultModeSetting->Rotation);
  targetCamera->SetFieldOfView(defaultModeSetting->FieldOfView);
}

void ArenaCamera::ChangeMode(ModeType modeType) {
  if (isMoving || modeType == nowMode || modeType == ModeType::PvP) return;
  isMoving = true;
  MoveCamera(modeType == ModeType::PvE ? *pveModeSetting : *defaultModeSetting)
      .OnComplete([this, modeType] { OnComplete(modeType); })
      .BoundTo(this);
}

Engine::Sequence ArenaCamera::MoveCamera(const ArenaCameraSettings& setting) const {
  const Ref<Engine::Transform> eye = targetCamera->Transform();
  // A sequence must know the length of its parts beforehand.
  const auto span = [&](float duration, float way) { return Seconds(setting.IsSpeedBase && duration > 0 ? way / duration : duration); };
  // With IsSpeedBase the durations are speeds: a way of 6 at 3 takes 2 seconds, otherwise 3
  // seconds. A zero is never divided by and gives no time.
  const float distance = glm::distance(eye->LocalPosition(), setting.Position);
  // A quaternion and its negative are the same rotation, so the sign is dropped to get the shorter
  // turn; 0.7071 gives 90 degrees. Rounding can lift the value above 1, where acos has no result,
  // hence the cap.
  const float cosine = std::abs(glm::dot(eye->LocalRotation(), Engine::FromEuler(setting.Rotation)));
  const float turn = glm::degrees(2 * std::acos(std::min(cosine, 1.0f)));
  const float widening = std::abs(setting.FieldOfView - targetCamera->FieldOfView());

  using Engine::Camera;
  const Engine::Sequence move = Engine::NewSequence();
  move.Join(MoveLocalTo(eye, setting.Position, span(setting.PositionDuration, distance)).Ease(setting.PositionEasing));
  move.Join(RotateLocalTo(eye, setting.Rotation, span(setting.RotationDuration, turn)).Ease(setting.RotationEasing));
  move.Join(Engine::Animate<&Camera::FieldOfView, &Camera::SetFieldOfView>(targetCamera, setting.FieldOfView,
                                                                           span(setting.FieldOfViewDuration, widening))
                .Ease(setting.FieldOfViewEasing));
  return move;
}

void ArenaCamera::OnComplete(ModeType modeType) {
  nowMode = modeType;
  isMoving = false;
}

}  // namespace Radez::QV::Coop
