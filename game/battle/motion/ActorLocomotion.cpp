/*
 * Moves and turns an actor, shows this in its animation, and carries out the blows that throw,
 * push or pull it. Requested directions gather in `totalRequestedDirection` until OnFrame or
 * MoveImmediate takes them through TakeMotion, which empties the sum and leaves `lastMotion` for
 * ShowMotion. Blows go another way: OnHit sends a call to all players, and the called method
 * applies the force or shove to each one's own copy of the actor. FollowMotion and FollowSmash fit
 * obstacles and a flier's gravity to what the actor is doing.
 */
#include "game/battle/motion/ActorLocomotion.h"

#include "engine/maths/Ease.h"
#include "engine/maths/Vectors.h"
#include "game/battle/actors/Actor.h"
#include "game/battle/actors/ActorCalls.h"
#include "game/battle/actors/HitMessages.h"
#include "game/battle/animation/CharacterAnimation.h"
#include "game/battle/hits/MechanicsTuning.h"
#include "game/battle/motion/CharacterLocomotion.h"
#include "game/battle/runtime/BattleAdjusters.h"
#include "game/battle/runtime/BattleTimeSchedulers.h"
#include "game/battle/runtime/Environment.h"
#include "game/battle/status/ActorStatus.h"
#include "game/foundation/events/Battle.h"
#include "game/foundation/time/FrameRate.h"
#include "game/world/ai/ActorSpawnSettings.h"
#include "game/world/maps/MapMessages.h"

