#pragma once
// The events that are played together, over the darkened arena.
#include "game/screens/quests/events/EventQuestCells.h"
#include "game/screens/quests/events/EventQuestSelectScreenPresenterBase.h"

namespace Radez::QV::UI {

// What is featured, and below it all that is on. With nothing on, it says so and leads back.
class PvEEventTopScreenPresenter : public SceneManagements::ScreenPresenterBase {
  FIELDS(PvEEventTopScreenPresenter, (EventQuestTopicScrollerController, topicScrollerController),
         (EventQuestScrollerController, eventQuestScrollerController), (Ref<Engine::Button>, backButton),
         (Ref<SceneObject>, emptyEventBanner))

public:
  Routine OnStartMoveIn(bool isBack) override;
  void OnStartScreen() override;

private:
  void RefreshEventTopics();
  void RefreshEventQuests(const Models::RowList<Models::EventQuest>& events);

  bool isEmptyEvents = false;
};

// It is entered with a PvEEventQuestScreenArgument.
class PvEEventQuestSelectScreenPresenter : public EventQuestSelectScreenPresenterBase {
  FIELDS(PvEEventQuestSelectScreenPresenter)

public:
  void SetupScreen(bool isBack, const ScreenArgument& argument) override;
  Routine OnStartMoveIn(bool isBack) override;
  void OnStartScreen() override;
  void OnClickedBackButton() override;

protected:
  void OnSelectQuest(const Models::RowPtr<Models::UserQuest>& userQuest) override;
};

}  // namespace Radez::QV::UI
