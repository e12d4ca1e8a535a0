/*
 * Shows the arena uncovered and offers two ways to play together: by the list of events or by a
 * room's number. Moving in first undoes what other screens leave behind, the dark filter, the
 * connection and the closed menu, and then sets the buttons by the events that are on and by the
 * server in use. Once the screen stands, the keeper greets the player and speaks of his last
 * battle.
 */
#include "game/screens/coop/arena/PvETopScreenPresenter.h"

#include "engine/data/Localization.h"
#include "game/app/scenes/SceneArguments.h"
#include "game/app/scenes/SceneRoot.h"
#include "game/app/scenes/SceneRootManager.h"
#include "game/coop/RoomLine.h"
#include "game/coop/rooms/ArenaController.h"
#include "game/foundation/events/App.h"
#include "game/foundation/events/World.h"
#include "game/menus/tutorial/MiniTutorial.h"
#include "game/screens/coop/arena/ArenaScreens.h"
#include "game/screens/coop/room/RoomPopups.h"
#include "game/ui/ButtonFace.h"
#include "game/ui/menu/GlobalMenuUI.h"
#include "game/ui/popup/OpenPopup.h"

namespace Radez::QV::UI {

REGISTER(ArenaTopScreenPresenter)
REGISTER(PvETopScreenPresenter)

using Coop::ArenaController;
using Mannequin::ArenaEmotion;
using SceneManagements::SceneRootManager;

namespace {

// The wish goes out as a scene event, so the screen needs no reference to the keeper and does not
// wait for her.
void KeeperSays(ArenaEmotion emotion) { Mannequin::ReserveArenaEmotion::Get(emotion).PublishScene(); }

}  // namespace

Routine ArenaTopScreenPresenter::OnStartMoveIn(bool) {
  ArenaController::Instance()->ChangeVisibleFilter(false);
  co_return;
}

Routine PvETopScreenPresenter::OnStartMoveIn(bool) {
  ArenaController::Instance()->ChangeVisibleFilter(false);
  // The line is cut on coming back too, so the party screen has to connect anew before it asks for
  // a room.
  ArenaController::Instance()->Disconnect();
  Events::GlobalMenu::RefreshFooterArenaIconEvent::Get().PublishGlobal();
  co_await GlobalMenuUI::Instance()->OpenAll(GlobalMenuUIFadeType::Tween);

  const bool hasEvent = !Models::EventQuests::PvEQuests().empty();
  emptyEventCaution->SetActive(!hasEvent);
  // The two cautions exclude each other. With no event only the first shows; with an event on an
  // unshared server only the second does, and the search buttons can be pressed but the quest
  // button is not gold.
  aloneCaution->SetActive(hasEvent && !Coop::RoomLine::IsShared());
  searchQuestButton->SetInteractable(hasEvent);
  GoldButton::Set(searchQuestButton, hasEvent && Coop::RoomLine::IsShared());
  searchRoomButton->SetInteractable(hasEvent);
  WhenClicked(searchQuestButton, [this] { GoToQuestSelectScreen(); });
  WhenClicked(searchRoomButton, [this] { Popup::Open(Popup::PopupInitializeBaseData(numberPadPopup)); });
  WhenClicked(npcTapButton, [] { KeeperSays(ArenaEmotion::TapCharacter); });
}

Routine PvETopScreenPresenter::OnEndMoveIn(bool isBack) {
  // The popup of a broken line, which the screen opens as it starts, is all that there is to see then.
  if (ArenaController::Instance()->FatalError().Value().IsFatal) co_return;
  // This stands before the test of isBack, so the tutorial is offered on a return as well, while
  // the keeper's lines belong to a fresh entry.
  Tutorial::MiniTutorial::Instance().OpenIfNeeded(Tutorial::MiniTutorial::TutorialType::PvE).AddTo(Disposable());
  if (isBack) co_return;

  using SceneManagements::ArenaSceneArgument;
  KeeperSays(ArenaEmotion::ArenaTop);
  const auto argument = SceneRootManager::Instance().NowSceneRoot()->TransferredDataAs<ArenaSceneArgument>();
  if (!argument || argument->ResultType == ArenaSceneArgument::PvEResultType::Default) co_return;
  // After a win the keeper is asked for ArenaTop and then for QuestClear. Any result but Win and
  // Default counts as a failure.
  KeeperSays(argument->ResultType == ArenaSceneArgument::PvEResultType::Win ? ArenaEmotion::QuestClear : ArenaEmotion::QuestFailed);
}

void PvETopScreenPresenter::OnStartScreen() {
  Postman::SceneBroker()
      .Receive<Events::PvERoomNumberFoundEvent>()
      .Subscribe([this](const auto& found) { GoToPartySelectScreen(found.RoomName(), found.TargetQuestId()); })
      .AddTo(Disposable());
  Coop::RoomServiceAccessChecker::Instance().ShowIndicator().AddTo(Disposable());
  ArenaController::Instance()->OpenPopupOnFatalError().AddTo(Disposable());
}

void PvETopScreenPresenter::OnClickedBackButton() { SceneRootManager::Instance().LoadNextScene(SceneManagements::SceneNames::Home); }

void PvETopScreenPresenter::GoToQuestSelectScreen() { ChangeScreen(ArenaScreens::PvEQuestTop, true); }

// The quest is what the room's master has written.
void PvETopScreenPresenter::GoToPartySelectScreen(const std::string& roomName, std::int64_t targetQuestId) {
  // Null means that the number or the quest was not acceptable. Whether the room can still be
  // joined shows later, when the party screen tries it.
  if (auto room = Screens::PvEPartySelectScreenArgument::Find(roomName, targetQuestId))
    return ChangeScreen(ArenaScreens::PvEPartySelect, true, std::move(room));
  Popup::TellRoomNotFound().Subscribe();
}

}  // namespace Radez::QV::UI
