#pragma once
#include "engine/animation/Animator.h"
#include "engine/core/NameId.h"
#include "game/battle/actors/Fwd.h"
#include "game/battle/animation/AnimationName.h"
#include "game/battle/status/ActorController.h"

namespace Radez::QV {

namespace ActorControllers {

// The motion of one active skill, for whichever slot a character has it in.
class ActiveSkillAnimationPackage : public Engine::Asset {
public:
  FIELDS(ActiveSkillAnimationPackage, (std::int32_t, MotionId), (Ref<Engine::AnimationClip>, Start), (Ref<Engine::AnimationClip>, Loop),
         (Ref<Engine::AnimationClip>, End))
};

}  // namespace ActorControllers

// Plays an actor's motions on the model that is out. The owner hears `ChangeAnimation` and tells the room, so all copies move alike.
class CharacterAnimation : public Battle::ActorBehaviour {
  FIELDS(CharacterAnimation, (float, velocityDampTime), (float, yawDampTime))

public:
  struct AnimatorParameter {
    static constexpr std::int32_t Velocity = Engine::NameId("Velocity");  // 0 standing, 0.5 walking, 1 running
    static constexpr std::int32_t Yaw = Engine::NameId("Yaw");            // turning: -0.5 to 0.5
    static constexpr std::int32_t ToDownEnd = Engine::NameId("ToDownEnd");
    static constexpr std::int32_t Falling = Engine::NameId("Falling");
    static constexpr std::int32_t Landing = Engine::NameId("Landing");
    static constexpr std::int32_t MoveAnimationSpeed = Engine::NameId("MoveAnimationSpeed");
  };

  void Setup(const Ref<QV::Actor>& actor, const Ref<Engine::Animator>& animator);
  void ChangeMember(const Ref<Engine::Animator>& animator);
  void OnFrame() override;

  // --- What plays ---
  const Ref<Engine::Animator>& CachedAnimator() const { return animator; }
  AnimationName CurrentAnimation() const { return currentAnimation; }
  // The step of the chain, from 1. Attack moves and flick attacks keep it, all else sets it to 0.
  std::int32_t CombinationState() const { return combinationState; }
  float ActionTimeStamp() const { return actionTimeStamp; }  // the game time at which the last attack began
  // One value when the motion that was last asked for has played to its end.
  Observable<Unit> WhenAnimationEnded() const;
  // The state to which the controller returns after an action or a reaction.
  ActorControllers::State::TransitionEventType DefaultType() const { return defaultType; }

  // --- Asking ---
  void StartCombination();  // the next step
  void StartFlickAttack();  // the one that ends the chain so far

  // A shooter's flick carries him one way while he goes on facing another. Both are Euler angles.
  vec3 RotateDirection() const { return rotateDirection; }
  void SetRotateDirection(vec3 value) { rotateDirection = value; }
  vec3 MoveDirection() const { return moveDirection; }
  void SetMoveDirection(vec3 value) { moveDirection = value; }

  // --- The animator's parameters ---
  void SetVelocity(float value) { SetFloat(AnimatorParameter::Velocity, value, velocityDampTime); }
  void SetYaw(float value) { SetFloat(AnimatorParameter::Yaw, value, yawDampTime); }
  void SetYawImmediate(float value) { SetFloat(AnimatorParameter::Yaw, value); }
  void SetVelocityImmediate(float value) { SetFloat(AnimatorParameter::Velocity, value); }
  void SetMoveAnimationSpeedImmediate(float value) { SetFloat(AnimatorParameter::MoveAnimationSpeed, value); }
  void DefaultMoveAnimationSpeed() { SetMoveAnimationSpeedImmediate(1); }
  void StartDownEnd() { SetFloat(AnimatorParameter::ToDownEnd, 1); }
  void ResetDownEnd() { SetFloat(AnimatorParameter::ToDownEnd, 0); }
  void SetFalling(bool isFalling) { SetFloat(AnimatorParameter::Falling, isFalling); }
  void StartLanding() { SetFloat(AnimatorParameter::Landing, 1); }
  void ResetLanding() { SetFloat(AnimatorParameter::Landing, 0); }

  // --- Slots count from 1 ---
  static AnimationName GetActiveSkillStartName(int slot) { return AnimationName::ActiveSkillStart1 + 3 * (slot - 1); }
  static AnimationName GetActiveSkillLoopName(int slot) { return GetActiveSkillStartName(slot) + 1; }
  static AnimationName GetActiveSkillEndName(int slot) { return GetActiveSkillStartName(slot) + 2; }
  static int GetActiveSkillIndex(AnimationName name) { return IsActiveSkill(name) ? (name - AnimationName::ActiveSkillStart1) / 3 + 1 : 0; }
  // As a part of the motion that is left. Blows and what they cause begin at once.
  static float GetTransitionDuration(AnimationName next);

  // --- Called through the room ---
  void PlayRPC(std::uint8_t name);
  void PlayAndRotateRPC(std::uint8_t name, float yaw, float moveYaw);

private:
  void Play(AnimationName next);
  void SetFloat(std::int32_t parameter, float value, float dampTime = 0);
  void AnnounceSkill(AnimationName name);

  Ref<Engine::Animator> animator;
  AnimationName currentAnimation = AnimationName::Move;
  ActorControllers::State::TransitionEventType defaultType{};
  std::int32_t combinationState = 0;
  float actionTimeStamp = 0;
  vec3 rotateDirection{0}, moveDirection{0};
};

}  // namespace Radez::QV
