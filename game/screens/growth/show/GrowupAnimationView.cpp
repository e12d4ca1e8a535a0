/*
 * Takes a page from hidden, through playing and complete, back to hidden. Setup hides it and
 * subscribes the button; each tap then goes through OnSkip, which completes a playing page and
 * finishes a complete one. Everything subscribed here sits in disposable, which Setup clears by
 * way of Initialize, so StartView has to come after Setup.
 */
#include "game/screens/growth/show/GrowupAnimationView.h"

#include "engine/ui/Canvas.h"
#include "game/foundation/events/Growup.h"

namespace Radez::QV::UI {

void GrowupAnimationView::Initialize() {
  Dispose();
  isSkip = true;
  ChangeVisibleView(false);
  tapText->SetActive(false);
}

void GrowupAnimationView::Setup(std::int32_t id) {
  Initialize();
  animationId = id;
  button->OnClick().Subscribe([this] { OnSkip(); }).AddTo(disposable);
}

void GrowupAnimationView::ChangeVisibleView(bool isVisible) {
  GetComponent<Engine::Canvas>()->SetEnabled(isVisible);
  GetComponent<Engine::Raycaster>()->SetEnabled(isVisible);
}

void GrowupAnimationView::ShowView() {
  ChangeVisibleView(true);
  PlayInwardTweens(tweenGroup);
}

void GrowupAnimationView::PlayInwardTweens(const Ref<TweenGroup>& group) {
  if (group) group->PlayInwardTweens().Subscribe().AddTo(disposable);
}

void GrowupAnimationView::ForceCompleteInwardTweens(const Ref<TweenGroup>& group) {
  if (group) group->ForceCompleteInwardTweens();
}

void GrowupAnimationView::OnSkip() {
  if (IsComplete())
    FinishView();
  else
    Complete();
}

void GrowupAnimationView::OnFinishAnimation() {
  isSkip = false;
  tapText->SetActive(true);
}

void GrowupAnimationView::FinishView() {
  // Clearing first also drops the button's subscription, so a tap during the outward tweens cannot
  // finish the page twice.
  Dispose();
  CleanUp();
  if (!tweenGroup || tweenGroup->IsEmptyOutwardTween()) return NextView();
  tweenGroup->PlayOutwardTweens().Subscribe([this] { NextView(); }).AddTo(disposable);
}

void GrowupAnimationView::NextView() {
  Initialize();
  Events::NextGrowupAnimationView::Get().PublishScene();
}

}  // namespace Radez::QV::UI
