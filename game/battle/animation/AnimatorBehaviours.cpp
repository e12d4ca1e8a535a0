/*
 * Tells when a motion is over from how much of the state has played and from whether the animator
 * is still blending. The observer gives that as one value and the helper as a plain test, while
 * ToExit acts on it as its state updates and sends the actor back to the controller's default
 * state.
 */
#include "game/battle/animation/AnimatorBehaviours.h"

#include "engine/animation/Animator.h"
#include "game/battle/actors/Actor.h"
#include "game/battle/animation/CharacterAnimation.h"

namespace Radez::QV::Animations {

REGISTER(AnimatorControllerGlobalParameter)
REGISTER(ToExit)

Observable<Unit> CurrentAnimationEndedObserver::Get(const Ref<Engine::Animator>& animator, float exitTime) {
  return animator->WhenStateUpdate()
      .First([animator, exitTime](const Engine::AnimatorStateEvent& update) {
        return update.Layer == AnimatorControllerGlobalParameter::BaseLayerIndex && update.State.Time >= exitTime &&
               !animator->IsInTransition();
      })
      .AsUnit();
}

bool AnimatorExtensions::IsAnimationFinished(const Engine::Animator& animator, int layer, std::int32_t destinationStateNameHash) {
  if (animator.IsInTransition(layer)) return false;
  const Engine::AnimatorStateInfo state = animator.State(layer);
  // At 0.3 a loop already counts as finished and a blow does not; the blow does at 1, unless
  // another hash was asked for.
  return (destinationStateNameHash == 0 || state.Is(destinationStateNameHash)) && (state.Loops || state.Time >= 1);
}

void AnimatorExtensions::JumpToEnd(Engine::Animator& animator, std::int32_t stateNameHash, int layer) {
  animator.Play(stateNameHash, layer, 1);
}

void ToExit::OnStateUpdate(Engine::Animator& animator, const Engine::AnimatorStateInfo& state, int) {
  if (!actor || state.Time < exitTime || animator.IsInTransition()) return;
  // A member who has been called to the bench in mid-blow ends it there, and must not end his successor's.
  const CharacterAnimation& animation = *actor->CharacterAnimation();
  if (animation.CachedAnimator() == &animator) actor->ForceTransition(animation.DefaultType());
}

}  // namespace Radez::QV::Animations
