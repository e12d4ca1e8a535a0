/*
 * Runs an actor's states on the client that owns him. His action messages become wishes, the
 * transition table judges them, and the best one waits in a buffer of one place until the next
 * frame's Update carries it out. Forced changes use the same buffer but skip the table. A call for
 * another hero is remembered apart, so that it can be answered once the present motion is over.
 */
#include "game/battle/actors/ActorStateMachine.h"

#include "game/battle/actors/Actor.h"
#include "game/battle/actors/ActorActions.h"
#include "game/battle/actors/ActorMessages.h"
#include "game/battle/hits/MechanicsTuning.h"
#include "game/battle/runtime/BattleAdjusters.h"
#include "game/battle/runtime/Environment.h"
#include "game/battle/runtime/Party.h"
#include "game/battle/states/ActorState.h"
#include "game/battle/states/ActorStateTransition.h"
#include "game/battle/status/ActorStatus.h"

namespace Radez::QV::ActorControllers::State {

namespace Messages = Events::ActorControllers::State;

// On other clients there is no active state and nothing is subscribed but the watch for a change
// of owner. Setup then runs once, in the first frame in which the actor is ours.
ActorStateMachine::ActorStateMachine(QV::Actor& actor, Ref<ActorStateTransition> transition, TransitionEventType initial)
    : actor(actor), transition(transition) {
  if (actor.IsMine()) {
    Setup(initial);
    return;
  }
  // An enemy that is taken over may be beaten already, and must still find his way out.
  actor.EveryFrame()
      .First([&actor] { return actor.IsMine(); })
      .Subscribe([this, initial] { Setup(this->actor.IsAlive() ? initial : TransitionEventType::Down); })
      .AddTo(subscriptions);
}

ActorStateMachine::~ActorStateMachine() = default;

void ActorStateMachine::Setup(TransitionEventType initial) {
  // States are kept by their type's number. A row for which no state can be created leaves its
  // place empty, and HasState reports that.
  for (const Transition& row : transition->transitions)
    if (auto state = ActorState::Create(row.EventType, actor)) states[static_cast<std::size_t>(row.EventType)] = std::move(state);
  // Change uses the state without a test, so a table without the first one must fail here.
  if (!HasState(initial)) throw std::runtime_error("the actors' table of states has no row for the first state");

  actor.Receive<Messages::TransitionEvent>()
      .Subscribe([this](const auto& wish) { ChangeRequest(wish.EventType(), wish.Argument()); })
      .AddTo(subscriptions);
  actor.Receive<Messages::ForceTransition>()
      .Subscribe([this](const auto& order) { ChangeForce(order.EventType(), order.Argument()); })
      .AddTo(subscriptions);
  ConvertActions();
  actor.EveryFrame().Subscribe([this] { Update(); }).AddTo(subscriptions);
  // Entered after the subscriptions, so that a wish made in the first OnEnter is already heard.
  Change(initial, {});
}

void ActorStateMachine::Update() {
  // What the new state wishes as it is entered waits for the next frame.
  if (const auto wish = std::exchange(transitionBuffer, std::nullopt)) Change(wish->EventType, wish->Argument);
  activeState->OnUpdate();
}

bool ActorStateMachine::HasState(TransitionEventType type) const {
  const auto index = static_cast<std::size_t>(type);
  return index < states.size() && states[index];
}

bool ActorStateMachine::CanTransition(TransitionEventType next) const { return transition->CanTransition(*this, activeType, next); }

int ActorStateMachine::GetPriority(TransitionEventType next) const { return transition->GetPriority(activeType, next); }

void ActorStateMachine::ChangeRequest(TransitionEventType type, const ITransitionArgument& argument) {
  // The table may allow a way to a state that was never created, so both are asked.
  if (!CanTransition(type) || !HasState(type)) return;
  const int priority = GetPriority(type);
  // The first of two equal wishes stays: with priority 5 waiting, another 5 is dropped and a 7
  // takes its place. A forced change gives way to no wish.
  if (transitionBuffer && (transitionBuffer->IsForce || transitionBuffer->Priority >= priority)) return;
  transitionBuffer = {.EventType = type, .Priority = priority, .Argument = argument};
}

void ActorStateMachine::ChangeForce(TransitionEventType type, const ITransitionArgument& argument) {
  // A tick of poison or a later strike may fell the actor in the very frame in which his motion ends. That end must not undo the fall.
  if (type == TransitionEventType::Move && transitionBuffer && transitionBuffer->IsForce) return;
  // Cleared even if the forced state does not exist, so such an order still cancels the waiting
  // wish.
  transitionBuffer.reset();
  if (HasState(type)) transitionBuffer = {.EventType = type, .Argument = argument, .IsForce = true};
}

void ActorStateMachine::Change(TransitionEventType type, const ITransitionArgument& argument) {
  // There is nothing to leave on the very first change.
  if (activeState) activeState->OnExit();
  // The type is switched before the message goes out, so listeners who ask the machine already see
  // the new state.
  const TransitionEventType last = std::exchange(activeType, type);
  activeState = states[static_cast<std::size_t>(type)].get();
  actor.Publish<Messages::ActorStateChanged>(last, type);
  // Drops wishes made while the old state was being left, but comes before OnEnter, so that those
  // of the new state survive.
  transitionBuffer.reset();
  activeState->OnEnter(argument);
  // Entering either state settles the call. Any other keeps it until the actor is back in Move.
  if (type == TransitionEventType::MemberChange || type == TransitionEventType::Revive) calledMember = nullptr;
  if (type == TransitionEventType::Move && calledMember) RelieveLate();
}

// The called hero's button lit up under the finger: whatever the present one was in the middle of, he comes when that is over.
void ActorStateMachine::RelieveLate() {
  // Emptied first, because the message sent below stores the member anew. If the wish is refused
  // he is thus still remembered for the next return to Move; if he is unavailable or the map is
  // finished, the call is forgotten.
  const Battle::PartyMemberPtr member = std::exchange(calledMember, nullptr);
  if (member->Status()->IsAvailable() && !actor.IsMapFinished()) Battle::ActorActions::OnMemberChange(&actor, member);
}

bool ActorStateMachine::IsAutomatic(TransitionEventType next) const {
  // No row between the two states means not automatic.
  const NextTransition* way = transition->GetNextTransition(activeType, next);
  return way && way->AutoTransition;
}

// Makes wishes of the actor's action messages, wherever the table marks the way as automatic.
void ActorStateMachine::ConvertActions() {
  using enum TransitionEventType;
  const auto convert = [this](const auto& actions, TransitionEventType way, auto request) {
    // Asked anew for each message, against the state active at that moment.
    actions.Where([this, way] { return IsAutomatic(way); }).Subscribe(std::move(request)).AddTo(subscriptions);
  };
  convert(actor.Receive<Events::Battle::Attack>(), Attack, [this] { actor.RequestTransition(Attack, AttackTransitionArgument{}); });
  convert(actor.Receive<Events::Battle::Dodge>(), Dodge, [this](const Events::Battle::Dodge& flick) {
    const Battle::Adjusters::ActionSettings& settings = *Battle::BattleAdjusters::Instance()->ActionSettings;
    // Attack wins when both settings are on, and with neither the flick does nothing. Even the
    // flick attack passes the filter for Dodge, not the one for Attack.
    if (settings.FlickAttack)
      actor.RequestTransition(Attack, AttackTransitionArgument{.IsFlickAttack = true, .Direction = flick.Direction()});
    else if (settings.FlickDodge)
      actor.RequestTransition(Dodge, DodgeTransitionArgument{flick.Direction()});
  });
  convert(actor.Receive<Events::Battle::ActiveSkill>(), ActiveSkill, [this](const Events::Battle::ActiveSkill& cast) {
    // The argument takes the slot before the skill, the reverse of the message's order.
    actor.RequestTransition(ActiveSkill, ActiveSkillTransitionArgument{cast.Index(), cast.SkillId()});
  });
  // Stored without the filter, so a call in the middle of a motion is kept. A later call replaces
  // an earlier one.
  actor.Receive<Events::Battle::MemberChange>()
      .Subscribe([this](const auto& change) { calledMember = change.ChangeMember(); })
      .AddTo(subscriptions);
  convert(actor.Receive<Events::Battle::MemberChange>(), MemberChange, [this](const Events::Battle::MemberChange& change) {
    // The member to be relieved is read when the message comes. An actor without a party makes no
    // wish.
    if (const Battle::PartyPtr party = Battle::Environment::Instance().PartyOf(&actor))
      actor.RequestTransition(MemberChange, MemberChangeTransitionArgument{party->ActiveMember(), change.ChangeMember()});
  });
  convert(actor.Receive<Events::Battle::Spring>(), Spring, [this] { actor.RequestTransition(Spring); });
}

}  // namespace Radez::QV::ActorControllers::State
