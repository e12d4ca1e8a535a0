/*
 * Shows what blows, falls and springs do to an actor. Waits that belong to one visit are kept in
 * duringStateActions and end with it. The departure of a beaten enemy is kept in an exitTimer
 * instead, which leaving the state does not clear, so it runs on through whatever state comes
 * next. The smash and the fall also look at the body each frame, since no clip tells when the
 * ground is reached.
 */
#include "game/battle/states/ReactionStates.h"

#include "game/battle/actors/Actor.h"
#include "game/battle/actors/ActorMessages.h"
#include "game/battle/actors/HitMessages.h"
#include "game/battle/animation/CharacterAnimation.h"
#include "game/battle/effects/EffectSpawner.h"
#include "game/battle/hits/MechanicsTuning.h"
#include "game/battle/motion/ActorLocomotion.h"
#include "game/battle/motion/CharacterLocomotion.h"
#include "game/battle/runtime/BattleAdjusters.h"
#include "game/battle/runtime/Environment.h"
#include "game/battle/runtime/Party.h"
#include "game/battle/status/ActorStatus.h"
#include "game/battle/status/ActorStatusModifier.h"
#include "game/foundation/objects/PoolableEffect.h"
#include "game/ui/media/SoundNames.h"

namespace Radez::QV::ActorControllers::State {
namespace {

using TimeManagements::VirtualTimeScaleSchedulers;
namespace Voices = Media::CueNames::Battle;

const Battle::Adjusters::DamageReaction& DamageReaction() { return *Battle::BattleAdjusters::Instance()->DamageReaction; }

// Shows nothing when no effect can be had. The scale is written even when it is 1, because a
// pooled object may still have that of its last use. The timer gives the effect back, so the
// caller keeps nothing.
void ShowEffect(Battle::EffectType type, vec3 position, vec3 forward, Seconds time, float size = 1) {
  const Ref<ObjectPooling::PoolableEffect> effect = Battle::EffectSpawner::InstantiateEffect(type);
  if (!effect) return;
  effect->Transform()->SetPosition(position);
  effect->Transform()->SetForward(forward);
  effect->Transform()->SetLocalScale(vec3(size));
  effect->ReturnByTimer(time);
}

}  // namespace

void ActorDamageState::OnEnter(const ITransitionArgument&) { Begin(AnimationName::DamageStart); }

// --- Down ---

void ActorDownState::OnEnter(const ITransitionArgument&) {
  // The counterpart of StartDownEnd in GetUp: the request to rise is taken back before the new
  // fall begins.
  actor.CharacterAnimation()->ResetDownEnd();
  Begin(AnimationName::DownStart);
  if (actor.IsAlly()) {
    Status().SetInvincible(true);
    const Battle::PartyPtr& party = Battle::Environment::Instance().MyParty();
    actor.PlayCv(party && party->IsAllDead() ? Voices::AllDeadCv : Voices::DownCv);
  }

  // Above 0 only for a beaten enemy whose rank has an exit duration. Allies, living enemies and
  // ranks with 0 go on to the lying time below.
  const float exitTime = actor.IsAlly() || Status().IsAlive() ? 0 : DamageReaction().GetExitDuration(Status().EnemyRank());
  if (exitTime > 0) {
    // The timer of an earlier visit is still running. With an exit duration of 3 seconds, an enemy
    // felled again after 2 leaves 1 second later.
    if (!exitTimer.IsEmpty()) return;
    // An enemy who is smashed where he lies leaves by that way.
    Engine::Timer(Seconds(exitTime), &VirtualTimeScaleSchedulers::Actors())
        .TakeUntil(actor.Receive<ChangeAnimation>().Where([](const ChangeAnimation& change) { return IsSmash(change.NextAnimation()); }))
        .Subscribe([this] { actor.RaiseExit(); })
        .AddTo(exitTimer);
    return;
  }
  // Availability is read twice: now for how long he lies, and again when that time is over for
  // what follows. A helper whose time runs out while he lies thus leaves instead of rising.
  // Because the wait belongs to the visit, a change to another state cancels it.
  const Seconds lying(DamageReaction().GetDownLoopDuration(actor.IsAlly(), Status().IsAvailable()));
  VirtualTimeScaleSchedulers::Actors()
      .Schedule(lying, [this] { Status().IsAvailable() ? GetUp()
                                : actor.IsAlly()       ? actor.PublishExit(true)
                                                       : actor.RaiseExit(); })
      .AddTo(duringStateActions);
}

// Only asks the animator to rise; the state ends later, when the rising clip has run through.
void ActorDownState::GetUp() {
  actor.CharacterAnimation()->StartDownEnd();
  if (actor.IsAlly()) actor.PlayCv(Voices::DownEndCv);
  // The actor may still be falling over, and the end of that is not the end that is meant; felled again as he rose, he may be up already.
  actor.CharacterAnimation()
      ->CachedAnimator()
      ->WhenStateUpdate()
      .First([](const Engine::AnimatorStateEvent& update) {
        return update.State.Is(ToStateNameHash(AnimationName::DownEnd)) && update.State.Time >= 1;
      })
      .Subscribe([this] {
        // Lifted before leaving, so that a next state which sets it on entering keeps it.
        Status().SetInvincible(false);
        Exit();
      })
      .AddTo(duringStateActions);
}

// --- Smashed ---

void ActorSmashState::OnEnter(const ITransitionArgument& argument) {
  // Entered without a smash argument, the state takes the scale Smash1.
  const auto* smash = std::get_if<SmashTransitionArgument>(&argument);
  const Battle::SmashScale scale = smash ? smash->SmashScale : Battle::SmashScale::Smash1;
  Play(AnimationName::KnockUpStart);
  actor.ActorLocomotion()->FollowSmash(scale);
  Events::Battle::Smashed().Set(&actor, scale).PublishScene();

  // Smash3 is ended by the timer and not by the ground. Set on each entry, as the object is
  // reused. A timer that is already running is kept, so a second great smash does not put off the
  // exit.
  awaitsLanding = scale != Battle::SmashScale::Smash3;
  if (!awaitsLanding && exitTimer.IsEmpty())
    VirtualTimeScaleSchedulers::Root()
        .Schedule(Seconds(DamageReaction().SmashToExitDuration), [this] { ExitToLargeSmash(); })
        .AddTo(exitTimer);

  // Only the first wall of a visit shows the effect, however often he strikes one.
  actor.CharacterLocomotion()
      ->ObstacleHit()
      .First()
      .Subscribe([](const Engine::Hit& wall) { ShowEffect(Battle::EffectType::WallHit, wall.Point, wall.Normal, 2s); })
      .AddTo(duringStateActions);
}

void ActorSmashState::OnUpdate() {
  Battle::CharacterLocomotion& body = *actor.CharacterLocomotion();
  // Being on the ground is not enough, for he still stands there when the throw begins. With an
  // upward speed of 5 nothing happens; once it is 0 or less and he touches the ground, he lands.
  if (awaitsLanding && body.Physics()->TotalVelocity().y <= 0 && body.IsGrounded().Value()) OnLanding();
}

void ActorSmashState::OnLanding() {
  // Cleared first, or OnUpdate would begin the landing anew each frame that he lies there. Two
  // clips follow, and only the end of the second leaves the state.
  awaitsLanding = false;
  Play(AnimationName::KnockUpEnd);
  AfterAnimation([this] {
    Play(AnimationName::DownEnd);
    ExitAfterAnimation();
  });
}

// A collider 3.4 high gives an effect of size 2; one of 0.85 would give 0.5 and is raised to 1.
void ActorSmashState::ExitToLargeSmash() {
  // As large as the enemy is: a boss goes with a bang.
  const float size = std::max(actor.ColliderSize().y / 1.7f, 1.0f);
  ShowEffect(Battle::EffectType::LargeSmashExit, actor.Transform()->Position(), Engine::Axis::Forward, 3s, size);
  actor.RaiseExit();
}

// --- Falling ---

void ActorFallState::OnEnter(const ITransitionArgument&) {
  Status().SetInvincible(true);
  Begin(AnimationName::JumpDown);
  // Taken on entry, so that the first frame is not compared with the height at which an earlier
  // fall ended.
  lastHeight = actor.Transform()->Position().y;
  fallingFor = hangingFor = 0;
}

void ActorFallState::OnUpdate() {
  // Asked before the clocks run, so an actor who has landed is not fetched back in that same
  // frame.
  if (actor.CharacterLocomotion()->IsGrounded().Value()) return actor.RequestTransition(TransitionEventType::Move);

  const float seconds = VirtualTimeScaleSchedulers::Root().DeltaTime(), height = actor.Transform()->Position().y;
  fallingFor += seconds;
  // The exchange stores the new height and yields the old one. From 5 to 5.0005 counts as hanging
  // and adds the frame's time; from 5 to 4.9 sets the clock back to 0. A rise counts as movement
  // just as a drop does.
  hangingFor = std::abs(height - std::exchange(lastHeight, height)) <= 0.001f ? hangingFor + seconds : 0;

  const auto& limits = *Battle::BattleAdjusters::Instance()->WarpUndefinedPositionAdjuster;
  // When both limits are passed in one frame, hanging is the reason that is given.
  const bool isHanging = hangingFor >= limits.NotUpdateYFallDuration;
  if (!isHanging && fallingFor < limits.TooManyTimeFallDuration) return;
  // Both clocks start again with the warp, so an actor who is still without ground afterwards has
  // the full time before the next one.
  fallingFor = hangingFor = 0;
  actor.WarpFromUndefinedPosition(isHanging ? UndefinedPositionException::FallStateNotUpdateY
                                            : UndefinedPositionException::FallStateTooManyTime);
}

// --- From a spring ---

void ActorSpringState::OnEnter(const ITransitionArgument&) {
  Status().SetInvincible(true);
  // Whether he can move is asked for each message, so an ailment that comes in mid-air stops the
  // turning at once. The body is only rotated here, never pushed.
  actor.Receive<Events::Battle::Move>()
      .Where([this] { return Status().StatusModifier().CanMove(); })
      .Subscribe([this](const auto& move) { actor.ActorLocomotion()->RotateDirection(move.Forward()); })
      .AddTo(duringStateActions);
}

}  // namespace Radez::QV::ActorControllers::State
