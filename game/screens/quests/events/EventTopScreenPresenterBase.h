#pragma once
#include "game/app/scenes/ScreenPresenterBase.h"
#include "game/screens/quests/events/EventQuestCells.h"

namespace Radez::QV::UI {

// A carousel of what is featured, and below it a list of events. The map and the arena each say which they are, and what a tap on one does.
class EventTopScreenPresenterBase : public SceneManagements::ScreenPresenterBase {
  FIELDS(EventTopScreenPresenterBase, (EventQuestTopicScrollerController, topicScrollerController),
         (EventQuestScrollerController, eventQuestScrollerController), (Ref<Engine::Button>, backButton),
         (Ref<SceneObject>, emptyEventBanner))  // in place of the carousel, while nothing is featured

protected:
  void InitializeLists();  // for the move-in, before they are filled
  void RefreshEventTopics(const Models::RowList<Models::EventQuest>& topics);
  void RefreshEventQuests(const Models::RowList<Models::EventQuest>& events);
  void BindBackButton();
};

}  // namespace Radez::QV::UI
