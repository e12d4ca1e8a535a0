#pragma once
// A page of the show after a growth. Its screen holds a copy of its template in growth/pages, named like the field:
//
//   FIELDS(DrawScreen, (Ref<GrowupAnimationParametersUpView>, parameterView))
//   ...  parameterView->Initialize();  parameterView->Setup(id, before, after);  parameterView->StartView();
//
// A tap completes a page that still plays, and ends one that is complete. Then it hides and publishes NextGrowupAnimationView.
#include "engine/ui/Label.h"
#include "engine/ui/controls/Button.h"
#include "game/foundation/tweening/TweenGroup.h"

namespace Radez::QV::UI {

class GrowupAnimationView : public Engine::Component {
public:
  void Initialize();  // hides it
  virtual void StartView() = 0;
  void Dispose() { disposable.Clear(); }

protected:
  // The button covers the page. Title and tweens may be missing.
  FIELDS(GrowupAnimationView, (Ref<Engine::Button>, button), (Ref<Engine::Label>, title), (Ref<SceneObject>, tapText),
         (Ref<TweenGroup>, tweenGroup))

  void Setup(std::int32_t id = 0);
  void ChangeVisibleView(bool isVisible);
  void ShowView();  // with its inward tweens

  virtual bool IsComplete() const { return !isSkip; }
  virtual void Complete() = 0;  // at once
  virtual void CleanUp() {}     // before it goes
  void OnFinishAnimation();     // from here on a tap ends it
  void FinishView();

  void PlayInwardTweens(const Ref<TweenGroup>& group);
  static void ForceCompleteInwardTweens(const Ref<TweenGroup>& group);

  std::int32_t animationId = 0;
  Subscriptions disposable;  // its timers too: none outlives the page

private:
  void OnSkip();
  void NextView();

  bool isSkip = true;
};

}  // namespace Radez::QV::UI
