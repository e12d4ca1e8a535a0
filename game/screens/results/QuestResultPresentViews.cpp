/*
 * Queues popups as steps of the result, with no card of their own. Both Setup methods pick rewards
 * by their reason and add the steps, which lead on without a tap; a group that found no reward
 * ends at once.
 */
#include "game/screens/results/QuestResultPresentViews.h"

#include "game/data/account/Users.h"
#include "game/foundation/events/App.h"
#include "game/menus/tutorial/MiniTutorial.h"
#include "game/net/Trackings.h"

namespace Radez::QV::UI {

REGISTER(QuestResultFirstRewardView)
REGISTER(QuestResultTutorialCompleteView)

bool QuestResultFirstRewardView::Setup(const ResultPopupInitializeData& data) {
  using enum Protocol::RewardReason;
  firstQuestClearRewardGroup.Setup(data, QuestFirstClear);
  firstStageClearRewardGroup.Setup(data, StageFirstClear);
  firstAreaClearRewardGroup.Setup(data, AreaFirstClear);
  for (RewardPopupGroup* group : {&firstQuestClearRewardGroup, &firstStageClearRewardGroup, &firstAreaClearRewardGroup})
    AddSubView(*group, Afterwards::GoOn);
  return true;
}

bool QuestResultTutorialCompleteView::Setup(const ResultPopupInitializeData& data) {
  if (!Models::Users::IsTutorialCompleted() || !data.ClearQuest || !data.ClearQuest->IsTutorial()) return false;
  // These two run while the popup is being prepared, not when the view is played, so Setup must be
  // called once per result.
  Networking::Trackings::LogTutorialComplete();
  Events::CompletedTutorialEvent::Get().PublishGlobal();
  tutorialCompleteRewardGroup.Setup(data, Protocol::RewardReason::TutorialClear);
  AddSubView(overviewGroup, Afterwards::GoOn);
  AddSubView(tutorialCompleteRewardGroup, Afterwards::GoOn);
  return true;
}

Routine QuestResultTutorialCompleteView::OverviewGroup::WaitForPlaying() {
  // The step uses neither MoveIn nor UntilOrSkipped, so skipping it does not cut this wait short.
  co_await Tutorial::MiniTutorial::Instance().ShowIfNeeded(Tutorial::MiniTutorial::TutorialType::Overview);
}

}  // namespace Radez::QV::UI
