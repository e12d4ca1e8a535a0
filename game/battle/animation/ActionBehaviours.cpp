/*
 * Carries out what a clip's events ask of the actor: moving, turning, choosing a target, and
 * raising or dropping protective flags. The behaviours are shared by all who play the clip, so
 * whatever lasts longer than the call lives in timers and callbacks that hold their own copies of
 * actor and parameters. Those timers are tied to the actor, and a Move also to a slot in the
 * bridge.
 */
#include "game/battle/animation/ActionBehaviours.h"

#include "engine/maths/Vectors.h"
#include "game/battle/actors/Actor.h"
#include "game/battle/actors/ActorMessages.h"
#include "game/battle/actors/ActorSynchronizer.h"
#include "game/battle/actors/BattleExtensions.h"
#include "game/battle/actors/HitMessages.h"
#include "game/battle/animation/AnimationEventBridge.h"
#include "game/battle/animation/CharacterAnimation.h"
#include "game/battle/motion/ActorLocomotion.h"
#include "game/battle/motion/CharacterLocomotion.h"
#include "game/battle/status/ActorStatus.h"

namespace Radez::QV::Animations::Behaviours {

REGISTER(Move)
REGISTER(RotateWhile)
REGISTER(Retarget)
REGISTER(Recovery)
REGISTER(ReceivePrecedeInput)
REGISTER(StartInvincible)
REGISTER(EndInvincible)
REGISTER(SuperArmor)
REGISTER(EndBlackOut)

namespace {

using ActorControllers::ChangeAnimation;

// One run of a Move, a step each frame.
struct Lunge {
  using FrontType = Move::MoveParameter::FrontType;

  // Called with the full duration and the time gone by since the start; the direction may be
  // renewed at each step.
  void operator()(float duration, float elapsed) {
    Engine::Transform& place = *actor->Transform();
    if (parameter.Front == FrontType::Direction) direction = place.Forward();
    if (const Ref<Targeting::ITargetable> target = actor->CurrentTarget()) {
      if (parameter.Front == FrontType::Target) {
        // Turning comes first, because the offset is then read relative to the new facing. With a
        // backward offset the actor thus retreats while he looks at his target.
        actor->ActorLocomotion()->RotateDirection(target->Transform()->Position() - place.Position());
        direction = place.DirectionToWorld(offset);
      }
      // What is held back here is made up for when the target gives way.
      if (!parameter.HasPenetratable && ExtensionMethods::GapTo(place, *target) <= parameter.StopDistance) return;
    }
    // Elapsed time is capped, so a late last frame cannot carry the move past its end.
    const float share = Engine::Evaluate(parameter.Easing, std::min(elapsed, duration), duration);
    // Moves by the share gained since the last step. With linear easing, 0.5 seconds and an offset
    // of length 4, going from 0.1 to 0.2 seconds raises the share from 0.2 to 0.4 and moves 0.8.
    // An easing that runs back still moves forwards, as the difference is taken without its sign.
    actor->CharacterLocomotion()->Move(Engine::Normalized(direction) * glm::length(offset) * std::abs(share - std::exchange(done, share)));
  }

