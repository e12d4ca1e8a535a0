/*
 * Runs the actor's states for moving, striking, dodging and casting. On entering, a state starts
 * its clip, and those that answer events add their subscriptions to duringStateActions; from then
 * on it works through the actor's locomotion and animation and leaves by a transition. In the
 * combination state, taps and flicks may have to wait in precedeInput until canNextAction opens,
 * while a skill goes straight through. The casting state stops the player's fever and announces
 * the cast, and its OnExit settles both however the state ends.
 */
#include "game/battle/states/ActionStates.h"

#include "engine/data/Log.h"
#include "engine/maths/Vectors.h"
#include "game/battle/actors/Actor.h"
#include "game/battle/actors/ActorMessages.h"
#include "game/battle/actors/BattleExtensions.h"
#include "game/battle/animation/CharacterAnimation.h"
#include "game/battle/hits/MechanicsTuning.h"
#include "game/battle/motion/ActorLocomotion.h"
#include "game/battle/motion/CharacterLocomotion.h"
#include "game/battle/runtime/BattleAdjusters.h"
#include "game/battle/runtime/Environment.h"
#include "game/battle/runtime/Party.h"
#include "game/battle/skills/ActiveSkill.h"
#include "game/battle/skills/ActorSkill.h"
#include "game/battle/skills/SkillHolder.h"
#include "game/battle/status/ActorExtentions.h"
#include "game/battle/status/ActorStatus.h"
#include "game/battle/status/ActorStatusModifier.h"
#include "game/ui/ButtonEffect.h"
#include "game/ui/media/UiSounds.h"
#include "game/world/input/InputSettings.h"

