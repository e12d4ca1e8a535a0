/*
 * Shows the members of a room and their quest, and takes them into the battle together.
 * OnStartMoveIn draws everything from the room's present data and then follows its events, which
 * redraw the parts they touch. The master's button only gives an order through the arena
 * controller; StartBattle runs when that order is seen, for master and guests alike. isStarted and
 * isLeftRoom mark the two ways out, so that a disconnect event which follows either is not taken
 * for a lost room.
 */
#include "game/screens/coop/room/PvERoomScreenPresenter.h"

#include "engine/data/Localization.h"
#include "engine/maths/Random.h"
#include "game/app/scenes/SceneRootManager.h"
#include "game/battle/setup/BattleSetupController.h"
#include "game/coop/RoomLine.h"
#include "game/coop/rooms/ArenaController.h"
#include "game/data/account/StaminaManager.h"
#include "game/data/account/Users.h"
#include "game/data/quests/UserQuests.h"
#include "game/net/ApiRequest.h"
#include "game/net/Trackings.h"
#include "game/screens/coop/arena/ArenaScreens.h"
#include "game/ui/ButtonFace.h"
#include "game/ui/media/UiSounds.h"
#include "game/ui/menu/GlobalMenuUI.h"
#include "game/ui/popup/CommonPopupUtility.h"
#include "game/ui/popup/PopupManager.h"
#include "game/ui/toast/Toaster.h"
#include "protocol/api/Coop.h"

