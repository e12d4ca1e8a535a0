#pragma once
// How an actor's states learn that a motion is over.
#include "engine/animation/AnimatorController.h"
#include "game/battle/states/Transitions.h"

namespace Radez::QV::Animations {

struct CurrentAnimationEndedObserver {
  // One value, when whatever plays alone on the base layer has come so far: 1 is its end. Ask for the motion first.
  static Observable<Unit> Get(const Ref<Engine::Animator>& animator, float exitTime = 1);
};

struct AnimatorExtensions {
  // A state that loops always is. The hash 0 means whichever plays.
  static bool IsAnimationFinished(const Engine::Animator& animator, int layer, std::int32_t destinationStateNameHash = 0);
  static void JumpToEnd(Engine::Animator& animator, std::int32_t stateNameHash, int layer);
};

// Where an actor goes when an action or a reaction is over. A controller has one, on any of its states.
class AnimatorControllerGlobalParameter : public Engine::StateBehaviour {
public:
  static constexpr int BaseLayerIndex = 0;
  FIELDS(AnimatorControllerGlobalParameter, (ActorControllers::State::TransitionEventType, defaultType))

  ActorControllers::State::TransitionEventType DefaultType() const { return defaultType; }
};

// Goes with a state of the animator, and knows whose animator that is. On a figure without an actor it does nothing.
class ActorStateMachineBehaviour : public Engine::StateBehaviour {
public:
  virtual void Initialize(const Ref<Actor>& value) { actor = value; }

protected:
  Ref<Actor> actor;
};

// Ends the actor's state with the motion: for blows, dodges and flinches, whose states have no end of their own.
class ToExit : public ActorStateMachineBehaviour {
public:
  FIELDS(ToExit, (float, exitTime, 0.9f))
  void OnStateUpdate(Engine::Animator& animator, const Engine::AnimatorStateInfo& state, int layer) override;
};

}  // namespace Radez::QV::Animations
