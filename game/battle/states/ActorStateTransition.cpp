/*
 * Answers from the table which state may follow which, and which of two requests ranks higher. Get
 * finds the row of the active state, GetNextTransition the way within that row, and the two
 * questions below build on both. The searches run from the front, so of duplicate entries the
 * first counts. The pointers lead into the table's own vectors and hold only while those are not
 * changed.
 */
#include "game/battle/states/ActorStateTransition.h"

#include "game/battle/actors/Actor.h"
#include "game/battle/actors/ActorStateMachine.h"

namespace Radez::QV::ActorControllers::State {

REGISTER(ActorStateTransition)
REGISTER(IsAlly)

bool IsAlly::Condition(const ActorStateMachine& stateMachine) const { return stateMachine.Actor().IsAlly(); }

const Transition* ActorStateTransition::Get(TransitionEventType type) const {
  const auto row = std::ranges::find(transitions, type, &Transition::EventType);
  return row == transitions.end() ? nullptr : &*row;
}

// Null means either that the active state has no row or that its row does not list the next one;
// callers cannot tell which.
const NextTransition* ActorStateTransition::GetNextTransition(TransitionEventType active, TransitionEventType next) const {
  const Transition* row = Get(active);
  if (!row) return nullptr;
  const auto way = std::ranges::find(row->NextTransitions, next, &NextTransition::EventType);
  return way == row->NextTransitions.end() ? nullptr : &*way;
}

// A listed way without a condition is open to everybody. A condition is asked on each call, so one
// table can answer differently for an ally and an enemy.
bool ActorStateTransition::CanTransition(const ActorStateMachine& stateMachine, TransitionEventType active,
                                         TransitionEventType next) const {
  const NextTransition* way = GetNextTransition(active, next);
  return way && (!way->condition || way->condition->Condition(stateMachine));
}

// The priority is the position in the row: in a list of Move, Attack, Dodge, Move gives 0 and
// Dodge 2. The condition is not looked at here, so a closed way has a priority too. A way that was
// found proves that the row exists, hence no second check of Get.
int ActorStateTransition::GetPriority(TransitionEventType active, TransitionEventType next) const {
  const NextTransition* way = GetNextTransition(active, next);
  return way ? static_cast<int>(way - Get(active)->NextTransitions.data()) : -1;
}

}  // namespace Radez::QV::ActorControllers::State
