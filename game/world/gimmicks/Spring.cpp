/*
 * Throws a hero who steps on a pad through the air to a target. The step is noticed only by the
 * hero's own player, who calls all players, and each of them then plays the whole flight: the pad
 * lifts him, Throw leads him along a parabola, and OnActorExit gives him back to his normal
 * movement. The pad meanwhile sinks and is freed by ResetGimmick. Both parts run on the gimmick's
 * own time, so slowing the spring slows the flight.
 */
#include "game/world/gimmicks/Spring.h"

#include "engine/navigation/NavAgent.h"
#include "engine/physics/Physics.h"
#include "game/battle/actors/Actor.h"
#include "game/battle/actors/ActorActions.h"
#include "game/battle/actors/ActorCalls.h"
#include "game/battle/actors/ActorStateMachine.h"
#include "game/battle/actors/ActorSynchronizer.h"
#include "game/battle/actors/HitMessages.h"
#include "game/battle/animation/CharacterAnimation.h"
#include "game/battle/motion/ActorLocomotion.h"
#include "game/battle/motion/CharacterLocomotion.h"
#include "game/battle/runtime/BattleAdjusters.h"
#include "game/battle/runtime/Environment.h"
#include "game/battle/status/ActorStatus.h"
#include "game/foundation/events/Battle.h"
#include "game/foundation/maths/MathUtility.h"
#include "game/foundation/objects/Layers.h"
#include "game/world/ai/ActorSpawnSettings.h"
#include "game/world/maps/MapCheck.h"

