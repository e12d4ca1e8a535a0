#include "game/screens/quests/events/EventTopScreenPresenterBase.h"

namespace Radez::QV::UI {

void EventTopScreenPresenterBase::InitializeLists() {
  topicScrollerController.Initialize();
  eventQuestScrollerController.Initialize();
}

void EventTopScreenPresenterBase::RefreshEventTopics(const Models::RowList<Models::EventQuest>& topics) {
  emptyEventBanner->SetActive(topics.empty());
  topicScrollerController.Register(EventQuestCellData::ListOf(topics));
}

void EventTopScreenPresenterBase::RefreshEventQuests(const Models::RowList<Models::EventQuest>& events) {
  eventQuestScrollerController.Register(EventQuestCellData::ListOf(events));
}

void EventTopScreenPresenterBase::BindBackButton() {
  WhenClicked(backButton, [this] { OnClickedBackButton(); });
}

}  // namespace Radez::QV::UI
