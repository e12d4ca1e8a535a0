#pragma once
#include "engine/animation/Animator.h"
#include "engine/physics/Fwd.h"
#include "game/battle/actors/Fwd.h"
#include "game/battle/motion/BoundingCapsule.h"
#include "game/foundation/time/TimeScale.h"

namespace Radez::QV::Battle {

// Moves a hero, an enemy or a projectile. It is handed distances during the frame and goes their sum at its end: it stops before obstacles
// and slides along them, climbs slopes and steps, and keeps to the ground.
class CharacterLocomotion : public Engine::Component {
  FIELDS(CharacterLocomotion, (std::uint32_t, ignoreCheckLayer, 4), (std::uint32_t, groundCheckLayer), (std::uint32_t, obstacleCheckLayer),
         (std::uint32_t, triggerCheckLayer), (float, slopeLimit, 45), (float, stepOffset, 0.3f),
         (float, raycastOriginOffset, 0.25f),                           // how far behind the body each cast begins
         (float, hitDistance),                                          // the gap kept before an obstacle
         (float, groundCheckRaycastOriginOffset, 0.5f),                 // in capsule lengths
         (float, groundCheckDistance), (float, groundStickness, 0.5f),  // ground so far below still holds the body
         (float, groundSticknessSlopeFixedY, 0.2f),                     // how deep it sinks into slopes, on which a capsule would hover
         (float, reboundForce),                                         // a further gap when it slides
         (float, bottomCheckDistance, 1000), (float, clampMotionAttenuation),  // the share of a blocked motion that does not slide
         (bool, stopOnHit), (float, triggerCheckThreshold), (float, triggerCheckYOffset), (Battle::BoundingCapsule, boundingCapsule))

public:
  void OnCreated() override;
  void OnLateFrame() override;
  int LateFrameOrder() const override { return Engine::LateOrder::Movers; }

  // --- Moving, by distances ---
  void Move(vec3 motion);
  void MoveImmediate(vec3 motion);  // with all that has been gathered
  void ResetMotion() { batchedMotion = vec3(0); }

  // --- What the last move found ---
  vec3 Velocity() const { return velocity; }  // the distance that it went
  void SetVelocity(vec3 value) { velocity = value; }
  bool IsMoved() const;
  const ReadOnlyProperty<bool>& IsGrounded() const { return isGrounded; }
  Observable<Unit> GetGroundChecker();  // each later landing
  Observable<Engine::Hit> ObstacleHit() const { return obstacleHit; }
  const Ref<Engine::Transform>& Obstacle() const { return obstacle; }
  const Ref<Engine::Transform>& Ground() const { return ground; }
  vec3 GroundNormal() const { return groundNormal; }  // zero in the air
  Ref<Engine::Transform> Bottom() const;              // the ground anywhere below

  // --- Gravity and forces ---
  const Ref<CharacterLocomotionPhysics>& Physics();
  void ResetGravity();
  void AddForce(vec3 force);
  void SetForce(vec3 force);
  void ResetForce();
  bool UseForce();

  // --- Its body ---
  Battle::BoundingCapsule& BoundingCapsule() { return boundingCapsule; }
  float HorizontalRadius() const;
  Engine::Transform* CachedTransform() const { return Transform(); }
  Ref<Engine::Collider> CachedCollider();

  // --- Layers ---
  std::uint32_t IgnoreCheckLayer() const { return ignoreCheckLayer; }
  void SetIgnoreCheckLayer(std::uint32_t mask) { ignoreCheckLayer = mask; }
  std::uint32_t GroundCheckLayer() const { return groundCheckLayer; }
  void SetGroundCheckLayer(std::uint32_t mask) { groundCheckLayer = mask; }
  std::uint32_t ObstacleCheckLayer() const { return obstacleCheckLayer; }
  void SetObstacleCheckLayer(std::uint32_t mask) { obstacleCheckLayer = mask; }
  std::uint32_t CollisionMask() const { return obstacleCheckLayer & ~ignoreCheckLayer; }
  // A move of at least `threshold` could jump over a trigger of these layers: a ray at that height finds it.
  void SetTriggerCheck(std::uint32_t mask, float yOffset, float threshold);