namespace Radez::QV::UI {

REGISTER(PvERoomScreenPresenter)

namespace {

using Coop::ArenaController;
using Coop::MemberInfo;

Engine::RoomService& Room() { return Engine::RoomService::Get(); }
// Needs a local member, so it may only be asked while there is one. IsBoundToStay tests InRoom
// first for that reason.
bool IsRoomMaster() { return Room().LocalMember()->IsMaster(); }

// For this long the start waits for every companion to be back; afterwards the minimum is enough.
constexpr Seconds patienceWithTheLast{15};

// A guest who has said that he is ready takes that back before he may go.
bool IsBoundToStay() { return Room().InRoom() && !IsRoomMaster() && MemberInfo::Of(*Room().LocalMember()).IsReady; }

// None when the room cannot be read, or when the player would stay behind, or the master, who moves the enemies.
std::optional<Protocol::PveStartRequest> MakeStartRequest() {
  // The room is read once, so the values tested here are the ones that go into the request. The
  // test must stay before the request, which dereferences all four.
  const Coop::RoomInfo room = Coop::RoomInfo::Current();
  if (!room.QuestId || !room.MasterAccountId || !room.Seed || !room.BattleId) return std::nullopt;
  for (const Engine::RoomMemberPtr& needed : {Room().LocalMember(), Room().Master()})
    if (!needed || !MemberInfo::Of(*needed).IsComplete()) return std::nullopt;
  Protocol::PveStartRequest request{.QuestId = *room.QuestId,
                                    .MasterAccountId = *room.MasterAccountId,
                                    .Seed = *room.Seed,
                                    .Bid = *room.BattleId,
                                    .Token = Engine::Random::Guid()};
  // The two lists run in parallel: the same index in both means the same companion. Each companion
  // must therefore bring both an account and a party.
  for (const MemberInfo& companion : MemberInfo::Companions()) {
    request.AccountIds.push_back(*companion.AccountId);
    request.UserPartyIds.push_back(*companion.PartyId);
  }
  return request;
}

}  // namespace

// --- Coming in ---

Routine PvERoomScreenPresenter::OnStartMoveIn(bool) {
  // Flags left from an earlier visit would lock the back button and hide a lost connection.
  isStarted = isLeftRoom = false;
  ArenaController::Instance()->ChangeVisibleFilter(false);
  stands->SetActive(true);
  // Heroes of an earlier visit go first, so that the present members take their places anew.
  ResetPlayerSlot();
  RefreshPlayerSlot();
  // This comes before RefreshRoomInfo, which shows the detail button by selectUserQuest.
  RefreshQuestInfo();
  RefreshRoomInfo();
  BindButtons();
  // The events are followed before the wait for the menu and the camera, so a member who joins
  // during the move is not missed.
  FollowRoom();
  AwaitTheLast();
  co_await Engine::WhenAll(GlobalMenuUI::Instance()->CloseAll(GlobalMenuUIFadeType::Tween),
                           Engine::FromRoutine([this] { return MoveCamera(Coop::ArenaCamera::ModeType::PvE); }));
}

void PvERoomScreenPresenter::BindButtons() {
  WhenClicked(startButton, [this] { OnClickedStartButton().AddTo(Disposable()); });
  // This only switches the player's state. The words on the button and the lock on the way back
  // change in RefreshPlayerSlot.
  WhenClicked(readyButton, [] { ArenaController::Instance()->Player().SwitchReadyStatus(); });
  changeDisclosureRangeButton->OnClick()
      .SelectMany([this] {
        return Popup::Show<Popup::RoomInvitePopup>({roomInvitePopup, Room().RoomName(), std::to_string(selectQuest->Id)});
      })
      .Subscribe()
      .AddTo(Disposable());
  questDetailButton->OnClick()
      .SelectMany([this] {
        return Popup::Show<Popup::QuestDetailPopup>({questDetailPopup, selectUserQuest});
      })
      .Subscribe()
      .AddTo(Disposable());
  WhenClicked(backButton, [this] { OnClickedBackButton(); });
}

void PvERoomScreenPresenter::FollowRoom() {
  Broker& scene = Postman::SceneBroker();
  scene.Receive<Events::PvEJoinedRoomEvent>()
      .Subscribe([this](const auto& joined) {
        OnJoinedPlayer(joined.Player());
        RefreshStartButton();
        Media::PlayBuiltin("SE_0027");
      })
      .AddTo(Disposable());
  scene.Receive<Events::PvELeftRoomEvent>().Subscribe([this](const auto& left) { OnLeftPlayer(left.UserId()); }).AddTo(Disposable());
  scene.Receive<Events::ArenaRoomRefreshEvent>().Subscribe([this] { RefreshRoomInfo(); }).AddTo(Disposable());
  scene.Receive<Events::ArenaPlayerRefreshEvent>()
      .Subscribe([this] {
        RefreshRoomInfo();
        RefreshPlayerSlot();
      })
      .AddTo(Disposable());
  // A guest who becomes master gets other buttons, and the quest's cell depends on who is master,
  // so all three parts are drawn again.
  scene.Receive<Events::PvESwitchRoomMaster>()
      .Subscribe([this] {
        RefreshQuestInfo();
        RefreshRoomInfo();
        RefreshPlayerSlot();
      })
      .AddTo(Disposable());
  Stamina::StaminaManager::Instance()
      .NowStamina()
      .Subscribe([] { ArenaController::Instance()->Player().RefreshUserStamina(); })
      .AddTo(Disposable());
}

// Those who still look at their results. Nobody knows whether they have laid their phones down, so at some time the others may go.
void PvERoomScreenPresenter::AwaitTheLast() {
  isWaitingForAll = true;
  Engine::Timer(patienceWithTheLast)
      .Subscribe([this] {
        isWaitingForAll = false;
        // The end of the wait is no event of the room, so the button has to be refreshed by hand
        // or it would stay locked.
        RefreshStartButton();
      })
      .AddTo(Disposable());
}

// The camera takes no order while it moves.
Routine PvERoomScreenPresenter::MoveCamera(Coop::ArenaCamera::ModeType mode) {
  // Used twice: first to let a move under way finish, or ChangeMode would be dropped, and then to
  // return only when the new move is over.
  const Engine::Until isAtRest{[this] { return !arenaCamera->IsMoving(); }};
  co_await isAtRest;
  arenaCamera->ChangeMode(mode);
  co_await isAtRest;
}

void PvERoomScreenPresenter::OnStartScreen() {
  const Ref<ArenaController>& arena = ArenaController::Instance();
  // Without a room nothing below is bound, and the popup is all that happens.
  if (!Room().InRoom()) return arena->OpenFatalErrorPopup();
  // A disconnection after the start or after leaving is expected, so only one that comes before
  // either counts as a loss.
  Postman::SceneBroker()
      .Receive<Events::ArenaDisconnectedRoomServiceEvent>()
      .Where([this] { return !isStarted && !isLeftRoom; })
      .Subscribe([this] { OnRoomLost().AddTo(Disposable()); })
      .AddTo(Disposable());
  // First ends the subscription with the first fatal failure, so later ones do not open the popup
  // again from here.
  arena->FatalError()
      .First(std::mem_fn(&ArenaController::Failure::IsFatal))
      .Subscribe([this] { OnRoomLost().AddTo(Disposable()); })
      .AddTo(Disposable());
  arena->PvEStartPossibleMinimumUserNum().Subscribe([this] { RefreshStartButton(); }).AddTo(Disposable());
  // Also an order that came while the screen was moving in.
  arena->IsOrderedBattleStart().First(std::identity()).Subscribe([this] { StartBattle().AddTo(Disposable()); }).AddTo(Disposable());
}

// A player who is on his way to another scene need not hear of it.
Routine PvERoomScreenPresenter::OnRoomLost() {
  // A line that is given up leads straight to the top without a popup. Otherwise the popup waits
  // until no scene is loading.
  if (Coop::RoomLine::IsGivenUp()) co_return Leave();
  co_await Engine::Until{[] { return !SceneManagements::SceneRootManager::Instance().IsLoading().Value(); }};
  ArenaController::Instance()->OpenFatalErrorPopup();
}

// --- The members ---

Ref<RoomPlayerSlot> PvERoomScreenPresenter::FindSlot(std::string_view accountId) const {
  // An empty id finds a slot that is free, which is how OnJoinedPlayer seats a new member. Null
  // means that no slot fits.
  const auto found = std::ranges::find_if(players, [accountId](const Ref<RoomPlayerSlot>& slot) { return slot->AccountId() == accountId; });
  return found == players.end() ? nullptr : *found;
}

void PvERoomScreenPresenter::RefreshPlayerSlot() {
  for (const Engine::RoomMemberPtr& member : Room().Members()) OnJoinedPlayer(member);
  // For a guest who is ready the button reads Unready, loses its gold and the way back is locked.
  // The master gets false here, so his way back stays open.
  const bool isReady = IsBoundToStay();
  readyButtonText->SetText(Engine::Localize(isReady ? "Words/Unready" : "Words/Ready"));
  GoldButton::Set(readyButton, !isReady);
  backButton->SetInteractable(!isReady);
}

void PvERoomScreenPresenter::ResetPlayerSlot() const {
  for (const Ref<RoomPlayerSlot>& slot : players) slot->DestroyLeaderHero();
}

// A member keeps his place, and a new one takes the first that is free. One who cannot be shown has none.
void PvERoomScreenPresenter::OnJoinedPlayer(const Engine::RoomMemberPtr& member) const {
  const MemberInfo info = MemberInfo::Of(*member);
  const Ref<RoomPlayerSlot> own = FindSlot(member->AccountId());
  // An incomplete member empties the slot he had. A complete one without a slot is not drawn when
  // none is free.
  if (!info.IsComplete()) {
    if (own) own->LeaveLeaderHero();
  } else if (const Ref<RoomPlayerSlot> slot = own ? own : FindSlot("")) {
    slot->Refresh(member, info);
  }
}

void PvERoomScreenPresenter::OnLeftPlayer(const std::string& userId) const {
  // Without a room there is no local member to compare with below.
  if (!Room().InRoom()) return;
  // The player's own slot is left as it is, and an unknown id finds none. The start button is
  // refreshed in either case, as the number of companions may have changed.
  if (const Ref<RoomPlayerSlot> slot = FindSlot(userId); slot && userId != Room().LocalMember()->AccountId()) {
    slot->LeaveLeaderHero();
    Media::PlayBuiltin("SE_0028");
  }
  RefreshStartButton();
}

// --- The room ---

void PvERoomScreenPresenter::RefreshRoomInfo() const {
  // An event may still arrive when the room is gone, and IsRoomMaster needs a member.
  if (!Room().InRoom()) return;
  roomNumber->SetText(Room().RoomName());
  startButton->Host()->SetActive(IsRoomMaster());
  readyButton->Host()->SetActive(!IsRoomMaster());
  changeDisclosureRangeButton->Host()->SetActive(IsRoomMaster());
  Popup::ShowDisclosureRange(*nowDisclosureRangeText);
  questDetailButton->Host()->SetActive(static_cast<bool>(selectUserQuest));
  RefreshStartButton();
}

void PvERoomScreenPresenter::RefreshQuestInfo() {
  // Without a quest id, 0 is looked up. When no row is found, the view is hidden and the method
  // ends in the popup before it reads the cost and the win condition.
  selectQuest = Models::Quests::First<&Models::Quest::Id>(Coop::RoomInfo::Current().QuestId.value_or(0));
  selectUserQuest = selectQuest ? selectQuest->UserQuests().First() : nullptr;
  questView->Host()->SetActive(static_cast<bool>(selectQuest));
  if (!selectQuest) return ArenaController::Instance()->OpenFatalErrorPopup();
  // The battle costs nobody but the master.
  questView->Initialize(selectUserQuest ? QuestCellData(selectUserQuest, IsRoomMaster()) : QuestCellData(selectQuest, IsRoomMaster()));
  needStaminaValue->SetText(Engine::Localize("Words/Multiply_WithValue", selectQuest->StaminaCost));
  questWinCondition->SetText(selectQuest->WinConditionText());
}

// With a minimum of 2 and two of three companions back, the start is refused during the wait,
// since 2 is not 3, and allowed after it. With one back it is refused in both cases.
bool PvERoomScreenPresenter::CanStart() const {
  const std::vector<MemberInfo> companions = MemberInfo::Companions();
  const auto back = std::ranges::count_if(companions, &MemberInfo::IsBack);
  return back >= ArenaController::Instance()->PvEStartPossibleMinimumUserNum().Value() &&
         (!isWaitingForAll || back == std::ssize(companions));
}

void PvERoomScreenPresenter::RefreshStartButton() const {
  if (!IsRoomMaster()) return;
  startButton->SetInteractable(CanStart());
  // As long as he is alone, he had better ask somebody in. Who else keeps him waiting says so on his own card.
  const int needed = ArenaController::Instance()->PvEStartPossibleMinimumUserNum().Value();
  // This counts companions whether they are back or not, unlike CanStart. With a minimum of 2 and
  // two companions of whom one is back, the button reads Depart and is gold, but cannot be pressed
  // yet.
  const bool isAlone = std::ssize(MemberInfo::Companions()) < needed;
  startButtonText->SetText(isAlone ? Engine::Localize("Words/Room_NeedsPlayers", needed) : Engine::Localize("Words/Quest_Depart"));
  GoldButton::Set(startButton, !isAlone);
  // Just one of the two buttons is gold: the invitation while companions are too few, the start
  // afterwards.
  GoldButton::Set(changeDisclosureRangeButton, isAlone);
}

// --- The start ---

Routine PvERoomScreenPresenter::OnClickedStartButton() {
  using Engine::Localize, Popup::CommonPopupUtility;
  const Stamina::StaminaManager& stamina = Stamina::StaminaManager::Instance();
  // With 8 stamina and a cost of 10 the recovery popup opens and no order is given.
  if (stamina.NowStamina().Value() < selectQuest->StaminaCost) co_return stamina.OpenStaminaRecoveryItemPopup();

  // A Yes lets the master go without those who are not ready, since CanStart asks only who is
  // back. It does not replace that check.
  if (!std::ranges::all_of(MemberInfo::Companions(), [](const MemberInfo& each) { return each.IsReady && each.IsBack(); })) {
    const auto answer = co_await CommonPopupUtility::OpenDoubleButtonPopup("", Localize("Messages/CheckRoomMemberReady"),
                                                                           Localize("Words/No"), Localize("Words/Yes"));
    if (answer != CommonPopupUtility::Position::Right) co_return;
  }
  // Somebody may have gone while the master made up his mind.
  const Ref<ArenaController>& arena = ArenaController::Instance();
  // This is the controller's StartBattle, which gives the order. The battle itself begins when
  // IsOrderedBattleStart turns true and calls the method of the same name here.
  if (CanStart()) co_return arena->StartBattle();
  co_await CommonPopupUtility::OpenSingleButtonPopup(
      Localize("Messages/CantStartPvE_Title"),
      Localize("Messages/CantStartPvE_Description", arena->PvEStartPossibleMinimumUserNum().Value()), Localize("Words/Close"));
}

// Who cannot come along leaves the room, or the others would wait for him in the battle.
Routine PvERoomScreenPresenter::StartBattle() {
  const Ref<ArenaController> arena = ArenaController::Instance();
  // An order that arrives after a fatal error or after leaving is not followed; only the line is
  // cut.
  if (arena->FatalError().Value().IsFatal || arena->IsOpenedFatalErrorPopup() || isLeftRoom) co_return arena->Disconnect();
  Popup::PopupManager::Instance().CloseAll();
  // Being in the room is not enough: a player whom the room's data does not call to this battle
  // stays behind.
  if (!Coop::RoomInfo::Current().Calls(Models::Users::My()->AccountId)) co_return co_await StayBehind();
  // Set before the server is asked, so that the way back is locked and a disconnection during the
  // wait is left to the code below.
  isStarted = true;

  Coop::RoomLine::HangUpWhenStuck().AddTo(Disposable());
  std::optional<Protocol::PveStartResponse> answer;
  if (const auto request = MakeStartRequest()) answer = co_await Networking::Ask(*request);
  // A request that could not be made and one that was not answered end alike. OnRoomLost is called
  // directly, because the disconnect event is filtered out once isStarted is set.
  if (!answer) {
    arena->Disconnect();
    co_return co_await OnRoomLost();
  }
  // When the battle is not entered, the sound, the tracking and the change to Playing are all left
  // out.
  if (!Battle::EnterBattle(answer->Payload.Quest)) co_return;
  Media::PlayBuiltin("SE_0031");
  Networking::Trackings::LogMultiPlay(roomNumber->Text());
  Toast::Toaster::ClearMessages(Toast::ToastType::System);
  arena->Player().ChangeUserRoomProgress(Coop::UserRoomProgressType::Playing);
}

// He was only just coming in. Their room is closed until they are back.
Routine PvERoomScreenPresenter::StayBehind() {
  // Must come before Disconnect, or the event that it causes would be taken for a lost room.
  isLeftRoom = true;
  ArenaController::Instance()->Disconnect();
  co_await Popup::CommonPopupUtility::OpenSingleButtonPopup("", Engine::Localize("Messages/Room_InBattle"),
                                                            Engine::Localize("Words/Close"));
  Leave();
}

// --- Leaving ---

void PvERoomScreenPresenter::OnClickedBackButton() {
  // Once the battle has been ordered the way back is closed for the master too.
  if (!IsBoundToStay() && !isStarted) Leave();
}

void PvERoomScreenPresenter::Leave() {
  isLeftRoom = true;
  ArenaController::Instance()->Disconnect();
  // This is not waited for and is dropped if the camera is still moving; OnEndMoveOut asks again
  // once it rests.
  arenaCamera->ChangeMode(Coop::ArenaCamera::ModeType::Default);
  ChangeScreen(ArenaScreens::PvETop, false);
}

Routine PvERoomScreenPresenter::OnEndMoveOut(bool) {
  // The heroes and the stands go only after the camera has come to rest, so they do not vanish
  // while it is still turning away.
  co_await MoveCamera(Coop::ArenaCamera::ModeType::Default);
  ResetPlayerSlot();
  stands->SetActive(false);
}

}  // namespace Radez::QV::UI