  Ref<Actor> actor;
  Move::MoveParameter parameter;
  vec3 offset, direction;
  float done = 0;
};

}  // namespace

void Move::Execute(AnimationEventBridge& bridge) const {
  const Ref<Actor>& actor = bridge.Actor();
  const CharacterAnimation& animation = *actor->CharacterAnimation();
  Engine::Transform& place = *actor->Transform();

  // A shooter goes where he was flicked, and goes on facing what he faced.
  const bool isStrafing = ExtensionMethods::IsRangeJob(actor->Status()->Job()) && IsFlickAttack(animation.CurrentAnimation());
  // The parameter's second number becomes depth; height stays 0.
  const vec3 offset(Parameter.OffsetOnPlane.x, 0, Parameter.OffsetOnPlane.y);
  const vec3 direction = (isStrafing ? Engine::FromEuler(animation.MoveDirection()) : place.Rotation()) * offset;
  if (isStrafing)
    place.SetEuler(animation.RotateDirection());
  else if (Parameter.Front == MoveParameter::FrontType::Direction)
    actor->ActorLocomotion()->RotateDirection(direction);

  auto run = Engine::Timer(Seconds(Duration), Lunge{actor, Parameter, offset, direction}, &actor->TimeScheduler());
  // Any change of animation ends the run, even to another attack, unless it is unstoppable.
  if (!Parameter.HasUnstoppable) run = run.TakeUntil(actor->Receive<ChangeAnimation>());
  // The slot holds one run, so a later Move ends even an unstoppable one.
  run.Subscribe().AddTo(bridge.CurrentMove()).AddTo(actor);
}

void RotateWhile::Execute(AnimationEventBridge& bridge) const {
  const Ref<Actor>& actor = bridge.Actor();
  actor->Publish<Events::Battle::StartRotation>(Parameter.DegreePerSecond, Parameter.AngleEpsilon);

  // The target is asked for at every step, so the turn follows a change of target and pauses while
  // there is none.
  const auto turn = [actor, parameter = Parameter](float, float) {
    if (const Ref<Targeting::ITargetable> target = actor->CurrentTarget())
      actor->ActorLocomotion()->RotateTo(target->Transform()->Position(), parameter.DegreePerSecond * actor->DeltaTime(),
                                         parameter.AngleEpsilon);
  };
  // Shared, so that both subscriptions below follow one timer and the actor is not turned twice in
  // a step.
  const auto turning = Engine::Timer(Seconds(Duration), turn, &actor->TimeScheduler()).Share();
  turning.Subscribe().AddTo(actor);
  // Only this second subscription is cut off, by a change to something other than an attack or by
  // a transition; the turning above runs its full time.
  turning
      .TakeUntil(actor->Receive<ChangeAnimation>().Where([](const ChangeAnimation& change) { return !IsAttack(change.NextAnimation()); }))
      .TakeUntil(actor->Receive<Events::ActorControllers::State::TransitionEvent>())
      .Subscribe([actor] { actor->Publish<Events::Battle::EndRotation>(); })
      .AddTo(actor);
}

void Retarget::Execute(AnimationEventBridge& bridge) const {
  const Actor& actor = *bridge.Actor();
  // Must come before CurrentTarget is read, or the actor would face his former target.
  actor.Publish<Events::Battle::Targeting>();
  if (const Ref<Targeting::ITargetable> target = actor.CurrentTarget(); target && Parameter.LookAt)
    actor.ActorLocomotion()->RotateDirection(target->Transform()->Position() - actor.Transform()->Position());
  if (actor.IsMine()) actor.ActorSynchronizer()->SyncRotationForce();
}

void Recovery::Execute(AnimationEventBridge& bridge) const {
  const AnimationName playing = bridge.Actor()->CurrentAnimation();
  if (!IsFlickAttack(playing) && !IsActiveSkill(playing)) bridge.Actor()->Publish<Events::Battle::RecoveryCombination>();
}

void ReceivePrecedeInput::Execute(AnimationEventBridge& bridge) const { bridge.Actor()->Publish<Events::Battle::ReceivePrecedeInput>(); }

// A flag without a timer, unlike SuperArmor: it stays until something clears it, as EndInvincible
// does. HitReceiver::OnHit reads it to refuse blows meant for opponents.
void StartInvincible::Execute(AnimationEventBridge& bridge) const { bridge.Actor()->Status()->SetInvincible(true); }

void EndInvincible::Execute(AnimationEventBridge& bridge) const { bridge.Actor()->Status()->SetInvincible(false); }

void SuperArmor::Execute(AnimationEventBridge& bridge) const {
  const Battle::ActorStatusPtr& status = bridge.Actor()->Status();
  status->SetSuperArmor(true);
  // Given no scheduler of the actor, unlike the timer of Move. Armour of 2 seconds begun at 0 and
  // of 3 seconds begun at 1 both end at 2, since the flag keeps no count.
  Engine::Timer(Seconds(Duration)).Subscribe([status] { status->SetSuperArmor(false); }).AddTo(bridge.Actor());
}

void EndBlackOut::Execute(AnimationEventBridge&) const { Events::Battle::EndBlackOut::Get().PublishScene(); }

}  // namespace Radez::QV::Animations::Behaviours
