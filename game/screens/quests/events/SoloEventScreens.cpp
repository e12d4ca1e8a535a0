#include "game/screens/quests/events/SoloEventScreens.h"

#include "game/data/quests/UserQuests.h"
#include "game/screens/quests/QuestSelect.h"
#include "game/screens/quests/QuestSelectScreenPresenter.h"
#include "game/screens/worldmap/WorldController.h"

namespace Radez::QV::UI {

REGISTER(SoloEventTopScreenPresenter)
REGISTER(SoloEventQuestSelectScreenPresenter)

namespace {

void ArriveOnWorldMap() {
  World::WorldController::Instance()->NotifyOpenedShrine();
  World::WorldController::Instance()->ArriveInFocusArea();
}

}  // namespace

// --- All events ---

void SoloEventTopScreenPresenter::SetupScreen(bool, const ScreenArgument& argument) {
  const auto wish = std::dynamic_pointer_cast<Screens::EventTopScreenArgument>(argument);
  firstTab = wish ? wish->TabType : TabType::Event;
}

Routine SoloEventTopScreenPresenter::OnStartMoveIn(bool isBack) {
  co_await CoverWorldMap();
  InitializeLists();
  RefreshEventTopics(Models::EventQuests::DisplayTopicSoloEventQuests());
  if (!isBack) tabGroup->ChangeTab(static_cast<int>(firstTab));
  tabGroup->CurrentTabIndex().Subscribe([this](int index) { RefreshTabQuests(static_cast<TabType>(index)); }).AddTo(Disposable());
  World::WorldController::EventBroker()
      .Receive<Events::SelectEventQuestEvent>()
      .Subscribe([this](const auto& selected) { OnSelectEvent(selected.SelectedEventQuest()); })
      .AddTo(Disposable());
  BindBackButton();
}

void SoloEventTopScreenPresenter::OnStartScreen() { ArriveOnWorldMap(); }

void SoloEventTopScreenPresenter::RefreshTabQuests(TabType tab) {
  const auto events = tab == TabType::Event ? Models::EventQuests::EventTabQuests() : Models::EventQuests::DayOfWeekTabQuests();
  emptyCaution->SetActive(events.empty());
  RefreshEventQuests(events);
}

// One that lies on the map is found there.
void SoloEventTopScreenPresenter::OnSelectEvent(const Models::RowPtr<Models::EventQuest>& event) {
  if (event->IsMatchEventType(Protocol::EventType::TypeAreaEvent)) return;
  ChangeScreen(QuestScreens::EventQuestSelect, true, std::make_shared<Screens::EventQuestScreenArgument>(event));
}

// --- The quests of one ---

void SoloEventQuestSelectScreenPresenter::SetupScreen(bool, const ScreenArgument& argument) {
  const auto chosen = std::dynamic_pointer_cast<Screens::EventQuestScreenArgument>(argument);
  if (!chosen) throw std::logic_error("the list of an event's quests was entered without an event");
  selectEventQuest = chosen->SelectEventQuest;
}

Routine SoloEventQuestSelectScreenPresenter::OnStartMoveIn(bool) {
  co_await CoverWorldMap();
  co_await ShowQuests(QuestCellData::ListOf(OfferedQuests()));
}

Models::RowList<Models::UserQuest> SoloEventQuestSelectScreenPresenter::OfferedQuests() const {
  if (!selectEventQuest->Area()) return QuestsOfFirstLevel();
  const World::LocationInfoPtr place = World::WorldController::Instance()->NowFocusLocationInfo();
  return place ? place->UnlockedQuests() : Models::RowList<Models::UserQuest>();
}

void SoloEventQuestSelectScreenPresenter::OnStartScreen() { ArriveOnWorldMap(); }

void SoloEventQuestSelectScreenPresenter::OnSelectQuest(const Models::RowPtr<Models::UserQuest>& userQuest) {
  World::QuestSelect(userQuest);
}

void SoloEventQuestSelectScreenPresenter::OnClickedBackButton() {
  ChangeScreen(selectEventQuest->Area() ? QuestScreens::Area : QuestScreens::EventTop, false);
}

}  // namespace Radez::QV::UI
