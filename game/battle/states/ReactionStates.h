#pragma once
// What happens to an actor. These states show it; what throws him about is his locomotion, or the spring.
#include "game/battle/states/ActorState.h"

namespace Radez::QV::ActorControllers::State {

// A flinch. Its last clip ends it.
class ActorDamageState : public ActorState {
public:
  using ActorState::ActorState;
  void OnEnter(const ITransitionArgument& argument) override;
};

// On the ground. Who can still fight gets up after a while; who cannot leaves the battle.
class ActorDownState : public ActorState {
public:
  using ActorState::ActorState;
  void OnEnter(const ITransitionArgument& argument) override;

private:
  void GetUp();

  SubscriptionSlot exitTimer;  // of a beaten enemy: further blows do not start it anew
};

// Thrown into the air: the actor lands and gets up, or, by the greatest smash, flies out of sight.
class ActorSmashState : public ActorState {
public:
  using ActorState::ActorState;
  void OnEnter(const ITransitionArgument& argument) override;
  void OnUpdate() override;

private:
  void OnLanding();
  void ExitToLargeSmash();

  bool awaitsLanding = false;
  SubscriptionSlot exitTimer;
};

// A hero without ground under his feet. One who falls too long, or hangs somewhere, is fetched back.
class ActorFallState : public ActorState {
public:
  using ActorState::ActorState;
  void OnEnter(const ITransitionArgument& argument) override;
  void OnUpdate() override;

private:
  float lastHeight = 0;
  float fallingFor = 0, hangingFor = 0;  // seconds
};

// In the air from a spring, which also ends the state. The finger turns the hero, and no more.
class ActorSpringState : public ActorState {
public:
  using ActorState::ActorState;
  void OnEnter(const ITransitionArgument& argument) override;
};

}  // namespace Radez::QV::ActorControllers::State
