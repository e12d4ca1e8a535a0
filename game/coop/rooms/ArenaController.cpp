/*
 * Turns the wishes of the arena's screens into calls on the room service, and the service's
 * callbacks into scene messages, toasts and the fatal error. ReachLobby connects, enters the lobby
 * and seeks a named room, after which a room can be joined or created. Lasting facts go to the
 * members as room properties, while moments go as remote calls. A battle starts from StartBattle
 * through OrderStart to StartBattleRPC; isOrderingStart guards the request, and
 * isOrderedBattleStart records that the order has come.
 */
#include "game/coop/rooms/ArenaController.h"

#include "engine/data/Localization.h"
#include "engine/net/RoomPlaces.h"
#include "engine/ui/RichText.h"
#include "engine/ui/UiTweens.h"
#include "game/app/scenes/SceneRootManager.h"
#include "game/coop/LateShare.h"
#include "game/coop/RoomLine.h"
#include "game/data/account/Users.h"
#include "game/data/heroes/UserParties.h"
#include "game/data/quests/Quests.h"
#include "game/foundation/Exceptions.h"
#include "game/foundation/events/App.h"
#include "game/net/ApiRequest.h"
#include "game/ui/IndicatorUI.h"
#include "game/ui/Present.h"
#include "game/ui/popup/ApiPopupUtility.h"
#include "game/ui/toast/Toaster.h"
#include "protocol/api/Coop.h"