namespace Radez::QV::Maps::Gimmicks {

REGISTER(GimmickBehaviorTarget)
REGISTER(GimmickBehaviorSpring)

namespace {

using ActorControllers::State::TransitionEventType;

// Another player's hero is led along the ground by an agent, which would pull him out of the air.
void SetAgentEnabled(const Actor& actor, bool isEnabled) {
  if (const Ref<Engine::NavAgent>& agent = actor.ActorSynchronizer()->Agent(); agent && !actor.IsMine()) agent->SetEnabled(isEnabled);
}

// His own player tells the room, and then everybody plays the same flight.
void SyncGimmickSpringRPC(Actor& actor, std::int32_t gimmickId) {
  // An id that finds no spring here is dropped, and this player does not see the flight.
  if (const auto spring = GimmickBuilder::Find<GimmickBehaviorSpring>(gimmickId)) spring->OnActorEnter(&actor);
}

}  // namespace

ACTOR_ANSWERS(Owner, SyncGimmickSpringRPC)

vec3 GimmickBehaviorSpring::Gravity() const { return Engine::Physics::Gravity * gravityScale; }

void GimmickBehaviorSpring::OnCreated() {
  GimmickBehavior::OnCreated();
  // The pad's place at rest. Lifts are added to it and not to the current position, so they do not
  // pile up over many bounces.
  bounceBeginPos = Position();
  sound.Initialize();
}

void GimmickBehaviorSpring::OnMapStart() {
  if (!target) return Engine::Log::Warn("The spring {} has no target, and throws nobody", ID());
  // Who steps on it right behind another waits there until it is at rest.
  Engine::Merge(WhenTriggerEnter(), WhenTriggerStay())
      .Subscribe([this](const Ref<Engine::Collider>& other) { OnStepped(other->Host()); })
      .AddTo(this);
}

void GimmickBehaviorSpring::Check(MapCheck& check) {
  GimmickBehavior::Check(check);
  if (!target) check.Report("it has no target");
}

void GimmickBehaviorSpring::OnStepped(const Ref<SceneObject>& object) {
  if (isBouncing || !target || !Layers::IsAlly(object)) return;
  const Ref<Actor> actor = Battle::Environment::Instance().GetActor(object);
  if (!actor || !actor->IsMine() || !actor->IsSetUp()) return;
  const TransitionEventType state = actor->StateMachine()->ActiveTransitionType();
  // A hero in another state, such as Down, is not taken. Spring is allowed so that one spring can
  // pass him on to the next. Nothing is started here: the call goes to all, the caller included,
  // and OnActorEnter begins the flight.
  if (state == TransitionEventType::Move || state == TransitionEventType::Fall || state == TransitionEventType::Spring)
    actor->View()->Call("SyncGimmickSpringRPC", Engine::RpcTarget::All, ID());
}

void GimmickBehaviorSpring::OnActorEnter(const Ref<Actor>& actor) {
  if (!target || !actor->IsSetUp()) return;
  actor->Status()->SetInvincible(true);  // until he runs again
  Battle::ActorActions::OnSpring(actor);
  actor->RequestTransition(TransitionEventType::Spring);
  actor->CharacterLocomotion()->SetObstacleCheckLayer(actor->ActorLocomotion()->CheckLayerAdjusters().SpringObstacle());
  SetAgentEnabled(*actor, false);
  // From here the flight sets his position itself, and gravity would pull against it. The layers,
  // the agent and the gravity changed here are put back in OnActorExit.
  actor->CharacterLocomotion()->Physics()->SetGravityScale(0);
  BounceUp(actor);
}

void GimmickBehaviorSpring::OnActorExit(const Ref<Actor>& actor) {
  actor->CharacterLocomotion()->SetObstacleCheckLayer(actor->ActorLocomotion()->CheckLayerAdjusters().MoveObstacle());
  SetAgentEnabled(*actor, true);
  actor->CharacterLocomotion()->Physics()->SetGravityScale(Battle::BattleAdjusters::Instance()->ActorSpawnSettings->DefaultGravityScale());
  // Forced, because the flight is over whatever state he is in. A hero who is no longer available
  // goes down instead of back to his default.
  actor->ForceTransition(actor->Status()->IsAvailable() ? actor->CharacterAnimation()->DefaultType() : TransitionEventType::Down);
}

void GimmickBehaviorSpring::BounceUp(const Ref<Actor>& actor) {
  // A pad that is still on its way for somebody else does not start again.
  const bool movesPad = !std::exchange(isBouncing, true);
  const auto liftPad = [this, movesPad](vec3 lift) {
    if (movesPad) Transform()->SetPosition(bounceBeginPos + lift);
  };
  sound.Play(*this);
  // The end of the rise, not its last value, starts the throw and the way down. The hero may have
  // gone by then; the pad must still come down, or isBouncing would stay set and OnStepped would
  // turn everybody away.
  DoBounce(bounceUpDuration, bounceUpCurve)
      .Subscribe(
          [liftPad, actor, begin = actor->Transform()->Position()](vec3 lift) {
            liftPad(lift);
            if (actor) actor->Transform()->SetPosition(begin + lift);
          },
          Engine::IgnoreErrors,
          [this, liftPad, actor] {
            if (actor) Throw(actor);
            DoBounce(bounceDownDuration, bounceDownCurve).Subscribe(liftPad, Engine::IgnoreErrors, [this] { ResetGimmick(); }).AddTo(this);
          })
      .AddTo(this);
}

void GimmickBehaviorSpring::Throw(const Ref<Actor>& actor) {
  // On a slope or a wall he lands before the target, not in it.
  const vec3 up = target->Transform()->Up();
  // Up to about 25 degrees from upright the target itself is the landing place. Beyond that he is
  // kept off the surface by his radius and 0.1: with a radius of 0.4, a wall's target is reached
  // 0.5 in front of it.
  const vec3 offset = up.y > 0.9f ? vec3(0) : up * (actor->CharacterLocomotion()->HorizontalRadius() + 0.1f);
  const PolynomialV3 parabola = MathUtility::GetParabola(actor->Transform()->Position(), target->Position() + offset, duration, Gravity());
  actor->Publish<ActorControllers::ChangeAnimation>(AnimationName::JumpUp);
  // A hero who went down during the lift keeps that state, though he still flies to the target.
  if (actor->StateMachine()->ActiveTransitionType() != TransitionEventType::Down) actor->RequestTransition(TransitionEventType::Spring);

  // When another spring takes him over, this flight ends without reaching First's condition.
  // OnActorExit is then not called, and he stays without gravity and agent for the flight that
  // follows.
  Clock()
      .TakeUntil(actor->Receive<Events::Battle::Spring>())  // the next spring takes him over
      .Do([actor, parabola, end = duration, isJumpDown = false](float time) mutable {
        // The last frame mostly overshoots, so time is held at the end: with a duration of 1, a
        // time of 1.02 still gives the place at 1.
        const vec3 place = parabola.Evaluate(std::min(time, end));
        // Compared before he is moved, so this is the first frame that no longer climbs. The flag
        // lets the change of animation happen once in a flight.
        if (place.y <= actor->Transform()->Position().y && !std::exchange(isJumpDown, true))
          actor->Publish<ActorControllers::ChangeAnimation>(AnimationName::JumpTop);
        actor->Transform()->SetPosition(place);
      })
      .First([this](float time) { return time >= duration; })
      .Subscribe([this, actor] { OnActorExit(actor); })
      .AddTo(this)
      .AddTo(actor);
}

void GimmickBehaviorSpring::ResetGimmick() {
  // The last step of the way down usually falls a little short, so the pad is set exactly to its
  // place before the next hero may use it.
  Transform()->SetPosition(bounceBeginPos);
  isBouncing = false;
}

Observable<float> GimmickBehaviorSpring::Clock() {
  // Each subscription adds up its own time from zero, so the bounces and flights of several heroes
  // do not disturb each other.
  return Engine::EveryFrame().Scan(0.0f, [this](float time, Unit) { return time + TimeScheduler().DeltaTime(); });
}

Observable<vec3> GimmickBehaviorSpring::DoBounce(float length, const Engine::Curve& curve) {
  // A time past the length ends the bounce without a value. With a length of 0.5 and frames of 0.2
  // the curve is read at 0.4 and 0.8, and never at 1. The curve is held by reference, so it must
  // outlive the bounce.
  return Clock().TakeWhile([length](float time) { return time <= length; }).Select([this, length, &curve](float time) {
    // The curve gives the share of fullHeight: 0.5 with a height of 2 lifts by 1. The curve for
    // the way down must therefore fall from 1 to 0.
    return Engine::Lerp(vec3(0), Engine::Axis::Up * fullHeight, curve.Evaluate(length > 0 ? time / length : 1));
  });
}

}  // namespace Radez::QV::Maps::Gimmicks
