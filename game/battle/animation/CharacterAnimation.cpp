/*
 * Turns a wish for a motion into the same motion on all copies of an actor. ChangeAnimation
 * reaches Play, which lets only the owner send the name through the room; PlayRPC then runs on
 * everyone, the owner included, and there the current motion, the chain step, the skill and the
 * crossfade are set. Setup has to come first, since it gives the actor and the first animator;
 * ChangeMember swaps the animator and keeps the step of the chain. On each frame the animator's
 * speed follows the actor's time scale and fever.
 */
#include "game/battle/animation/CharacterAnimation.h"

#include "engine/net/RoomMoments.h"
#include "game/battle/actors/Actor.h"
#include "game/battle/actors/ActorCalls.h"
#include "game/battle/actors/ActorMessages.h"
#include "game/battle/actors/HitMessages.h"
#include "game/battle/animation/AnimationEventBridge.h"
#include "game/battle/animation/AnimatorBehaviours.h"
#include "game/battle/effects/EffectSpawner.h"
#include "game/battle/hits/MechanicsTuning.h"
#include "game/battle/motion/ActorLocomotion.h"
#include "game/battle/motion/CharacterLocomotion.h"
#include "game/battle/runtime/BattleAdjusters.h"
#include "game/battle/runtime/BattleRecords.h"
#include "game/battle/runtime/Environment.h"
#include "game/battle/skills/ActorSkill.h"
#include "game/battle/status/ActorStatus.h"
#include "game/foundation/objects/ObjectExtensions.h"
#include "game/ui/media/UiSounds.h"
#include "game/world/maps/MapMessages.h"

