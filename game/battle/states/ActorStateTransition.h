#pragma once
#include "game/battle/states/Transitions.h"

namespace Radez::QV::ActorControllers::State {

// For whom a way of the table is open.
class TransitionCondition : public Engine::Asset {
public:
  virtual bool Condition(const ActorStateMachine& stateMachine) const = 0;
};

class IsAlly : public TransitionCondition {
public:
  bool Condition(const ActorStateMachine& stateMachine) const override;
};

struct NextTransition {
  FIELDS(NextTransition, (TransitionEventType, EventType), (bool, AutoTransition),  // the actor's action messages ask for it by themselves
         (Ref<TransitionCondition>, condition))
};

// A state, and those that may be asked for from it. Of two that are asked for in one frame the later in the list wins.
struct Transition {
  FIELDS(Transition, (TransitionEventType, EventType), (std::vector<NextTransition>, NextTransitions))
};

// What may follow what, for all actors. A state without a row cannot be entered, not even by force.
class ActorStateTransition : public Engine::Asset {
public:
  FIELDS(ActorStateTransition, (std::vector<Transition>, transitions))

  const Transition* Get(TransitionEventType type) const;
  const NextTransition* GetNextTransition(TransitionEventType active, TransitionEventType next) const;
  bool CanTransition(const ActorStateMachine& stateMachine, TransitionEventType active, TransitionEventType next) const;
  int GetPriority(TransitionEventType active, TransitionEventType next) const;  // -1 when it is not listed
};

}  // namespace Radez::QV::ActorControllers::State
