#pragma once
#include <deque>

#include "game/screens/results/QuestResultView.h"
#include "game/ui/popup/PopupBase.h"

namespace Radez::QV::UI::Popup {

// The last stage of a won quest: plays those of its views that have something to show, and then leads to where the quest came from.
class QuestResultPopup : public PopupOf<ResultPopupInitializeData> {
  FIELDS(QuestResultPopup, (std::vector<Ref<QuestResultView>>, views))  // in the order in which they are played

protected:
  void Initialize(const ResultPopupInitializeData& data) override;
  void OnOpened() override { Begin().AddTo(Disposables()); }
  void OnClickedBackButton() override;  // like a tap; it never closes the popup
  void OnClosed() override;

private:
  void RegisterViews();
  Routine LoadIcons();
  void AnnounceScenarios() const;

  Routine Begin();
  void StartNextView();
  void Finish();
  bool IsEndOfTutorial() const;

  std::optional<ResultPopupInitializeData> result;
  std::deque<Ref<QuestResultView>> waitingViews;
  Ref<QuestResultView> nowView;
  bool isLoadedAll = false;
  bool isFinished = false;
};

}  // namespace Radez::QV::UI::Popup
