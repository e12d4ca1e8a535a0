/*
 * Lets the player choose a party and takes him into a room: the one he names, one that is found
 * for him, or a new one. SetupScreen fixes the room's name and the quest, and the other methods
 * read them; the carousel keeps focusParty up to date until AccessRoom announces it. AccessRoom
 * only asks for the room. Whether that worked comes back as a scene event, to which OnStartScreen
 * listens.
 */
#include "game/screens/coop/room/PvEPartySelectScreenPresenter.h"

#include "engine/data/Localization.h"
#include "game/app/bundles/AssetBundleManager.h"
#include "game/app/links/ShareSNS.h"
#include "game/coop/rooms/ArenaController.h"
#include "game/data/account/Users.h"
#include "game/data/quests/UserQuests.h"
#include "game/menus/options/OptionPopups.h"
#include "game/net/ApiRequest.h"
#include "game/net/Hosts.h"
#include "game/screens/coop/arena/ArenaScreens.h"
#include "game/screens/coop/room/RoomPopups.h"
#include "game/ui/popup/CommonPopupUtility.h"
#include "game/ui/popup/PopupManager.h"
#include "protocol/api/Coop.h"

namespace Radez::QV::UI {

REGISTER(PvEPartySelectScreenPresenter)

void PvEPartySelectScreenPresenter::SetupScreen(bool, const ScreenArgument& argument) {
  // The argument must be there, as it is dereferenced before the cast; one of another type throws
  // std::bad_cast.
  const auto& chosen = dynamic_cast<const Screens::PvEPartySelectScreenArgument&>(*argument);
  roomName = chosen.RoomName;
  selectedQuestCellData = chosen.SelectedQuestCellData;
}

// --- Coming in ---

Routine PvEPartySelectScreenPresenter::OnStartMoveIn(bool) {
  // The pictures are loaded while the arena is being covered, and both must be done before
  // ShowParties fills the carousel.
  co_await Engine::WhenAll(CoverArena(), AssetManagements::AssetBundleManager::Instance().LoadAll(QuestPartyCellData::PictureNames()));
  BindButtons();
  ShowQuest();
  ShowParties();
  Coop::ArenaController::Instance()->OpenPopupOnFatalError().AddTo(Disposable());
  // The link is looked at every frame because it may change while the screen is open. StartWith
  // fills the label without waiting for a frame, and DistinctUntilChanged leaves it alone until
  // the state differs.
  Engine::EveryFrame()
      .StartWith({})
      .Select([] { return Social::ShareSNS::TwitterConnector::IsLogin(); })
      .DistinctUntilChanged()
      .Subscribe([this](bool isLinked) { RefreshSnsStatus(isLinked); })
      .AddTo(Disposable());
}

void PvEPartySelectScreenPresenter::BindButtons() {
  // A second tap takes the place of the first: the lobby may take a while, and one room is enough.
  const auto bind = [this](const Ref<Engine::Button>& button, RoomAccessActionType action) {
    // All the room buttons share the one slot, so a search also takes the place of a creation that
    // is still running.
    WhenClicked(button, [this, action] { AccessRoom(action).AddTo(access).AddTo(Disposable()); });
  };
  bind(createRoomButton, RoomAccessActionType::Create);
  // Both of these ask for Join. AccessRoom tells them apart by roomName, and ShowQuest shows only
  // the one that fits.
  bind(joinRoomButton, RoomAccessActionType::Join);
  bind(enterRoomButton, RoomAccessActionType::Join);
  snsSettingButton->Host()->SetActive(Networking::Hosts::Get().HasPosts);
  snsSettingButton->OnClick()
      .SelectMany([] {
        using Data = OptionPopupInitializeData;
        return Popup::Show<SnsOptionPopup>(Data::SnsOptionPopup(Data::OpenType::Header));
      })
      .Subscribe()
      .AddTo(Disposable());
  WhenClicked(backButton, [this] { OnClickedBackButton(); });
}

void PvEPartySelectScreenPresenter::ShowQuest() const {
  using Engine::Localize;
  // With an empty name Create and Join show and Enter is hidden; with "123456" it is the other way
  // round.
  createRoomButton->Host()->SetActive(roomName.empty());
  joinRoomButton->Host()->SetActive(roomName.empty());
  enterRoomButton->Host()->SetActive(!roomName.empty());
  guidance->SetText(roomName.empty() ? Localize("Messages/Room_Choose") : Localize("Messages/Room_Invited", roomName));
  costStamina->SetText(Localize("Words/Multiply_WithValue", selectedQuestCellData->Quest->StaminaCost));
  pveQuestView->Initialize(*selectedQuestCellData);
}

void PvEPartySelectScreenPresenter::ShowParties() {
  scrollerController.Initialize();
  scrollerController.Register(QuestPartyCellData::ListFor(selectedQuestCellData->Quest));
  // The parties are registered first, since the carousel can only jump to one that it holds.
  scrollerController.JumpToParty(Models::UserParties::GetDefaultParty());
  scrollerController.ChosenParty()
      .Subscribe([this](const Models::RowPtr<Models::UserParty>& party) { focusParty = party; })
      .AddTo(Disposable());
}

void PvEPartySelectScreenPresenter::RefreshSnsStatus(bool isLinked) const {
  snsStatus->SetText(Engine::Localize(isLinked ? "Words/SNS_Linking" : "Words/SNS_Unlinked"));
}

Routine PvEPartySelectScreenPresenter::OnEndMoveIn(bool) {
  // The effects run only while the screen stands: they start after the move in and stop before the
  // move out.
  scrollerController.SetEffectsActive(true);
  co_return;
}

void PvEPartySelectScreenPresenter::OnStartScreen() {
  // When the event is closed, none of the listeners below is set up and the popup leads to the
  // top.
  if (!AccessibleCheck()) return;
  Broker& scene = Postman::SceneBroker();
  // Those who come right after the player are told by the same message.
  scene.Receive<Events::PvEJoinedRoomEvent>().First().Subscribe([this] { ChangeScreen(ArenaScreens::PvERoom, true); }).AddTo(Disposable());
  // A failed entry by number names the room in its popup; a failed search has no name to give.
  scene.Receive<Events::PvEJoinRoomFailedEvent>()
      .SelectMany([this] { return Popup::TellRoomNotFound(roomName); })
      .Subscribe()
      .AddTo(Disposable());
  scene.Receive<Events::PvERandomJoinRoomFailedEvent>()
      .SelectMany([] { return Popup::TellRoomNotFound(); })
      .Subscribe()
      .AddTo(Disposable());
  Coop::RoomServiceAccessChecker::Instance().ShowIndicator().AddTo(Disposable());
}

// --- Into a room ---

bool PvEPartySelectScreenPresenter::AccessibleCheck() {
  const auto event = selectedQuestCellData->Quest->TryGetEventQuest();
  // A quest that belongs to no event is treated like one whose event is closed.
  if (event && event->IsAccessible()) return true;
  Popup::CommonPopupUtility::OpenSingleButtonPopup("", Engine::Localize("Messages/EventQuestStatus02"), Engine::Localize("Words/Back"))
      .Subscribe([this] { ChangeScreen(ArenaScreens::PvETop, true); })
      .AddTo(Disposable());
  return false;
}

Routine PvEPartySelectScreenPresenter::AccessRoom(RoomAccessActionType action) {
  const Ref<Coop::ArenaController> arena = Coop::ArenaController::Instance();
  // Connecting takes time, so the event is checked again afterwards. When the connection fails,
  // the check and its popup are skipped.
  if (!co_await Engine::Ended(arena->ConnectAndJoinLobby(roomName)) || !AccessibleCheck()) co_return;
  Events::PvEPartySelectedEvent::Get(focusParty).PublishScene();

  const Models::RowPtr<Models::Quest> quest = selectedQuestCellData->Quest;
  // A room's name decides before the button does, and action is read only without one. To create a
  // room, the server must first give its id, seed and battle id; without that answer no room is
  // made.
  if (!roomName.empty())
    arena->DirectJoinRoom(roomName);
  else if (action == RoomAccessActionType::Join)
    arena->MatchmakingJoinRoom(Models::Users::My()->Rank, *quest);
  else if (const auto opened = co_await Networking::Ask(Protocol::PveOpenRoomRequest{}))
    arena->CreateRoom(opened->Payload.RoomId, opened->Payload.Seed, opened->Payload.Bid, *quest);
}

// --- Leaving ---

Routine PvEPartySelectScreenPresenter::OnStartMoveOut(bool) {
  // An access that is still waiting ends here, so it cannot ask for a room after the player has
  // left.
  access.Clear();
  scrollerController.SetEffectsActive(false);
  co_return;
}

void PvEPartySelectScreenPresenter::OnClickedBackButton() {
  if (Coop::RoomServiceAccessChecker::Instance().IsAccessing().Value()) return;
  // Only a player who brought no room's name and whose cell holds a user quest goes back to the
  // list of quests, which needs the event as its argument. An invited one goes to the top.
  if (roomName.empty() && selectedQuestCellData->UserQuest)
    ChangeScreen(ArenaScreens::PvEQuestSelect, false,
                 std::make_shared<Screens::PvEEventQuestScreenArgument>(selectedQuestCellData->Quest->TryGetEventQuest()));
  else
    ChangeScreen(ArenaScreens::PvETop, false);
}

}  // namespace Radez::QV::UI
