/*
 * Leads from the list of events to the quests of one, and from there to the choice of a party.
 * Each screen waits until the arena is covered and then fills its lists. A choice arrives as a
 * scene event or through OnSelectQuest, and leaves as the argument of the next screen.
 */
#include "game/screens/coop/arena/PvEEventScreens.h"

#include "engine/data/Localization.h"
#include "game/coop/rooms/ArenaController.h"
#include "game/data/quests/UserQuests.h"
#include "game/screens/coop/arena/ArenaScreens.h"
#include "game/ui/popup/CommonPopupUtility.h"

namespace Radez::QV::UI {

REGISTER(PvEEventTopScreenPresenter)
REGISTER(PvEEventQuestSelectScreenPresenter)

using Coop::ArenaController;

namespace {

// While this is true, going back from the list of quests and choosing one do nothing; the tap is
// dropped, not kept for later.
bool IsLineBusy() { return Coop::RoomServiceAccessChecker::Instance().IsAccessing().Value(); }

}  // namespace

// --- All events ---

Routine PvEEventTopScreenPresenter::OnStartMoveIn(bool) {
  co_await CoverArena();
  InitializeLists();
  RefreshEventTopics(Models::EventQuests::DisplayTopicPvEEventQuests());
  const Models::RowList<Models::EventQuest> events = Models::EventQuests::PvEQuests();
  // OnStartScreen goes by this and does not look at the data again, so the popup agrees with the
  // list that was filled.
  isEmptyEvents = events.empty();
  RefreshEventQuests(events);
}

void PvEEventTopScreenPresenter::OnStartScreen() {
  using Engine::Localize;
  if (isEmptyEvents) {
    Popup::CommonPopupUtility::OpenSingleButtonPopup("", Localize("Messages/EmptyEventQuest_Description"), Localize("Words/Back"))
        .Subscribe([this] { ChangeScreen(ArenaScreens::PvETop, true); })
        .AddTo(Disposable());
    // The selection and the back button stay unbound here, which leaves the popup's button to lead
    // back.
    return;
  }
  Postman::SceneBroker()
      .Receive<Events::SelectEventQuestEvent>()
      .Subscribe([this](const auto& selected) {
        ChangeScreen(ArenaScreens::PvEQuestSelect, true,
                     std::make_shared<Screens::PvEEventQuestScreenArgument>(selected.SelectedEventQuest()));
      })
      .AddTo(Disposable());
  BindBackButton();
  ArenaController::Instance()->OpenPopupOnFatalError().AddTo(Disposable());
}

// --- The quests of one ---

void PvEEventQuestSelectScreenPresenter::SetupScreen(bool, const ScreenArgument& argument) {
  const auto chosen = std::dynamic_pointer_cast<Screens::PvEEventQuestScreenArgument>(argument);
  // The cast gives null for a missing argument as well as for one of another type, so both end
  // here.
  if (!chosen) throw std::logic_error("the arena's list of quests was entered without an event");
  selectEventQuest = chosen->SelectEventQuest;
}

Routine PvEEventQuestSelectScreenPresenter::OnStartMoveIn(bool) {
  co_await CoverArena();
  co_await ShowQuests(QuestCellData::ListOf(QuestsOfFirstLevel()));
}

void PvEEventQuestSelectScreenPresenter::OnStartScreen() { ArenaController::Instance()->OpenPopupOnFatalError().AddTo(Disposable()); }

void PvEEventQuestSelectScreenPresenter::OnClickedBackButton() {
  if (!IsLineBusy()) ChangeScreen(ArenaScreens::PvEQuestTop, false);
}

void PvEEventQuestSelectScreenPresenter::OnSelectQuest(const Models::RowPtr<Models::UserQuest>& userQuest) {
  // The empty name means no room in particular, so the party screen offers to open one or to find
  // one.
  if (!IsLineBusy())
    ChangeScreen(ArenaScreens::PvEPartySelect, true, std::make_shared<Screens::PvEPartySelectScreenArgument>("", userQuest));
}

}  // namespace Radez::QV::UI
