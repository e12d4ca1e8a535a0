#pragma once
// The ways in which somebody comes onto the field.
#include "game/battle/states/ActorState.h"

namespace Radez::QV::ActorControllers::State {

// One goes, one comes. A helper's time begins to run only when he has arrived.
class ActorMemberChangeState : public ActorState {
public:
  using ActorState::ActorState;
  void OnEnter(const ITransitionArgument& argument) override;
  void OnExit() override;

private:
  bool isHelperCharacter = false;
};

// After a continue.
class ActorReviveState : public ActorState {
public:
  using ActorState::ActorState;
  void OnEnter(const ITransitionArgument& argument) override;
  void OnExit() override;
};

// The hero is free when his entrance is over and the map has started, whichever comes last. A boss who comes later only roars.
class ActorBattleStartEffectState : public ActorState {
public:
  using ActorState::ActorState;
  void OnEnter(const ITransitionArgument& argument) override;
};

}  // namespace Radez::QV::ActorControllers::State
