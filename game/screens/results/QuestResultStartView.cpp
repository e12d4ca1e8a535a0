/*
 * Opens the result with the quest's name and four frames that fill up. Setup empties the frames
 * before the view is shown, and its single step plays everything at once and leads on when the
 * slowest part is done.
 */
#include "game/screens/results/QuestResultStartView.h"

#include "engine/ui/UiTweens.h"

namespace Radez::QV::UI {

REGISTER(QuestResultStartView)

bool QuestResultStartView::Setup(const ResultPopupInitializeData& data) {
  if (IsStory(data)) return false;
  cutinGroup.Setup(data.ClearQuest ? data.ClearQuest->Name : "");
  AddSubView(cutinGroup, Afterwards::GoOn);
  return true;
}

void QuestResultStartView::CutinGroup::Setup(const std::string& name) const {
  questName->SetText(name);
  for (const FrameInfo* frame : Frames()) frame->image->SetFillAmount(0);
}

Routine QuestResultStartView::CutinGroup::WaitForPlaying() {
  std::vector<Observable<Unit>> tweens{questNameTween->Tween().Play().Completed()};
  for (const FrameInfo* frame : Frames()) tweens.push_back(frame->Play().Completed());
  co_await Engine::WhenAll(tweens);
  // Started but not awaited, so the step completes without waiting for it.
  tapScreenTween->Tween().Play();
}

Engine::Tween QuestResultStartView::CutinGroup::FrameInfo::Play() const {
  // With the default duration of 0.3 and a delay of 0.2, a frame is full after 0.5 seconds.
  const Engine::Tween filling = Engine::FillTo(image, 1, duration).Delay(delay);
  return easeCurve ? filling.Ease(*easeCurve) : filling.Ease(Engine::Ease::Linear);
}

}  // namespace Radez::QV::UI
