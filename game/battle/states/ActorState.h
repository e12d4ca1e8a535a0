#pragma once
#include "game/battle/skills/Fwd.h"
#include "game/battle/states/Transitions.h"
#include "game/battle/status/Fwd.h"

namespace Radez::QV::ActorControllers::State {

// One of the twelve things that an actor may be doing. He has one object of each, which serves for every visit.
class ActorState {
public:
  static std::unique_ptr<ActorState> Create(TransitionEventType type, QV::Actor& actor);

  explicit ActorState(QV::Actor& actor) : actor(actor) {}
  virtual ~ActorState() = default;

  virtual void OnEnter(const ITransitionArgument& argument) = 0;
  virtual void OnUpdate() {}  // each frame of the visit, the first one too
  virtual void OnExit() { duringStateActions.Clear(); }

protected:
  Battle::ActorStatus& Status() const;

  void Play(AnimationName name) const;
  void Begin(AnimationName name) const;  // plays it, and the body follows: what stops it, what it weighs
  // Unless the state is left before the motion's end.
  void AfterAnimation(std::function<void()> action);
  void ExitAfterAnimation();
  void Exit() const;  // to the controller's default state

  QV::Actor& actor;
  Subscriptions duringStateActions;
};

}  // namespace Radez::QV::ActorControllers::State
