#pragma once
// What an actor does of his own will.
#include "game/battle/states/ActorState.h"
#include "game/foundation/events/InputSystems.h"

namespace Radez::QV::ActorControllers::State {

// Standing and running: where everything else returns to.
class ActorMoveState : public ActorState {
public:
  using ActorState::ActorState;
  void OnEnter(const ITransitionArgument& argument) override;
  void OnUpdate() override;

private:
  void PushAside() const;
  void Lead(vec3 forward, const Events::InputSystems::JoystickMove* joystickMove);
  float GetSpeedRateFromJoystickMove(const Events::InputSystems::JoystickMove* joystickMove) const;
};

// A chain of blows: taps, a rush at a target that stands far off, and a flick to end it. Each clip says from when on the next may begin,
// and what the player asks for before that is kept until then. The last clip's own exit ends the state.
class ActorCombinationState : public ActorState {
public:
  using ActorState::ActorState;
  void OnEnter(const ITransitionArgument& argument) override;
  void OnUpdate() override;
  void OnExit() override;

private:
  void ListenToInput();
  void OnFlick(vec3 direction);
  void WhenAllowed(std::function<void()> action);
  void InvokeAttack();
  void InvokeFlickAttack(vec3 direction);
  bool TakesAttackMove();

  bool canNextAction = false;
  bool isFinishing = false;  // the battle's last blow has fallen
  std::function<void()> precedeInput;
  SubscriptionSlot attackMoveCooltime;  // goes on in other states
};

class ActorDodgeState : public ActorState {
public:
  using ActorState::ActorState;
  void OnEnter(const ITransitionArgument& argument) override;
};

// Plays a skill's one motion, or its three. The player's fever does not run down meanwhile.
class ActorActiveSkillState : public ActorState {
public:
  using ActorState::ActorState;
  void OnEnter(const ITransitionArgument& argument) override;
  void OnExit() override;

private:
  void InvokeLoopAnimation(float duration, int index);
  void InvokeEndAnimation(int index);
  void ToMoveState() const;

  Battle::ActorStatusPtr pausedFever;
  bool isCasting = false;
};

}  // namespace Radez::QV::ActorControllers::State
