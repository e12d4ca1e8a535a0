#pragma once
#include "engine/maths/Fwd.h"
#include "game/battle/actors/Fwd.h"
#include "game/battle/animation/AnimationName.h"
#include "game/battle/motion/CheckLayerAdjusters.h"
#include "game/battle/status/ActorController.h"
#include "game/foundation/time/TimeScale.h"

namespace Radez::QV::Battle {

namespace Adjusters {

// After how many seconds of falling, or of hanging in the air at one height, a hero counts as lost and is fetched back.
class WarpUndefinedPositionAdjuster : public Engine::Asset {
public:
  FIELDS(WarpUndefinedPositionAdjuster, (float, TooManyTimeFallDuration), (float, NotUpdateYFallDuration))
};

}  // namespace Adjusters

// An actor's legs: takes directions, and makes distances of them at his speed and in his time. It also carries him off when he is hit.
class ActorLocomotion : public ActorBehaviour {
  FIELDS(ActorLocomotion)

public:
  void OnCreated() override;
  void OnFrame() override;
  void Setup(const Battle::CheckLayerAdjusters& layers) { checkLayerAdjusters = layers; }

  const Ref<Battle::CharacterLocomotion>& CharacterLocomotion();
  const Battle::CheckLayerAdjusters& CheckLayerAdjusters() const { return checkLayerAdjusters; }
  const std::shared_ptr<const TimeManagements::TimeScale>& TimeScale() const { return timeScale; }
  void SetTimeScale(std::shared_ptr<const TimeManagements::TimeScale> value);

  // --- Speed ---
  float Speed();  // units a second
  bool IsActive() const { return IsActiveAndEnabled(); }
  bool IsMoving() { return Speed() != 0; }
  float SpeedRate() const { return speedRate; }
  void SetSpeedRate(float value) { speedRate = value; }
  float MoveEventSpeed() const { return moveEventSpeed; }  // in place of the actor's own, for one frame
  void SetMoveEventSpeed(float value) { moveEventSpeed = value; }
  bool IsWalking() const { return isWalking; }
  void SetWalking(bool value) { isWalking = value; }
  vec3 LastMotion() const { return lastMotion; }  // what the animator shows: standing when zero
  void SetLastMotion(vec3 value) { lastMotion = value; }

  // --- Going. The directions of a frame add up to a length of 1 at most ---
  void Move(vec3 direction) { totalRequestedDirection += direction; }
  void MoveImmediate(vec3 direction);
  void ResetLocomotion();  // stands at once

  // --- Turning, about the upright axis only ---
  void RotateDirection(vec3 direction);
  void RotateTo(vec3 targetPosition, float maxDegreeDelta, float angleEpsilon);
  quat GetTargetRotation(vec3 targetPosition, float angleEpsilon) const;

  // --- Its body: what stops it, and what a flier weighs. An owner's states say the motion as they are entered, a copy is shown it ---
  void FollowMotion(AnimationName motion);
  void FollowSmash(SmashScale scale);

  // --- Being hit: decided by one client, carried out by all ---
  virtual void OnHit(const ActorControllers::HitResult& result);
  void SmashRPC(vec3 force, std::uint8_t smashScale);
  void KnockbackRPC(vec3 force, float duration);
  void PullRPC(vec3 force, float duration, float pullDestination);
  static vec3 GetForce(vec3 force, float rate, float finalSmashForceRate) { return force * (1 - rate * finalSmashForceRate); }

private:
  std::optional<std::uint32_t> ObstaclesOf(AnimationName motion) const;  // none: whatever stopped it before
  void SetGravityOfFlier(float scale);                                   // nothing for those who walk
  vec3 TakeMotion();
  void ShowMotion();
  void Shove(vec3 travel, float duration, Engine::Ease easing, float farthest);

  Battle::CheckLayerAdjusters checkLayerAdjusters;
  Ref<Battle::CharacterLocomotion> characterLocomotion;
  std::shared_ptr<const TimeManagements::TimeScale> timeScale;
  float speedRate = 1, moveEventSpeed = 0;
  bool isWalking = false;
  bool showsMotion = true;  // until the victory pose, or giving up
  float heading = 0;        // where his figure has turned to, in degrees
  vec3 lastMotion{0}, totalRequestedDirection{0};
  SubscriptionSlot knockbackCanceler;
};

}  // namespace Radez::QV::Battle
