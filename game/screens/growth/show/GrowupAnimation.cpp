/*
 * Links the scene's messages with the animator in both directions. Incoming messages set its
 * parameters or make it jump to a state, and the Publish methods send a message when a clip calls
 * them. The subscriptions are made once in OnCreated and bound to the component, so nothing else
 * has to release them.
 */
#include "game/screens/growth/show/GrowupAnimation.h"

#include "engine/animation/Animator.h"
#include "game/foundation/events/Growup.h"

namespace Radez::QV {

REGISTER(GrowupAnimatorController)
METHODS(GrowupAnimatorController, PublishStartEffect, PublishChangeEvolution, PublishStartGrowupAnimationView,
        PublishFinishedGrowupAnimationView)

void GrowupAnimatorController::OnCreated() {
  growupAnimator = GetComponent<Engine::Animator>();
  Broker& scene = Postman::SceneBroker();
  scene.Receive<Events::StartGrowupAnimation>()
      .Subscribe([this](const auto& start) { StartGrowupAnimation(start.StartAnimationHash(), start.AnimationId()); })
      .AddTo(this);
  // A skip changes the state alone: the id and IsFinished keep the values they had.
  scene.Receive<Events::SkipGrowupAnimation>()
      .Subscribe([this](const auto& skip) { growupAnimator->Play(skip.SkipAnimationHash()); })
      .AddTo(this);
  scene.Receive<Events::NextGrowupAnimationView>()
      .Subscribe([this] { growupAnimator->SetBool(GrowupAnimation::AnimatorParameter::IsFinished, true); })
      .AddTo(this);
}

void GrowupAnimatorController::StartGrowupAnimation(std::int32_t state, std::int32_t animationId) {
  // NextGrowupAnimationView leaves IsFinished true, so it has to be lowered for the next start.
  // Both parameters are set before Play, so the state begins with the values of this growth.
  growupAnimator->SetBool(GrowupAnimation::AnimatorParameter::IsFinished, false);
  growupAnimator->SetInt(GrowupAnimation::AnimatorParameter::StateID, animationId);
  growupAnimator->Play(state);
}

// Each of these names also stands in METHODS above, and a new clip event needs an entry there too.
void GrowupAnimatorController::PublishStartEffect() { Events::StartEffect::Get().PublishScene(); }
void GrowupAnimatorController::PublishChangeEvolution() { Events::ChangeEvolution::Get().PublishScene(); }
void GrowupAnimatorController::PublishStartGrowupAnimationView() { Events::StartGrowupAnimationView::Get().PublishScene(); }
void GrowupAnimatorController::PublishFinishedGrowupAnimationView() { Events::FinishedGrowupAnimationView::Get().PublishScene(); }

}  // namespace Radez::QV
