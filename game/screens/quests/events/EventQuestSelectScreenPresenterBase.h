#pragma once
#include "engine/ui/Canvas.h"
#include "game/app/scenes/ScreenPresenterBase.h"
#include "game/data/quests/EventQuests.h"
#include "game/screens/quests/QuestCells.h"

namespace Radez::QV::UI {

// How long an event is still open. It is not seen while there is nothing to count.
class EventQuestRemainingView : public Engine::Component {
  FIELDS(EventQuestRemainingView, (Ref<Engine::Image>, gauge), (Ref<Engine::Label>, status), (Ref<Engine::CanvasGroup>, canvasGroup))

public:
  void Initialize(Models::RowPtr<Models::EventQuest> event);
  void Dispose();
  void OnAppPaused(bool isPaused) override;

private:
  void Refresh();
  void RefreshRemainingTime();
  void OnFinishedTerm();

  Models::RowPtr<Models::EventQuest> eventQuest;
  Engine::DateTime startedAt, endedAt;
  SubscriptionSlot disposable;
};

// The quests of one event below its picture, with the ways to its notice and its shop (templates/quests/events/EventQuests). The map and
// the arena each say which event it is, which quests are offered, and what a tap on one does.
class EventQuestSelectScreenPresenterBase : public SceneManagements::ScreenPresenterBase {
  FIELDS(EventQuestSelectScreenPresenterBase, (QuestScrollerController, scrollerController), (Ref<Engine::RawImage>, topicBanner),
         (Ref<Engine::Button>, detailButton), (Ref<EventQuestRemainingView>, remainingView), (Ref<Engine::Button>, backButton),
         (Ref<Engine::Button>, tradeShopButton))

protected:
  // For the move-in. Ends when the icons of the list are there.
  Routine ShowQuests(std::vector<QuestCellData> cells);
  Models::RowList<Models::UserQuest> QuestsOfFirstLevel() const;  // the open ones, of an event without an area
  virtual void OnSelectQuest(const Models::RowPtr<Models::UserQuest>& userQuest) = 0;

  Models::RowPtr<Models::EventQuest> selectEventQuest;

private:
  void BindButtons();
  void OpenDetail() const;
};

}  // namespace Radez::QV::UI