namespace Radez::QV::Coop {

REGISTER(SceneSynchronizer)
REGISTER(ArenaController)
REMOTE_CALLS(ArenaController, StartBattleRPC, NotifyRoomDisclosureRangeChangedRPC)

namespace {

using Engine::Localize;
using Engine::RoomFailure;
using Engine::RoomMemberPtr;
using Engine::RoomState;

Engine::RoomService& Service() { return Engine::RoomService::Get(); }
// The room is tested first, so this may be asked at any time, and the local member is looked at
// only inside a room.
bool IsMaster() { return Service().InRoom() && Service().LocalMember()->IsMaster(); }
bool IsLineDown() { return Service().State() == RoomState::Disconnecting || Service().State() == RoomState::Disconnected; }

std::string OwnAccountId() { return std::to_string(Models::Users::My()->AccountId); }
std::int32_t OwnRank() { return Models::Users::My()->Rank; }

void SetAdmitting(bool isAdmitting) {
  Service().SetOpen(isAdmitting);
  Service().SetVisible(isAdmitting);
}

}  // namespace

RoomServiceAccessChecker::RoomServiceAccessChecker() {
  // The state is polled once a frame, so an access that begins and ends between two frames is not
  // noticed.
  Engine::EveryFrame().Subscribe([this] { isAccessing.Set(Service().IsBusy()); }).AddTo(subscriptions);
}

Subscription RoomServiceAccessChecker::ShowIndicator() const {
  constexpr auto use = UI::IndicatorUI::UseType::RoomServiceAccess;
  // Finally also runs when the subscription is disposed in the middle of an access; without it the
  // sign would stay and keep blocking touches.
  return isAccessing.Finally([] { UI::IndicatorUI::Disable(use); }).Subscribe([](bool isBusy) {
    isBusy ? UI::IndicatorUI::Enable(use, true) : UI::IndicatorUI::Disable(use);
  });
}

// --- The scene ---

const Ref<ArenaController>& ArenaController::Instance() { return UI::Present<ArenaController>(); }

void ArenaController::OnCreated() {
  UI::Present<ArenaController>() = this;
  // The battle takes the room over, so its scene alone keeps the connection. The way to any other
  // scene hangs up.
  SceneManagements::SceneRootManager::ReceiveFinishedSceneEvent()
      .Where([](const auto& finished) { return finished.NextSceneName() != SceneManagements::SceneNames::Battle; })
      .Subscribe([this] { Disconnect(); })
      .AddTo(this);
  Postman::SceneBroker()
      .Receive<Events::PvEPartySelectedEvent>()
      .Subscribe([this](const auto& selected) { player.ChangeParty(*selected.SelectedParty()); })
      .AddTo(this);
  Postman::GlobalBroker().Receive<Events::UserProfilesReloaded>().Subscribe([this] { player.RefreshUserName(); }).AddTo(this);
  Service().Listen(this);
  RoomLine::TellOfBreaks().AddTo(this);
  LateShare::Collect().AddTo(this);
}

// Outside a room the player starts afresh and a leftover connection is dropped. A member who comes
// back to his room without being its master keeps everything as it is.
void ArenaController::Initialize() {
  if (Service().IsOffline()) Disconnect();
  if (!Service().InRoom()) {
    player.ResetPlayer();
    Disconnect();
  } else if (IsMaster()) {
    // Back from a battle, for which the room was closed. The player may have become its master there.
    SetAdmitting(true);
    player.SetReady(true);
  }
}

void ArenaController::ChangeVisibleFilter(bool isEnable) {
  // The running fade is stopped first, or two tweens would pull at the same filter.
  filterFade.Kill();
  filterFade = Engine::FadeTo(filter, isEnable ? 1 : 0, 0.2s);
}

void ArenaController::SetNpcCharacter(Mannequin::MannequinCharacterPtr character) {
  // A second character gets a new controller, and the assignment destroys the former one. Both
  // registrations come before Bind.
  npcController = std::make_unique<Mannequin::ArenaNpcController>();
  npcController->Register(std::move(character));
  npcController->Register(emotionSetting);
  npcController->Bind();
}

std::uint8_t ArenaController::MaxPlayersPerRoom() const {
  // Without a mode the PvE limit holds, whereas Lobby gives an empty name then.
  return nowSelectMode == ArenaModeType::PvP ? ArenaSetting::MaxPlayersPerPvPRoom : ArenaSetting::MaxPlayersPerPvERoom;
}

std::string ArenaController::Lobby() const {
  return nowSelectMode == ArenaModeType::PvP ? "PvP" : nowSelectMode == ArenaModeType::PvE ? "PvE" : "";
}

// --- A broken line ---

void ArenaController::OpenFatalErrorPopup() {
  // The flag is not put back, so several screens that watch the same error lead to one popup.
  if (std::exchange(isOpenedFatalErrorPopup, true)) return;
  UI::ApiPopupUtility::OpenReloadArenaPopup("", Localize("Messages/ArenaFatalError")).Subscribe();
}

Subscription ArenaController::OpenPopupOnFatalError() {
  return fatalError.First(std::mem_fn(&Failure::IsFatal)).Subscribe([this] { OpenFatalErrorPopup(); }).AddTo(this);
}

void ArenaController::OnConnectFailed(RoomFailure cause) { OnConnectionFailed(cause); }
void ArenaController::OnConnectionFailed(RoomFailure cause) { fatalError.Set({true, QV::Detail::TextOf(cause)}); }
// This sets no fatal error. ReachLobby notices a lost line through IsLineDown instead.
void ArenaController::OnDisconnected() { Events::ArenaDisconnectedRoomServiceEvent::Get().PublishScene(); }

// --- Finding a room ---

Observable<Unit> ArenaController::ConnectAndJoinLobby(const std::string& soughtRoom) {
  // bind_front copies the name, so the caller's string may be gone when the routine runs. Share
  // lets subscribers of the same observable wait on one run.
  return Engine::FromRoutine<Unit>(std::bind_front(&ArenaController::ReachLobby, this, soughtRoom)).Share();
}

Routine ArenaController::ReachLobby(std::string soughtRoom, Engine::Observer<Unit> observer, Engine::CancelFlag isCancelled) {
  // Each wait below ends on success, on a broken line or on cancellation. A cancelled run returns
  // without a value or an error; a broken one marks the scene as fatal and throws to whoever
  // waits.
  const auto giveUpIfBroken = [this](const char* message) {
    if (!IsBroken()) return;
    fatalError.Set({true, ""});
    throw Exceptions::ArenaException(message);
  };
  // The service is connecting when Connect returns. Without this step a service still disconnected
  // would count as broken in the wait that follows.
  if (!Service().IsConnecting() && !Service().IsConnected()) RoomLine::Connect();
  co_await Engine::Until{[&] { return Service().IsReady() || IsBroken() || isCancelled; }};
  if (isCancelled) co_return;
  giveUpIfBroken("The room service does not answer");

  JoinLobby();
  // A break during this wait is not thrown here: the next wait then ends at once, and the check
  // after it throws.
  co_await Engine::Until{[&] { return Service().InLobby() || IsBroken() || isCancelled; }};
  if (isCancelled) co_return;
  if (!soughtRoom.empty()) Engine::RoomPlaces::Seek(soughtRoom);
  co_await Engine::Until{[&] { return !Engine::RoomPlaces::IsSeeking() || IsBroken() || isCancelled; }};
  if (isCancelled) co_return;
  giveUpIfBroken("ロビーへの接続に失敗しました");
  observer.OnNext({});
  observer.OnCompleted();
}

// Nothing in this class takes a fatal error back, so after one, each further attempt of this
// controller to reach the lobby fails.
bool ArenaController::IsBroken() const { return fatalError.Value().IsFatal || IsLineDown(); }

void ArenaController::JoinLobby() { Service().JoinLobby(Lobby()); }
void ArenaController::LeaveLobby() { Service().LeaveLobby(); }
void ArenaController::LeaveRoom() { Service().LeaveRoom(); }

void ArenaController::Disconnect() {
  // The test makes repeated calls harmless, as when Initialize comes here twice.
  if (Service().IsConnecting() || Service().IsConnected()) Service().Disconnect();
}

// For rank 12 and quest 301 this keeps public rooms with quest 301 and a lower limit of at most
// 12. The keys compared are among the LobbyProperties that CreateRoom gives; a new condition needs
// its key there too.
std::string ArenaController::SqlLobbyFilter(std::uint16_t userRank, std::uint32_t questId) {
  return Engine::Format("{0} = {1} AND {2} = {3} AND {4} <= {5}", RoomKeys::Disclosure, static_cast<int>(DisclosureRangeType::Public),
                        RoomKeys::QuestId, questId, RoomKeys::LowerLimitRank, userRank);
}

void ArenaController::MatchmakingJoinRoom(std::uint16_t userRank, const Models::Quest& quest) {
  // Limit and lobby follow from the mode, so ChangeMode has to come before this, as before
  // JoinLobby and CreateRoom.
  Service().JoinRandomRoom(MaxPlayersPerRoom(), Lobby(), SqlLobbyFilter(userRank, quest.Id));
}

std::optional<Engine::RoomCard> ArenaController::FindJoinableRoom(std::string_view roomName) {
  for (const Engine::RoomCard& room : Service().Rooms())
    if (room.Name == roomName && room.IsOpen && room.MemberCount < room.MaxMembers && RoomInfo::Of(room.Properties).Admits(OwnRank()))
      return room;
  return std::nullopt;
}

// The order decides what is told: a room that is both closed and full is said to be in battle. An
// open room with a place left, which refuses the player for his rank, is reported as not found.
const char* ArenaController::WhyNotJoinable(const std::string& roomName) {
  const auto room = Engine::RoomPlaces::CardOf(roomName);
  if (!room) return "Messages/NotFoundRoom";
  if (!room->IsOpen) return "Messages/Room_InBattle";
  return room->MemberCount < room->MaxMembers ? "Messages/NotFoundRoom" : "Messages/Room_Full";
}

void ArenaController::DirectJoinRoom(const std::string& roomName) {
  // A refusal found here sends the same message as one from the service, so screens need only one
  // way to handle it.
  if (FindJoinableRoom(roomName))
    Service().JoinRoom(roomName);
  else
    Events::PvEJoinRoomFailedEvent::Get().PublishScene();
}

void ArenaController::CreateRoom(const std::string& roomId, std::uint32_t roomSeed, const std::string& roomBid,
                                 const Models::Quest& quest) {
  using namespace RoomKeys;
  // A new room is private, so the matchmaking filter passes it over until the master opens it to
  // the public. Seed and quest are widened because an unsigned 32-bit value such as 4294967295
  // does not fit a signed one of that size.
  Service().CreateRoom(roomId,
                       {.MaxMembers = MaxPlayersPerRoom(),
                        .Properties = {{Seed, std::int64_t{roomSeed}},
                                       {BattleId, roomBid},
                                       {Mode, static_cast<std::uint8_t>(nowSelectMode)},
                                       {MasterRank, OwnRank()},
                                       {Disclosure, static_cast<std::uint8_t>(DisclosureRangeType::Private)},
                                       {MasterAccountId, OwnAccountId()},
                                       {QuestId, std::int64_t{quest.Id}},
                                       {LowerLimitRank, ArenaSetting::DefaultLowerLimitRank}},
                        .LobbyProperties = {Mode, Disclosure, QuestId, LowerLimitRank}},
                       Lobby());
}

void ArenaController::OnCreateRoomFailed(RoomFailure) { Events::PvECreateRoomFailedEvent::Get().PublishScene(); }
void ArenaController::OnJoinRoomFailed(RoomFailure) { Events::PvEJoinRoomFailedEvent::Get().PublishScene(); }
void ArenaController::OnRandomJoinFailed(RoomFailure) { Events::PvERandomJoinRoomFailedEvent::Get().PublishScene(); }

// --- Coming and going ---

void ArenaController::OnJoinedRoom() {
  // The master counts as ready from the start, while others have to say so themselves.
  player.SetReady(IsMaster());
  // The player's own arrival takes the same path as that of others, so screens hear one kind of
  // message.
  OnMemberJoined(Service().LocalMember());
}

void ArenaController::OnMemberJoined(const RoomMemberPtr& member) { Events::PvEJoinedRoomEvent::Get(member).PublishScene(); }

void ArenaController::OnLeftRoom() {
  // An order ends with its room; if the flag stayed, StartBattle would do nothing in the next one.
  isOrderingStart = false;
  Events::PvELeftRoomEvent::Get(OwnAccountId()).PublishScene();
}

// By the account that the service vouches for: what a member calls himself might be another's name.
void ArenaController::OnMemberLeft(const RoomMemberPtr& member) { Events::PvELeftRoomEvent::Get(member->AccountId()).PublishScene(); }

// This message and the refresh messages below do not say what changed, so their hearers must read
// the state anew.
void ArenaController::OnRoomPropertiesChanged(const Engine::PropertyTable&) { Events::ArenaRoomRefreshEvent::Get().PublishScene(); }

void ArenaController::OnMemberPropertiesChanged(const RoomMemberPtr&, const Engine::PropertyTable&) {
  Events::ArenaPlayerRefreshEvent::Get().PublishScene();
}
void ArenaController::OnMemberRests(const RoomMemberPtr&) { Events::ArenaPlayerRefreshEvent::Get().PublishScene(); }
void ArenaController::OnMemberBack(const RoomMemberPtr&) { Events::ArenaPlayerRefreshEvent::Get().PublishScene(); }

void ArenaController::OnMasterChanged(const RoomMemberPtr& master) {
  const MemberInfo info = MemberInfo::Of(*master);
  // An order under way belonged to the former master, and must not block one by the new.
  isOrderingStart = false;
  if (master->IsLocal()) {
    // Each member gets this callback, but only the new master writes, so the room has a single
    // writer.
    Service().SetRoom({{RoomKeys::MasterAccountId, master->AccountId()}, {RoomKeys::MasterRank, info.Rank}});
    // The former master may have closed the room and gone before his order arrived. No start is
    // recorded then, and the room admits again; after an order it stays closed.
    SetAdmitting(!isOrderedBattleStart.Value());
    player.SetReady(true);
  }
  // Another player's name is escaped, or markup in it would be read as part of the toast's text.
  Toast::Toaster::RegisterSystemToastMessage(master->IsLocal()
                                                 ? Localize("Messages/RoomMasterChanged_Myself")
                                                 : Localize("Messages/RoomMasterChanged_Other", Engine::RichText::Escape(info.Name)));
  Events::PvESwitchRoomMaster::Get(master->AccountId()).PublishScene();
}

// --- The master's rights. Only the keys that change are sent: a whole table that comes late would put old values back ---

void ArenaController::SwitchRoomDisclosureRange() {
  using enum DisclosureRangeType;
  if (!IsMaster()) return;
  const auto type = static_cast<std::uint8_t>(RoomInfo::Current().Disclosure == Private ? Public : Private);
  // The property holds the state, also for those who join later; the call after it only brings the
  // toast.
  Service().SetRoom({{RoomKeys::Disclosure, type}});
  synchronizer->Call("NotifyRoomDisclosureRangeChangedRPC", Engine::RpcTarget::AllInOrder, type);
}

void ArenaController::NotifyRoomDisclosureRangeChangedRPC(std::uint8_t type, const Engine::RoomMember& sender) {
  // Tested at the receiver too, because the test in SwitchRoomDisclosureRange runs only at the
  // caller.
  if (!sender.IsMaster()) return;
  // A value that is neither of the two falls through and shows nothing.
  switch (static_cast<DisclosureRangeType>(type)) {
    case DisclosureRangeType::Public: return Toast::Toaster::RegisterSystemToastMessage(Localize("Messages/ArenaRoomStatus_Opened"));
    case DisclosureRangeType::Private: return Toast::Toaster::RegisterSystemToastMessage(Localize("Messages/ArenaRoomStatus_Closed"));
  }
}

void ArenaController::ChangeRoomJoinSetting(int lowerLimitRank) {
  if (IsMaster()) Service().SetRoom({{RoomKeys::LowerLimitRank, lowerLimitRank}});
}

void ArenaController::ChangeMasterClient(const RoomMemberPtr& otherPlayer) {
  if (!IsMaster()) return;
  Service().SetMaster(otherPlayer);
  // The former master is an ordinary member again and has to declare himself ready. The new one is
  // made ready in his own OnMasterChanged.
  player.SetReady(false);
}

void ArenaController::ChangePvEStartPossibleMinimumPlayerNum(std::uint32_t num) {
  // 0 becomes 1, and a number above the room's limit becomes that limit. The value stays with this
  // player and is not sent to the room.
  pveStartPossibleMinimumPlayerNum.Set(std::clamp<std::uint32_t>(num, 1, ArenaSetting::MaxPlayersPerPvERoom));
}

// While the order is on its way, a second one would give the members different battles.
void ArenaController::StartBattle() {
  // The master is tested first, so a call by anybody else does not take the lock. The exchange
  // lets the first call through and turns away the next until the flag is cleared.
  if (IsMaster() && !std::exchange(isOrderingStart, true)) OrderStart();
}

Routine ArenaController::OrderStart() {
  // Closed before the request, so that nobody joins while the seed is on its way.
  SetAdmitting(false);
  Service().SetRoom({{RoomKeys::MasterAccountId, OwnAccountId()}, {RoomKeys::MasterRank, OwnRank()}});
  const Protocol::PveNewSeedRequest call = CallToBattle();
  const auto answer = co_await Networking::Ask(call);
  // During the wait the request may have failed or the mastership moved on. In both cases the lock
  // is released and nothing is ordered; on success it stays, so that no second order follows.
  isOrderingStart = answer && IsMaster();
  if (!isOrderingStart) co_return;
  const std::int64_t seed = answer->Payload.Seed;
  // The properties go out before the call, so that the order's data is on its way to the members
  // ahead of the signal to start.
  Service().SetRoom(OrderOf(call, answer->Payload));
  synchronizer->Call("StartBattleRPC", Engine::RpcTarget::AllInOrder, seed, answer->Payload.Bid);
}

void ArenaController::StartBattleRPC(std::int64_t newSeed, const std::string& newBid, const Engine::RoomMember& sender) {
  if (!sender.IsMaster()) return;
  // Set before the message, so that its hearers already find it true. It is not set back: the next
  // scene's controller begins with false.
  isOrderedBattleStart.Set(true);
  // The seed travels as a signed 64-bit number and is narrowed here: 4294967295 comes out
  // unchanged, while a larger one would lose its upper bits.
  Events::PvEStartBattleEvent::Get(static_cast<std::uint32_t>(newSeed), newBid).PublishScene();
}

}  // namespace Radez::QV::Coop
