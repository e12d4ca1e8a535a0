#include "game/battle/motion/CharacterLocomotion.h"

#include "engine/core/Clock.h"
#include "engine/maths/Vectors.h"
#include "engine/physics/Body.h"
#include "engine/physics/Collider.h"
#include "game/battle/actors/Actor.h"
#include "game/foundation/time/FrameRate.h"

namespace Radez::QV::Battle {

REGISTER(CharacterLocomotion)
REGISTER(CharacterLocomotionPhysics)
REGISTER(CharacterLocomotionRootMotion)

namespace {

// How often what is left of a motion is cast anew: around two walls of a corner, but not for ever.
constexpr int horizontalRecalculations = 3, verticalRecalculations = 1;
constexpr float rayLift = 0.01f;  // keeps a thin ray off the floor that it begins on

bool IsNothing(vec3 motion) { return glm::dot(motion, motion) < 1e-10f; }
vec3 Level(vec3 motion) { return {motion.x, 0, motion.z}; }

}  // namespace

void CharacterLocomotion::OnCreated() { physics = GetComponent<CharacterLocomotionPhysics>(); }

void CharacterLocomotion::OnLateFrame() {
  // What is too little to count stays, and grows with later motions.
  if (IsNothing(batchedMotion))
    velocity = vec3(0);
  else
    Perform();
}

void CharacterLocomotion::Move(vec3 motion) {
  if (std::isfinite(motion.x + motion.y + motion.z)) batchedMotion += motion;
}

void CharacterLocomotion::MoveImmediate(vec3 motion) {
  Move(motion);
  Perform();
}

void CharacterLocomotion::Perform() {
  const vec3 motion = std::exchange(batchedMotion, vec3(0));
  const vec3 from = Transform()->Position();
  obstacle = nullptr;

  const Pass across = CastPass(from, Level(Engine::ProjectOnPlane(Level(motion), groundNormal)), horizontalRecalculations, true);
  const float slopeRise = Engine::ProjectOnPlane(Level(across.Accepted), groundNormal).y;
  const vec3 vertical(0, motion.y + slopeRise, 0);
  // Nothing can lie between a body and the ground that holds it: that saves half of all casts.
  const bool onlyPresses = isHeld && vertical.y <= 0 && -vertical.y <= groundStickness;
  const Pass upright = onlyPresses ? Pass{.Accepted = vertical} : CastPass(from, vertical, verticalRecalculations, false);
  batchedMotion += across.Rest + upright.Rest;

  const vec3 accepted = across.Accepted + upright.Accepted;
  const vec3 to = SettleOnGround(from + accepted, accepted.y);
  // A character who stands still does not stir his colliders.
  if (to != from) Transform()->SetPosition(to);
  velocity = to - from;
  isGrounded.Set(static_cast<bool>(ground));
  CheckTriggers(from, velocity);
}

CharacterLocomotion::Pass CharacterLocomotion::CastPass(vec3 from, vec3 motion, int recalculations, bool slides) {
  const Pass free = Sweep(Against::Obstacles, from, motion, recalculations, slides);
  return Sweep(Against::Ground, from, free.Accepted, recalculations, slides);
}

CharacterLocomotion::Pass CharacterLocomotion::Sweep(Against against, vec3 from, vec3 motion, int recalculations, bool slides) {
  const std::uint32_t mask = against == Against::Obstacles ? CollisionMask() : groundCheckLayer;
  const float margin = raycastOriginOffset + hitDistance;
  Pass pass{.Rest = motion};
  for (int cast = 0; cast <= recalculations; ++cast) {
    const vec3 direction = Engine::Normalized(pass.Rest);
    const vec3 origin = from + pass.Accepted - direction * raycastOriginOffset;
    const float reach = glm::length(pass.Rest) + margin;
    Engine::Hit hit;
    const bool isHit = direction != vec3(0) && boundingCapsule.Cast(hit, origin, 0, direction, reach, mask);
    // Into ground that can be climbed the body simply walks: it is lifted out afterwards.
    if (!isHit || (against == Against::Ground && CanClimb(from, origin, direction, reach, hit)))
      return {.Accepted = pass.Accepted + pass.Rest};

    if (against == Against::Obstacles) {
      obstacle = hit.Owner();
      obstacleHit.OnNext(hit);
    }
    // It lies behind the body's middle: backing off from it would fling the body.
    if (hit.Distance - margin + boundingCapsule.Radius() < 0) return {};

    float advance = hit.Distance - margin - (slides ? reboundForce : 0);
    // A body that is too close backs off, but not into what stands behind it: once in a wall, it would pass through.
    if (Engine::Hit behind; advance < -hitDistance / 2 &&
                            boundingCapsule.Cast(behind, from + pass.Accepted, 0, -direction, hitDistance - advance, CollisionMask()))
      advance = std::min(hitDistance - behind.Distance, 0.0f);
    const vec3 step = direction * advance;
    pass.Accepted += step;
    if (!slides || stopOnHit) return {.Accepted = pass.Accepted};
    // Level, or a body that pushes against a steep slope would creep up it.
    pass.Rest = Engine::ProjectOnPlane((pass.Rest - step) * (1 - clampMotionAttenuation), Engine::Normalized(Level(hit.Normal)));
  }
  return pass;
}

bool CharacterLocomotion::CanClimb(vec3 from, vec3 origin, vec3 direction, float reach, const Engine::Hit& hit) const {
  using Engine::Axis::Up;
  const auto meetsGround = [this](vec3 start, vec3 way, float length, Engine::Hit& found) {
    return Engine::Physics::Raycast(start, way, length, groundCheckLayer, found, Engine::Triggers::Ignore);
  };
  // A slope, if a ray from the feet meets something that looks up at all.
  Engine::Hit ahead;
  if (meetsGround(origin + Up * rayLift, direction, reach + 2 * boundingCapsule.Radius(), ahead) && ahead.Normal.y > 1e-3f)
    return Engine::Angle(Up, hit.Normal) <= slopeLimit;
  // Else a step: low enough when a ray at the greatest height passes over it.
  const vec3 knee = from + Up * (stepOffset + rayLift);
  const vec3 toEdge = Level(hit.Point - knee);
  return !meetsGround(knee, Engine::Normalized(toEdge), glm::length(toEdge) + 0.1f, ahead);
}

vec3 CharacterLocomotion::SettleOnGround(vec3 position, float rise) {
  const float lift = std::abs(rise) + groundCheckRaycastOriginOffset * boundingCapsule.Length();
  const float reach = lift + groundCheckDistance + (rise > 0 ? 0 : groundStickness);
  Engine::Hit hit;
  const auto standsOn = [&](std::uint32_t mask) {
    return boundingCapsule.Cast(hit, position + Engine::Axis::Up * lift, 0, -Engine::Axis::Up, reach, mask) && hit.Normal.y > 0 &&
           hit.Distance - lift <= groundStickness;
  };

  const bool isOnGround = standsOn(groundCheckLayer);
  isHeld = false;
  if (isOnGround) {
    const float sink = std::max(std::cos(glm::radians(hit.Normal.y * 90)), 0.0f) * groundSticknessSlopeFixedY;
    const float height = position.y - sink - hit.Point.y;
    const bool snaps = rise > 0 ? height < 0 : height <= groundStickness;
    if (snaps) position.y = hit.Point.y - sink;
    isHeld = snaps && hit.Normal.y >= std::cos(glm::radians(slopeLimit));
  }
  // An obstacle bears the body too, but does not hold it.
  const bool isBorne = isOnGround || standsOn(CollisionMask());
  ground = isBorne ? hit.Collider->Transform() : nullptr;
  groundNormal = isBorne ? hit.Normal : vec3(0);
  return position;
}

void CharacterLocomotion::CheckTriggers(vec3 from, vec3 displacement) {
  const float distance = glm::length(displacement);
  if (triggerCheckLayer == 0 || distance < triggerCheckThreshold) return;
  Engine::Hit hit;
  const vec3 origin = from + Engine::Axis::Up * triggerCheckYOffset;
  if (!Engine::Physics::Raycast(origin, Engine::Normalized(displacement), distance, triggerCheckLayer, hit) || !hit.Collider->IsTrigger())
    return;
  if (const Ref<Engine::Collider> own = CachedCollider()) Engine::Physics::DeliverTriggerEnter(hit.Collider->Host(), *own);
}

bool CharacterLocomotion::IsMoved() const { return !IsNothing(velocity); }

Observable<Unit> CharacterLocomotion::GetGroundChecker() {
  return isGrounded.SkipCurrent().Where([](bool isOnGround) { return isOnGround; }).AsUnit();
}

Ref<Engine::Transform> CharacterLocomotion::Bottom() const {
  const vec3 origin = Transform()->Position() + Engine::Axis::Up * (groundCheckRaycastOriginOffset * boundingCapsule.Length());
  Engine::Hit hit;
  const bool isAbove =
      Engine::Physics::Raycast(origin, -Engine::Axis::Up, bottomCheckDistance, groundCheckLayer, hit, Engine::Triggers::Ignore);
  return isAbove ? hit.Owner() : nullptr;
}

const Ref<CharacterLocomotionPhysics>& CharacterLocomotion::Physics() {
  if (!physics) physics = GetComponent<CharacterLocomotionPhysics>();
  return physics;
}

void CharacterLocomotion::ResetGravity() { Physics()->ResetGravity(); }
void CharacterLocomotion::AddForce(vec3 force) { Physics()->AddForce(force); }
void CharacterLocomotion::SetForce(vec3 force) { Physics()->SetForce(force); }
void CharacterLocomotion::ResetForce() { Physics()->ResetForce(); }
bool CharacterLocomotion::UseForce() { return Physics()->UseForce(); }

float CharacterLocomotion::HorizontalRadius() const {
  const bool isUpright = boundingCapsule.Axis == BoundingCapsule::AxisType::Y;
  const vec3 center = glm::abs(boundingCapsule.Center());
  return (isUpright ? boundingCapsule.Radius() : boundingCapsule.Length() / 2) + std::max(center.x, center.z);
}

Ref<Engine::Collider> CharacterLocomotion::CachedCollider() { return GetComponent<Engine::Collider>(); }

void CharacterLocomotion::SetTriggerCheck(std::uint32_t mask, float yOffset, float threshold) {
  triggerCheckLayer = mask;
  triggerCheckYOffset = yOffset;
  triggerCheckThreshold = threshold;
}

void CharacterLocomotion::ClampGroundCheckDistance() {
  groundCheckDistance = std::max(groundCheckDistance, std::max(boundingCapsule.Radius(), stepOffset) / 2 + 0.001f);
}

// --- Gravity and forces ---

void CharacterLocomotionPhysics::OnCreated() {
  characterLocomotion = GetComponent<CharacterLocomotion>();
  body = GetComponent<Engine::Body>();
}

void CharacterLocomotionPhysics::OnFrame() {
  if (!characterLocomotion->IsActiveAndEnabled()) return;
  const float seconds = TimeManagements::DeltaTime::Unscaled() * (timeScale ? timeScale->Value() : 1);
  if (UseGravity()) {
    gravityVelocity += Engine::Physics::Gravity * seconds;
    characterLocomotion->Move(gravityVelocity * gravityScale * seconds);
  }
  characterLocomotion->Move(forceVelocity * seconds);
  // Landing ends a jump, and a flight.
  if (characterLocomotion->IsGrounded().Value() && TotalVelocity().y < 0) ResetForce();
}

bool CharacterLocomotionPhysics::UseGravity() const { return body->UseGravity() && gravityScale != 0; }
void CharacterLocomotionPhysics::SetUseGravity(bool value) { body->SetUseGravity(value); }

void CharacterLocomotionPhysics::SetForce(vec3 force, bool resetGravity) {
  forceVelocity = force;
  if (resetGravity) ResetGravity();
}

// --- Root motion ---

void CharacterLocomotionRootMotion::OnAnimatorMove() {
  if (!animator) animator = GetComponent<Engine::Animator>();
  if (!actor) actor = GetComponentInParents<Actor>();
  if (actor) actor->CharacterLocomotion()->Move(animator->Velocity() * Engine::Clock::FrameTime() * actor->TimeScale()->Value());
}

}  // namespace Radez::QV::Battle