namespace Radez::QV::ActorControllers::State {
namespace {

const Battle::Adjusters::ActionSettings& ActionSettings() { return *Battle::BattleAdjusters::Instance()->ActionSettings; }

}  // namespace

// --- Standing and running ---

void ActorMoveState::OnEnter(const ITransitionArgument&) {
  // Another client's blow may have set the actor reeling after he was beaten.
  if (!Status().IsAlive()) return actor.ForceTransition(TransitionEventType::Down);
  Status().SetInvincible(false);
  if (actor.IsPlayerCharacter()) {
    Events::Battle::EndBlackOut::Get().PublishScene();
    // The rate must start from 0, because GetSpeedRateFromJoystickMove keeps at least the rate
    // already set. A rate left from an earlier drag would make a slight push run just as fast.
    actor.ActorLocomotion()->SetSpeedRate(0);
    Broker& input = Postman::GlobalBroker();
    Engine::Merge(input.Receive<Events::InputSystems::EndJoystickMove>().AsUnit(), input.Receive<Events::InputSystems::Aborted>().AsUnit())
        .Subscribe([this] {
          actor.ActorLocomotion()->SetSpeedRate(0);
          actor.ActorLocomotion()->ResetLocomotion();
        })
        .AddTo(duringStateActions);
  }
  actor.CharacterAnimation()->SetVelocityImmediate(0);
  Begin(AnimationName::Move);
  actor.Receive<Events::Battle::Move>()
      .Subscribe([this](const auto& move) { Lead(move.Forward(), move.JoystickMove()); })
      .AddTo(duringStateActions);
}

void ActorMoveState::OnUpdate() {
  // Enemies never fall by themselves: their ways keep them on the ground.
  const bool canFall = actor.IsAlly() && Status().MoveType() != Battle::MoveType::Flying;
  if (canFall && !actor.CharacterLocomotion()->IsGrounded().Value()) actor.RequestTransition(TransitionEventType::Fall);
  if (actor.IsAlly()) PushAside();
  actor.Publish<Events::Battle::Targeting>();
}

// Or three jellies would hold a hero who runs.
void ActorMoveState::PushAside() const {
  const vec3 run = actor.ActorLocomotion()->LastMotion();
  const Ref<Engine::Transform>& obstacle = actor.CharacterLocomotion()->Obstacle();
  const Ref<QV::Actor> enemy = run != vec3(0) && obstacle ? obstacle->GetComponent<QV::Actor>() : nullptr;
  // Ranks compare in enum order: Unspecified, MinionBroken and Minion give way, Key and Boss
  // stand.
  if (!enemy || !enemy->IsEnemy() || !enemy->IsAlive() || enemy->Status()->EnemyRank() > Battle::EnemyRank::Minion) return;
  const vec3 way = Engine::Normalized(enemy->Transform()->Position() - actor.Transform()->Position()), ahead = Engine::Normalized(run);
  const vec3 right = glm::cross(Engine::Axis::Up, ahead);
  const vec3 aside = right * (glm::dot(way, right) < 0 ? -1.0f : 1.0f);
  // Pushes the enemy ahead and sideways at once. In a level run of 0.1 he moves 0.06 each way,
  // about 0.085 in all, so he slips off the hero's path while being driven on.
  enemy->CharacterLocomotion()->Move((ahead + aside) * glm::length(run) * 0.6f);
}

void ActorMoveState::Lead(vec3 forward, const Events::InputSystems::JoystickMove* joystickMove) {
  if (!Status().StatusModifier().CanMove()) return;
  Battle::ActorLocomotion& locomotion = *actor.ActorLocomotion();
  locomotion.SetSpeedRate(GetSpeedRateFromJoystickMove(joystickMove));
  locomotion.Move(forward);
  locomotion.RotateDirection(forward);
}

float ActorMoveState::GetSpeedRateFromJoystickMove(const Events::InputSystems::JoystickMove* joystickMove) const {
  const auto& settings = ActionSettings();
  if (!joystickMove || !settings.SmoothMove || settings.SmoothMoveJoystickRate <= 0) return 1;
  const InputSystems::InputSettings& input = *joystickMove->Settings();
  const InputSystems::InputEventData& touch = *joystickMove->EventData();
  const float pushed = input.DotToPhysicalUnit(glm::distance(touch.JoystickPosition, touch.JoystickOrigin)) - input.DeadZoneRadius();
  // With a dead zone of 10, a movable radius of 50 and a rate of 0.5, full speed is reached 20
  // beyond the dead zone. A finger 25 from the origin has pushed 15, which gives 0.75; inside the
  // dead zone the push is negative and the old rate stays.
  const float fullSpeed = (input.MovableAreaRadius() - input.DeadZoneRadius()) * settings.SmoothMoveJoystickRate;
  // Within one drag the hero only gets faster: a finger that turns passes near the middle.
  return std::max(fullSpeed > 0 ? std::min(pushed / fullSpeed, 1.0f) : 1, actor.ActorLocomotion()->SpeedRate());
}

// --- Blows ---

void ActorCombinationState::OnEnter(const ITransitionArgument& argument) {
  isFinishing = false;
  if (const auto* attack = std::get_if<AttackTransitionArgument>(&argument); attack && attack->IsFlickAttack)
    InvokeFlickAttack(attack->Direction);
  else
    InvokeAttack();
  // No blow came of it, so no clip will ever end the state.
  if (!IsAttack(actor.CurrentAnimation())) return Exit();

  actor.ActorLocomotion()->FollowMotion(actor.CurrentAnimation());
  ListenToInput();
}

void ActorCombinationState::ListenToInput() {
  // Opens the window for the next action; the waiting one then runs in the next OnUpdate. Once the
  // battle is finishing the window stays shut.
  actor.Receive<Events::Battle::RecoveryCombination>().Subscribe([this] { canNextAction = !isFinishing; }).AddTo(duringStateActions);
  actor.Receive<Events::Battle::Attack>().Subscribe([this] { WhenAllowed([this] { InvokeAttack(); }); }).AddTo(duringStateActions);
  actor.Receive<Events::Battle::Dodge>().Subscribe([this](const auto& flick) { OnFlick(flick.Direction()); }).AddTo(duringStateActions);
  actor.Receive<Events::Battle::MemberChange>()
      .Subscribe([this](const auto& change) {
        if (const Battle::PartyPtr party = Battle::Environment::Instance().PartyOf(&actor))
          WhenAllowed([this, members = MemberChangeTransitionArgument{party->ActiveMember(), change.ChangeMember()}] {
            actor.RequestTransition(TransitionEventType::MemberChange, members);
          });
      })
      .AddTo(duringStateActions);
  // A skill never waits.
  actor.Receive<Events::Battle::ActiveSkill>()
      .Where([this] { return Status().StatusModifier().CanActiveSkill(); })
      .Subscribe([this](const auto& cast) {
        actor.RequestTransition(TransitionEventType::ActiveSkill, ActiveSkillTransitionArgument{cast.Index(), cast.SkillId()});
      })
      .AddTo(duringStateActions);
  Postman::SceneBroker()
      .Receive<Events::Battle::StartBattleFinishPhaseA>()
      .Subscribe([this] {
        // The flag keeps a later RecoveryCombination from opening the window again, and the wish
        // already waiting is dropped.
        isFinishing = true;
        canNextAction = false;
        precedeInput = nullptr;
      })
      .AddTo(duringStateActions);
}

void ActorCombinationState::OnUpdate() {
  // The wish is taken out before it runs: it may lead to a transition, and OnExit clears
  // precedeInput, which would destroy the function in the middle of its own call.
  if (canNextAction && precedeInput) std::exchange(precedeInput, nullptr)();
}

void ActorCombinationState::OnExit() {
  ActorState::OnExit();
  // A wish left over would otherwise run on the next visit to this state.
  precedeInput = nullptr;
}

void ActorCombinationState::OnFlick(vec3 direction) {
  const auto& settings = ActionSettings();
  // FlickAttack goes before FlickDodge when both are set. With AnyTimeFlickAttack the flick cuts
  // into a running blow without waiting, unless that blow is itself a flick attack.
  if (settings.FlickAttack && settings.AnyTimeFlickAttack) {
    if (!IsFlickAttack(actor.CurrentAnimation())) InvokeFlickAttack(direction);
  } else if (settings.FlickAttack) {
    WhenAllowed([this, direction] { InvokeFlickAttack(direction); });
  } else if (settings.FlickDodge) {
    WhenAllowed([this, direction] {
      if (Status().StatusModifier().CanDodge()) actor.RequestTransition(TransitionEventType::Dodge, DodgeTransitionArgument{direction});
    });
  }
}

// Only the latest wish waits.
void ActorCombinationState::WhenAllowed(std::function<void()> action) {
  precedeInput = std::move(action);
  OnUpdate();
}

void ActorCombinationState::InvokeAttack() {
  if (!Status().StatusModifier().CanAttack()) return;
  actor.Publish<Events::Battle::Targeting>();
  // An actor does not chase what he has just sent flying for good.
  if (const auto target = actor.CurrentTarget(); target && Battle::ActorExtentions::IsSmashKnockout(target->Owner().As<QV::Actor>()))
    return;

  CharacterAnimation& animation = *actor.CharacterAnimation();
  // Call TakesAttackMove only when the rush will be played, because a true answer has already
  // started the cool time. For the chain, a maximum of 7 lets a blow start at state 6 but not at
  // 7.
  if (TakesAttackMove())
    Play(AnimationName::AttackMove);
  else if (animation.CombinationState() < Status().MaxCombinationState())
    animation.StartCombination();
  canNextAction = false;
}

// Whether this tap is a rush. If so, its cool time begins.
bool ActorCombinationState::TakesAttackMove() {
  const Ref<Targeting::ITargetable> target = actor.CurrentTarget();
  const Ref<Battle::SkillHolder> skills = Battle::SkillHolder::Instance();
  if (!actor.IsAlly() || !target || !skills || !attackMoveCooltime.IsEmpty()) return false;
  const auto attackMove = skills->GetAttackMove(Status().Job());
  if (!attackMove) return false;
  const float gap = ExtensionMethods::GapTo(*actor.Transform(), *target);
  // With a range of 3, an inner rush needs a gap of at most 3, any other a gap of at least 3;
  // exactly 3 suits both.
  if (attackMove->IsInnerRange ? gap > attackMove->Range : gap < attackMove->Range) return false;

  // The timer does nothing when it fires. Its subscription is the cool time: while
  // attackMoveCooltime holds it, the test above refuses a rush. A MemberChange ends it early, and
  // a cool time of 0 starts none.
  if (const float cooltime = ActionSettings().GetAttackMoveCooltime(Status().Job()); cooltime > 0)
    Engine::Timer(Seconds(cooltime), &TimeManagements::VirtualTimeScaleSchedulers::Quest())
        .TakeUntil(actor.Receive<Events::Battle::MemberChange>())
        .Subscribe()
        .AddTo(attackMoveCooltime);
  return true;
}

void ActorCombinationState::InvokeFlickAttack(vec3 direction) {
  if (!Status().StatusModifier().CanAttack()) return;
  const auto& settings = ActionSettings();
  CharacterAnimation& animation = *actor.CharacterAnimation();
  Engine::Transform& place = *actor.Transform();
  const bool isShooter = ExtensionMethods::IsRangeJob(Status().Job());

  // The facing is kept before the turn, as it is restored below. A shooter facing 0 degrees who
  // flicks to 90 gets 90 as his move direction and faces 0 again; with the reversed setting he
  // moves the opposite way.
  if (isShooter) animation.SetRotateDirection(place.Euler());
  actor.ActorLocomotion()->RotateDirection(isShooter && settings.RangeJobReverseFlickDirection ? -direction : direction);
  if (actor.Targeter()) actor.Targeter()->Targeting();
  // A shooter has turned only to learn where he is to go.
  if (isShooter) {
    animation.SetMoveDirection(place.Euler());
    place.SetEuler(animation.RotateDirection());
  }

  // This rush comes from the flick and neither asks for nor starts the cool time of
  // TakesAttackMove.
  if (settings.FlickAttackMoveOnZeroState && animation.CombinationState() == 0)
    Play(AnimationName::AttackMove);
  else
    animation.StartFlickAttack();
  canNextAction = false;
}

// --- Dodging ---

void ActorDodgeState::OnEnter(const ITransitionArgument& argument) {
  if (const auto* dodge = std::get_if<DodgeTransitionArgument>(&argument)) actor.ActorLocomotion()->RotateDirection(dodge->Direction);
  Begin(AnimationName::Dodge);
}

// --- Skills ---

void ActorActiveSkillState::OnEnter(const ITransitionArgument& argument) {
  const auto* cast = std::get_if<ActiveSkillTransitionArgument>(&argument);
  const bool hasSlot = cast && cast->Index >= 1 && cast->Index <= ActiveSkillSlotCount;
  const Battle::ActiveSkillPtr skill = hasSlot ? actor.Skill()->GetActiveSkill(cast->SkillId) : nullptr;
  // Leaves before isCasting is set, so OnExit announces no end for a cast that never started.
  if (!skill) {
    Engine::Log::Warn("{0} was asked for the skill {1}, which is not one of his", Status().Name(), cast ? cast->SkillId : 0);
    return ToMoveState();
  }

  isCasting = true;
  actor.Skill()->ResetCoolTime(cast->SkillId);
  if (actor.IsPlayerCharacter()) {
    // The status is kept so that OnExit restarts the same fever that is stopped here; for other
    // actors it stays null.
    pausedFever = actor.Status();
    pausedFever->FeverTimeScale()->SetRawValue(0);
    if (const auto button = Battle::BattleAdjusters::Instance()->ActiveSkillButtonEffectSetting; button && button->PressedSetting().se)
      Media::Play(button->PressedSetting().se->cueSheetName, button->PressedSetting().se->cueName);
  }
  Begin(CharacterAnimation::GetActiveSkillStartName(cast->Index));
  // The callback outlives this call and its argument, so it copies the index and holds the skill
  // by its shared pointer. A one-shot goes back to moving after the start clip; otherwise a loop
  // of LoopDuration seconds and an end clip follow.
  AfterAnimation([this, skill, index = cast->Index] {
    if (skill->AnimationType == Battle::ActiveSkillAnimationType::OneShot)
      ToMoveState();
    else
      InvokeLoopAnimation(skill->LoopDuration, index);
  });
  actor.Publish<Events::Battle::StartActiveSkill>(cast->SkillId, cast->Index);
}

void ActorActiveSkillState::InvokeLoopAnimation(float duration, int index) {
  Play(CharacterAnimation::GetActiveSkillLoopName(index));
  TimeManagements::VirtualTimeScaleSchedulers::Actors()
      .Schedule(Seconds(duration), [this, index] { InvokeEndAnimation(index); })
      .AddTo(duringStateActions);
}

void ActorActiveSkillState::InvokeEndAnimation(int index) {
  Play(CharacterAnimation::GetActiveSkillEndName(index));
  AfterAnimation([this] { ToMoveState(); });
}

void ActorActiveSkillState::ToMoveState() const { actor.ForceTransition(TransitionEventType::Move); }

void ActorActiveSkillState::OnExit() {
  ActorState::OnExit();
  // Each exchange clears its mark, so a second exit neither sets the fever again nor announces
  // another end.
  if (pausedFever) std::exchange(pausedFever, nullptr)->FeverTimeScale()->SetRawValue(1);
  if (std::exchange(isCasting, false)) actor.Publish<Events::Battle::EndActiveSkill>();
}

}  // namespace Radez::QV::ActorControllers::State
