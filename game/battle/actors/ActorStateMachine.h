#pragma once
#include "game/battle/states/Transitions.h"

namespace Radez::QV::ActorControllers::State {

// What an actor is doing. Nobody switches its states: one asks (`Actor::RequestTransition`) or insists (`Actor::ForceTransition`), and
// once a frame the machine carries out the weightiest wish. It runs on the client that owns the actor; elsewhere it waits in case the
// actor is handed over.
class ActorStateMachine {
public:
  ActorStateMachine(QV::Actor& actor, Ref<ActorStateTransition> transition, TransitionEventType initial = TransitionEventType::Move);
  ~ActorStateMachine();

  QV::Actor& Actor() const { return actor; }
  bool IsRunning() const { return activeState != nullptr; }
  TransitionEventType ActiveTransitionType() const { return activeType; }

  // What the table says of a wish in the present state.
  bool CanTransition(TransitionEventType next) const;
  int GetPriority(TransitionEventType next) const;

private:
  // The wish that is carried out at the next frame.
  struct TransitionBuffer {
    TransitionEventType EventType;
    int Priority = 0;
    ITransitionArgument Argument;
    bool IsForce = false;
  };

  void Setup(TransitionEventType initial);
  void Update();
  bool HasState(TransitionEventType type) const;
  void ChangeRequest(TransitionEventType type, const ITransitionArgument& argument);
  void ChangeForce(TransitionEventType type, const ITransitionArgument& argument);
  void Change(TransitionEventType type, const ITransitionArgument& argument);
  void RelieveLate();
  void ConvertActions();
  bool IsAutomatic(TransitionEventType next) const;

  QV::Actor& actor;
  Ref<ActorStateTransition> transition;
  std::array<std::unique_ptr<ActorState>, TransitionEventTypeCount> states;
  ActorState* activeState = nullptr;
  TransitionEventType activeType = TransitionEventType::Move;
  std::optional<TransitionBuffer> transitionBuffer;
  Battle::PartyMemberPtr calledMember;  // who was called in, and could not come yet
  Subscriptions subscriptions;
};

}  // namespace Radez::QV::ActorControllers::State
