/*
 * Creates the state objects of an actor and gives them the steps they share: playing a clip,
 * letting the body follow it, waiting for its end and leaving. What a state waits for is kept in
 * duringStateActions, which the base OnExit clears, so a wait ends with its visit. An override of
 * OnExit therefore has to call the base one; the objects are reused, and an old wait could
 * otherwise fire in a later visit.
 */
#include "game/battle/states/ActorState.h"

#include "game/battle/actors/Actor.h"
#include "game/battle/actors/HitMessages.h"
#include "game/battle/animation/CharacterAnimation.h"
#include "game/battle/motion/ActorLocomotion.h"
#include "game/battle/states/ActionStates.h"
#include "game/battle/states/EntranceStates.h"
#include "game/battle/states/ReactionStates.h"
#include "game/battle/status/ActorStatus.h"

namespace Radez::QV::ActorControllers::State {

// Each enumerator has its case here, and a new one needs its own. The state keeps only a reference
// to the actor, so the actor must outlive it.
std::unique_ptr<ActorState> ActorState::Create(TransitionEventType type, QV::Actor& actor) {
  switch (type) {
    case TransitionEventType::Move: return std::make_unique<ActorMoveState>(actor);
    case TransitionEventType::Attack: return std::make_unique<ActorCombinationState>(actor);
    case TransitionEventType::Dodge: return std::make_unique<ActorDodgeState>(actor);
    case TransitionEventType::ActiveSkill: return std::make_unique<ActorActiveSkillState>(actor);
    case TransitionEventType::MemberChange: return std::make_unique<ActorMemberChangeState>(actor);
    case TransitionEventType::Smash: return std::make_unique<ActorSmashState>(actor);
    case TransitionEventType::Damage: return std::make_unique<ActorDamageState>(actor);
    case TransitionEventType::Down: return std::make_unique<ActorDownState>(actor);
    case TransitionEventType::Spring: return std::make_unique<ActorSpringState>(actor);
    case TransitionEventType::Fall: return std::make_unique<ActorFallState>(actor);
    case TransitionEventType::Revive: return std::make_unique<ActorReviveState>(actor);
    case TransitionEventType::BattleStartEffect: return std::make_unique<ActorBattleStartEffectState>(actor);
  }
  // Reached only by a value without a case; the caller then holds an empty pointer.
  return nullptr;
}

Battle::ActorStatus& ActorState::Status() const { return *actor.Status(); }

void ActorState::Play(AnimationName name) const { actor.Publish<ChangeAnimation>(name); }

// The same name goes to the animation and to the locomotion, so that clip and body agree. States
// whose body is moved by something else call Play alone, as the smash does before FollowSmash.
void ActorState::Begin(AnimationName name) const {
  Play(name);
  actor.ActorLocomotion()->FollowMotion(name);
}

// The wait names no clip: it takes the end that the animation reports next, so play the clip that
// is meant before calling this.
void ActorState::AfterAnimation(std::function<void()> action) {
  actor.CharacterAnimation()->WhenAnimationEnded().Subscribe(std::move(action)).AddTo(duringStateActions);
}

void ActorState::ExitAfterAnimation() {
  AfterAnimation([this] { Exit(); });
}

// The target is asked for at the moment of leaving, not when the state was entered.
void ActorState::Exit() const { actor.ForceTransition(actor.CharacterAnimation()->DefaultType()); }

}  // namespace Radez::QV::ActorControllers::State