  // --- Settings ---
  float SlopeLimit() const { return slopeLimit; }  // degrees
  void SetSlopeLimit(float value) { slopeLimit = std::clamp(value, 0.0f, 90.0f); }
  float StepOffset() const { return stepOffset; }
  void SetStepOffset(float value) { stepOffset = std::max(value, 0.0f); }
  void SetHitDistance(float value) { hitDistance = std::max(value, 0.0f); }
  void SetGroundStickness(float value) { groundStickness = std::max(value, 0.0f); }
  void SetReboundForce(float value) { reboundForce = std::max(value, 0.0001f); }
  void SetClampMotionAttenuation(float value) { clampMotionAttenuation = std::clamp(value, 0.0f, 1.0f); }
  void SetStopOnHit(bool value) { stopOnHit = value; }
  void ClampGroundCheckDistance();  // after a change of the capsule

private:
  enum class Against { Obstacles, Ground };
  // What became of a motion: the part that was placed, and the part that found no room.
  struct Pass {
    vec3 Accepted{0}, Rest{0};
  };

  void Perform();
  Pass CastPass(vec3 from, vec3 motion, int recalculations, bool slides);
  Pass Sweep(Against against, vec3 from, vec3 motion, int recalculations, bool slides);
  bool CanClimb(vec3 from, vec3 origin, vec3 direction, float reach, const Engine::Hit& hit) const;
  vec3 SettleOnGround(vec3 position, float rise);
  void CheckTriggers(vec3 from, vec3 displacement);

  vec3 batchedMotion{0}, velocity{0}, groundNormal{0};
  Ref<Engine::Transform> obstacle, ground;
  bool isHeld = false;  // it stands on ground that is not too steep
  Ref<CharacterLocomotionPhysics> physics;
  ReactiveProperty<bool> isGrounded{false};
  Subject<Engine::Hit> obstacleHit;
};

// Gravity, and a push that lasts until the body lands. Both go by the body's own time.
class CharacterLocomotionPhysics : public Engine::Component {
  FIELDS(CharacterLocomotionPhysics, (float, gravityScale, 1))

public:
  void OnCreated() override;
  void OnFrame() override;

  float GravityScale() const { return gravityScale; }
  void SetGravityScale(float value) { gravityScale = value; }
  bool UseGravity() const;
  void SetUseGravity(bool value);
  const std::shared_ptr<const TimeManagements::TimeScale>& TimeScale() const { return timeScale; }
  void SetTimeScale(std::shared_ptr<const TimeManagements::TimeScale> value) { timeScale = std::move(value); }

  vec3 GravityVelocity() const { return gravityVelocity; }  // without the scale
  vec3 TotalVelocity() const { return gravityVelocity * gravityScale + forceVelocity; }
  bool UseForce() const { return forceVelocity != vec3(0); }
  void ResetGravity() { gravityVelocity = vec3(0); }
  void AddForce(vec3 force) { SetForce(forceVelocity + force); }  // a velocity; the fall begins anew
  void SetForce(vec3 force, bool resetGravity = true);
  void ResetForce() { SetForce(vec3(0)); }

private:
  Ref<CharacterLocomotion> characterLocomotion;
  Ref<Engine::Body> body;
  std::shared_ptr<const TimeManagements::TimeScale> timeScale;
  vec3 gravityVelocity{0}, forceVelocity{0};
};

// On an animated model: what its clips travel, the actor above it travels, minding the walls.
class CharacterLocomotionRootMotion : public Engine::Component, public Engine::AnimatorMoveReceiver {
  FIELDS(CharacterLocomotionRootMotion)

public:
  void OnAnimatorMove() override;

private:
  Ref<Actor> actor;
  Ref<Engine::Animator> animator;
};

}  // namespace Radez::QV::Battle