namespace Radez::QV {

REGISTER(CharacterAnimation)
REGISTER(ActorControllers::ActiveSkillAnimationPackage)
ACTOR_CALLS(Owner, CharacterAnimation, PlayRPC, PlayAndRotateRPC)
OF_THE_MOMENT("PlayRPC", "PlayAndRotateRPC")

namespace {
constexpr std::string_view flickCue = "SE_004";
}

void CharacterAnimation::Setup(const Ref<QV::Actor>& actor, const Ref<Engine::Animator>& first) {
  SetActor(actor);
  // The actor must be set by now, because ChangeMember hands Actor() to the behaviours of the new
  // animator.
  ChangeMember(first);
  actor->Receive<ActorControllers::ChangeAnimation>().Subscribe([this](const auto& change) { Play(change.NextAnimation()); }).AddTo(this);
  DefaultMoveAnimationSpeed();
}

void CharacterAnimation::ChangeMember(const Ref<Engine::Animator>& next) {
  animator = next;
  ExtensionMethods::RequireComponent<Animations::AnimationEventBridge>(animator->Host());
  ExtensionMethods::RequireComponent<Battle::CharacterLocomotionRootMotion>(animator->Host());
  // The behaviours belong to the animator, so each new one has to be told its actor again; a
  // ToExit that was not told never ends a state.
  for (const auto& behaviour : animator->Behaviours<Animations::ActorStateMachineBehaviour>()) behaviour->Initialize(Actor());
  const auto parameters = animator->Behaviours<Animations::AnimatorControllerGlobalParameter>();
  defaultType = parameters.empty() ? ActorControllers::State::TransitionEventType::Move : parameters.front()->DefaultType();
}

void CharacterAnimation::OnFrame() {
  if (!animator) return;
  const Battle::ActorStatusPtr& status = Actor()->Status();
  const float fever = status && status->OnFever() ? Battle::BattleAdjusters::Instance()->FeverSettings->MotionSpeedRate : 1;
  animator->SetSpeed(Actor()->TimeScale()->Value() * fever);
}

Observable<Unit> CharacterAnimation::WhenAnimationEnded() const { return Animations::CurrentAnimationEndedObserver::Get(animator); }

void CharacterAnimation::StartCombination() {
  // After Combination1 the step is 1, so this asks for Combination2. Past the last step the index
  // stays on the last one, which Play drops while that motion is current.
  Actor()->Publish<ActorControllers::ChangeAnimation>(AnimationName::Combination1 + std::min(combinationState, CombinationCount - 1));
}

void CharacterAnimation::StartFlickAttack() {
  Actor()->Publish<ActorControllers::ChangeAnimation>(AnimationName::FlickAttack0 + std::min(combinationState, FlickAttackCount - 1));
}

float CharacterAnimation::GetTransitionDuration(AnimationName next) {
  using enum AnimationName;
  const bool isSudden =
      IsAttack(next) || IsSmash(next) || next == DamageStart || next == DownStart || next == MemberChangeIn || next == TutorialBattleStart;
  return isSudden ? 0 : 0.2f;
}

void CharacterAnimation::SetFloat(std::int32_t parameter, float value, float dampTime) {
  if (!animator) return;
  // Damping only comes near its target. Within 0.001 of it the exact value is written undamped, so
  // a figure that stops ends at 0.
  const bool isThere = std::abs(animator->GetFloat(parameter) - value) < 0.001f;
  animator->SetFloat(parameter, value, isThere ? 0 : dampTime, Actor()->DeltaTime());
}

void CharacterAnimation::Play(AnimationName next) {
  if (!IsActiveAndEnabled() || !Actor()->IsMine() || next == currentAnimation) return;
  const auto name = static_cast<std::uint8_t>(next);
  if (IsFlickAttack(next))
    Actor()->View()->Call("PlayAndRotateRPC", Engine::RpcTarget::All, name, Transform()->Euler().y, moveDirection.y);
  else
    Actor()->View()->Call("PlayRPC", Engine::RpcTarget::All, name);
}

void CharacterAnimation::PlayAndRotateRPC(std::uint8_t name, float yaw, float moveYaw) {
  // The owner has turned already. A copy takes over his yaw and keeps its own pitch and roll.
  if (!Actor()->IsMine()) {
    rotateDirection = Transform()->Euler();
    Transform()->SetEuler({rotateDirection.x, yaw, rotateDirection.z});
    moveDirection = {0, moveYaw, 0};
  }
  PlayRPC(name);
}

void CharacterAnimation::PlayRPC(std::uint8_t number) {
  if (number >= AnimationNameCount || !animator) return;
  const auto name = static_cast<AnimationName>(number);
  const QV::Actor& actor = *Actor();
  if (!actor.IsMine() && name == currentAnimation) return;  // said again for somebody who had been away
  // A copy has no states to say so, but its lunges, colliders and invincibility must end with their motion all the same.
  if (!actor.IsMine()) {
    // This also reaches the listener from Setup, but Play returns at once on a copy, so nothing is
    // sent round again.
    actor.Publish<ActorControllers::ChangeAnimation>(name);
    actor.ActorLocomotion()->FollowMotion(name);
    if (!IsActiveSkill(name)) actor.Status()->SetInvincible(false);
  }

  currentAnimation = name;
  if (IsAttack(name)) {
    actionTimeStamp = Engine::Clock::Time();
    actor.Publish<Events::Battle::Targeting>();
  }
  if (IsFlickAttack(name)) {
    // A flick leaves the step alone, so the effect still sees how long the chain was.
    Battle::EffectSpawner::PlayFlickSmashEffect(Transform()->Position(), combinationState);
    Media::PlayBuiltin(flickCue);
  } else if (!IsAttackMove(name)) {
    // Combination2 gives 1 + 1 = 2. A motion outside the chain gives 0, so the next attack starts
    // from Combination1 again.
    combinationState = IsCombination(name) ? name - AnimationName::Combination1 + 1 : 0;
  }
  AnnounceSkill(name);
  animator->CrossFade(ToStateNameHash(name), GetTransitionDuration(name));
}

void CharacterAnimation::AnnounceSkill(AnimationName name) {
  const QV::Actor& actor = *Actor();
  // A skill that loops plays three motions, and begins once.
  const int slot = GetActiveSkillIndex(name);
  // For slot 2 the start lies 3 names after ActiveSkillStart1 and the loop 4 after: 4 / 3 + 1 is
  // slot 2 again, but only the start begins it.
  const bool begins = slot > 0 && name == GetActiveSkillStartName(slot);
  if (actor.IsAlly() && begins) Events::Battle::OnStartActiveSkill().Set(Actor()).PublishScene();

  Battle::ActorSkill& skills = *actor.Skill();
  // Read before it is overwritten: a damage or down motion has slot 0, and the skill that it broke
  // is found only by the old id.
  const std::int32_t previousId = skills.CurrentSkillId();
  skills.SetCurrentSkillId(slot);
  // Minds ask who has used one, and run with the master, who may be another in a moment. Whose actor it is has noted it as he asked.
  if (begins && !actor.IsMine()) Battle::Environment::Instance().Records().LogActiveSkill(Actor(), skills.CurrentSkillId(), slot);

  // What a boss does is news.
  if (!actor.IsEnemy() || actor.Status()->EnemyRank() != Battle::EnemyRank::Boss) return;
  if (const auto used = skills.GetActiveSkill(skills.CurrentSkillId())) Events::Maps::AnySkillUsedEvent().Set(used).PublishScene();
  if (const auto broken = skills.GetActiveSkill(previousId); broken && (IsDamage(name) || IsDown(name)))
    Events::Maps::AnySkillInterruptedEvent().Set(broken).PublishScene();
}

}  // namespace Radez::QV
