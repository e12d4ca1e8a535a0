#pragma once
// The views that have no looks of their own: they open one popup after the other.
#include "game/screens/results/QuestResultView.h"

namespace Radez::QV::UI {

// What is given once: for the quest, for its place and for its area. Every result has this view.
class QuestResultFirstRewardView : public QuestResultView {
  FIELDS(QuestResultFirstRewardView, (RewardPopupGroup, firstQuestClearRewardGroup), (RewardPopupGroup, firstStageClearRewardGroup),
         (RewardPopupGroup, firstAreaClearRewardGroup))

public:
  bool Setup(const ResultPopupInitializeData& data) override;
};

// Behind the quest that ends the tutorial: what the game has to offer, and a parting gift.
class QuestResultTutorialCompleteView : public QuestResultView {
public:
  class OverviewGroup : public QuestResultSubView {
    FIELDS(OverviewGroup)

  protected:
    Routine WaitForPlaying() override;
  };

private:
  FIELDS(QuestResultTutorialCompleteView, (OverviewGroup, overviewGroup), (RewardPopupGroup, tutorialCompleteRewardGroup))

public:
  bool Setup(const ResultPopupInitializeData& data) override;
};

}  // namespace Radez::QV::UI