namespace Radez::QV::Battle {

REGISTER(ActorLocomotion)
REGISTER(Adjusters::WarpUndefinedPositionAdjuster)
ACTOR_CALLS(Judge, ActorLocomotion, SmashRPC, KnockbackRPC, PullRPC)

void ActorLocomotion::OnCreated() {
  Broker& scene = Postman::SceneBroker();
  scene.Receive<Events::Battle::StartBattleFinishPhaseB>()
      .First()
      .Subscribe([this] {
        // Cleared so that OnFrame does not overwrite the zero velocity set next.
        showsMotion = false;
        Actor()->CharacterAnimation()->SetVelocityImmediate(0);
      })
      .AddTo(this);
  // The flag can only fall here: once it is false, no later result raises it again.
  scene.Receive<Events::Maps::MapFinish>()
      .Subscribe([this](const auto& finish) { showsMotion = showsMotion && finish.Result() != Maps::MapResult::Retire; })
      .AddTo(this);
}

void ActorLocomotion::OnFrame() {
  // Runs before this frame's motion is taken, so the animation follows the motion of the move
  // before.
  if (showsMotion) ShowMotion();
  if (!IsMoving()) return;
  CharacterLocomotion()->Move(TakeMotion());
  // An event's speed lasts for one move. Unless it is set again, Speed goes back to the status.
  moveEventSpeed = 0;
}

void ActorLocomotion::ShowMotion() {
  QV::CharacterAnimation& animation = *Actor()->CharacterAnimation();
  // The animation takes 0 for standing, 0.5 for walking and 1 for running, whatever the real
  // speed.
  animation.SetVelocity(Engine::Same(lastMotion, vec3(0)) ? 0 : isWalking ? 0.5f : 1);
  // A finger that pushes gently gives slow steps, so the feet do not slide.
  if (Actor()->IsPlayerCharacter()) animation.SetMoveAnimationSpeedImmediate(speedRate > 0 ? speedRate : 1);
  // A hero faces at once where he is told to; his figure comes round in a moment, and leans into it.
  if (Actor()->IsAlly()) {
    constexpr float turnSeconds = 0.12f, fullLean = 60;  // degrees that are left of the turn
    const float yaw = Transform()->Euler().y;
    // What is left of the turn shrinks exponentially, at the same pace for any frame rate. From
    // heading 0 to yaw 90 with a step of 0.12 seconds, 33.1 degrees are left, the heading becomes
    // 56.9 and the lean 0.28. From 60 degrees upwards the lean stays at 0.5.
    const float left = Engine::DeltaAngle(heading, yaw) * std::exp(-Actor()->DeltaTime() / turnSeconds);
    heading = yaw - left;
    animation.SetYawImmediate(std::clamp(left / fullLean, -1.0f, 1.0f) / 2);
  }
}

const Ref<CharacterLocomotion>& ActorLocomotion::CharacterLocomotion() {
  // Looked up at first use, so it does not matter whether OnCreated has run.
  if (!characterLocomotion) characterLocomotion = GetComponent<Battle::CharacterLocomotion>();
  return characterLocomotion;
}

void ActorLocomotion::SetTimeScale(std::shared_ptr<const TimeManagements::TimeScale> value) {
  timeScale = std::move(value);
  // The physics gets the same scale that TakeMotion uses, so a throw slows down together with a
  // walk.
  CharacterLocomotion()->Physics()->SetTimeScale(timeScale);
}

float ActorLocomotion::Speed() {
  // An event's speed replaces the whole product: neither walking nor `speedRate` changes it. Zero
  // stands for no event.
  if (moveEventSpeed != 0) return moveEventSpeed;
  const ActorStatus* status = Actor() ? Actor()->Status().get() : nullptr;
  if (!status) return 0;
  return (isWalking ? status->WalkSpeed() : status->RunSpeed()) * speedRate;
}

vec3 ActorLocomotion::TakeMotion() {
  // Taking the sum also clears it, so no request is used twice. Requests of (1,0,0) and (0,0,1)
  // add up to a length of 1.41 and are cut to 1, while a single one of 0.3 stays as slow as it is.
  // At speed 5, a frame of 0.02 seconds and time scale 1, a full request moves 0.1.
  const vec3 direction = Engine::ClampLength(std::exchange(totalRequestedDirection, vec3(0)), 1);
  lastMotion = direction * Speed() * TimeManagements::DeltaTime::Unscaled() * timeScale->Value();
  return lastMotion;
}

void ActorLocomotion::MoveImmediate(vec3 direction) {
  Move(direction);
  // TakeMotion leaves nothing behind, so the next OnFrame does not make this move again.
  CharacterLocomotion()->MoveImmediate(TakeMotion());
}

void ActorLocomotion::ResetLocomotion() {
  CharacterLocomotion()->MoveImmediate(vec3(0));
  // Otherwise ShowMotion would go on showing the last step.
  lastMotion = vec3(0);
}

void ActorLocomotion::RotateDirection(vec3 direction) {
  const vec3 level = Engine::Normalized(vec3(direction.x, 0, direction.z));
  // A direction that is zero or straight up has no level part, and the actor keeps his rotation.
  if (level != vec3(0)) Transform()->SetRotation(Engine::LookRotation(level));
}

void ActorLocomotion::RotateTo(vec3 targetPosition, float maxDegreeDelta, float angleEpsilon) {
  Transform()->SetRotation(Engine::RotateTowards(Transform()->Rotation(), GetTargetRotation(targetPosition, angleEpsilon), maxDegreeDelta));
}

quat ActorLocomotion::GetTargetRotation(vec3 targetPosition, float angleEpsilon) const {
  const quat present = Transform()->Rotation();
  const vec3 way = (targetPosition - Transform()->Position()) * vec3(1, 0, 1);
  // This is a squared length: closer than about 0.032 on the level, the target gives no reliable
  // direction.
  if (glm::dot(way, way) <= 0.001f) return present;
  const quat facing = Engine::LookRotation(way);
  // A deviation within the epsilon counts as facing the target, so RotateTo does not keep
  // correcting by tiny angles.
  return Engine::Angle(present, facing) <= angleEpsilon ? present : facing;
}

// --- Its body ---

void ActorLocomotion::FollowMotion(AnimationName motion) {
  if (IsSmash(motion)) return;  // the smash has seen to it
  const ActorStatus& status = *Actor()->Status();
  // No answer means no change: the obstacles set before stay in force.
  if (const auto obstacles = ObstaclesOf(motion)) CharacterLocomotion()->SetObstacleCheckLayer(*obstacles);
  // Being down is asked first, so it decides if a motion counts as damage too. Every other motion
  // gives 0, which also ends a flier's throw.
  SetGravityOfFlier(IsDown(motion) ? status.DeathGravityScale() : IsDamage(motion) ? status.DamageGravityScale() : 0);
}

void ActorLocomotion::FollowSmash(SmashScale scale) {
  CharacterLocomotion()->SetObstacleCheckLayer(checkLayerAdjusters.GetKnockUpObstacle(scale));
  // For Smash3 SmashRPC turns gravity off itself, so no scale is set.
  if (scale != SmashScale::Smash3) SetGravityOfFlier(BattleAdjusters::Instance()->ActorSpawnSettings->DefaultGravityScale());
}

std::optional<std::uint32_t> ActorLocomotion::ObstaclesOf(AnimationName motion) const {
  const Battle::CheckLayerAdjusters& layers = checkLayerAdjusters;
  // Between its blows only the map stops a copy: bodies stand a little elsewhere for each player, and it must get to where its owner is.
  if (!Actor()->IsMine()) return IsAttack(motion) ? layers.AttackObstacle() : layers.DamageObstacle();
  // Asked before IsAttack, so an active skill keeps the present obstacles even where it counts as
  // an attack.
  if (IsActiveSkill(motion)) return {};
  if (IsAttack(motion)) return layers.AttackObstacle();
  switch (motion) {
    case AnimationName::Move: return layers.MoveObstacle();
    case AnimationName::Dodge: return layers.DodgeObstacle();
    case AnimationName::DamageStart: return layers.DamageObstacle();
    case AnimationName::JumpDown: return layers.FallObstacle();
    default: return {};
  }
}

void ActorLocomotion::SetGravityOfFlier(float scale) {
  // Walkers keep their gravity and their force; the rest is for fliers alone.
  if (Actor()->Status()->MoveType() != MoveType::Flying) return;
  CharacterLocomotion()->Physics()->SetGravityScale(scale);
  // Another player's blow may cut a throw short. No landing would end it then, and he would rise for ever.
  if (scale == 0) CharacterLocomotion()->ResetForce();
}

// --- Being hit ---

void ActorLocomotion::OnHit(const ActorControllers::HitResult& result) {
  using Engine::RpcTarget;
  const Engine::NetworkView& view = *Actor()->View();
  // A pull has the knockback scale as well, so it must be asked for before the plain knockback. A
  // scale that is neither smash nor knockback sends nothing.
  if (IsSmash(result.SmashScale))
    view.Call("SmashRPC", RpcTarget::All, result.Force, static_cast<std::uint8_t>(result.SmashScale));
  else if (result.SmashScale == SmashScale::Knockback && result.Hit.HitData()->HasPull)
    view.Call("PullRPC", RpcTarget::All, result.Force, result.KnockbackDuration, result.PullDestination);
  else if (result.SmashScale == SmashScale::Knockback)
    view.Call("KnockbackRPC", RpcTarget::All, result.Force, result.KnockbackDuration);
}

void ActorLocomotion::SmashRPC(vec3 force, std::uint8_t smashScale) {
  const auto scale = static_cast<SmashScale>(smashScale);
  // The scale comes as a bare number, and the call may arrive before the actor is set up here. In
  // both cases it is dropped.
  if (!IsSmash(scale) || !Actor()->IsSetUp()) return;
  FollowSmash(scale);  // a copy has no state that would see to it, and its owner's comes by another call
  if (scale != SmashScale::Smash3) {
    // Each player breaks a guard for himself, and often all at once. Together their blows would throw him over the fence alive.
    const bool isThrownAlready = Environment::Instance().IsMultiPlay() && CharacterLocomotion()->UseForce();
    // Alone, a further smash adds its force to a throw that is under way. With several players it
    // is left out until the earlier force has ended.
    if (!isThrownAlready) CharacterLocomotion()->AddForce(force);
    return;
  }

  // A beaten enemy will be far away when he leaves: what he carries falls here, for every player.
  if (Actor()->IsEnemy() && !Actor()->IsAlive()) Actor()->Publish<Events::Battle::SpawnRequestItemEffect>();

  // Out of the battle: he never comes down again, and only slows.
  CharacterLocomotion()->Physics()->SetUseGravity(false);
  const Adjusters::DamageReaction& reaction = *BattleAdjusters::Instance()->DamageReaction;
  const auto decline = [this, force, easing = reaction.DeclineEasing, lost = reaction.FinalSmashForceRate](float due, float elapsed) {
    // Each step starts from the original force and not from the last result, so the frame rate
    // does not bend the curve. The cap on `elapsed` lets a late last frame end exactly on it.
    CharacterLocomotion()->SetForce(GetForce(force, Engine::Evaluate(easing, std::min(elapsed, due), due), lost));
  };
  BattleTimeSchedulers::GetTimeScheduler(Actor(), SchedulerType::Smash)
      .Schedule(
          Seconds(reaction.DeclineDuration), [] {}, decline)
      .AddTo(this);
}

void ActorLocomotion::KnockbackRPC(vec3 force, float duration) {
  const Engine::Ease easing = BattleAdjusters::Instance()->DamageReaction->GetKnockbackEasing(Actor()->IsAlly());
  // No distance exceeds infinity, so a knockback runs for its full duration.
  Shove(force, duration, easing, std::numeric_limits<float>::infinity());
}

void ActorLocomotion::PullRPC(vec3 force, float duration, float pullDestination) {
  Shove(force, duration, BattleAdjusters::Instance()->DamageReaction->GetPullEasing(Actor()->IsAlly()), pullDestination);
}

void ActorLocomotion::Shove(vec3 travel, float duration, Engine::Ease easing, float farthest) {
  // `start` and `done` belong to this one shove and last from step to step, which is why the
  // lambda is mutable.
  auto step = [this, travel, easing, farthest, start = Transform()->Position(), done = 0.0f](float due, float elapsed) mutable {
    // Measured from the start in a straight line and before the step, so a pull may pass its limit
    // by up to one step before it ends.
    if (glm::distance(Transform()->Position(), start) > farthest) return knockbackCanceler.Clear();
    const float share = Engine::Evaluate(easing, std::min(elapsed, due), due);
    // Only the growth of the share since the last step is moved. With a travel of (4,0,0) and
    // shares of 0.3 and then 0.5, the steps are 1.2 and 0.8. With an easing that ends at 1, they
    // add up to the whole travel.
    CharacterLocomotion()->Move(travel * (share - std::exchange(done, share)));
  };
  BattleTimeSchedulers::GetTimeScheduler(Actor(), SchedulerType::Smash)
      .Schedule(
          Seconds(duration), [] {}, std::move(step))
      .AddTo(knockbackCanceler)
      .AddTo(this);
}

}  // namespace Radez::QV::Battle
