/*
 * Keeps one client's way through connection, lobby and room as a single state, and tells listeners
 * what comes of it. A call changes the state, notes a wish or says something to the room's log;
 * what comes over the line is answered later, in Dispatch, which polls the link, serves the lobby
 * and then the stay, and at last hands the collected messages to the listeners. Waiting is
 * measured from the line's WaitingSince, and a wait that lasts too long ends the connection.
 * Offline there is no line, and a room is folded without a link.
 */
#include "engine/net/Rooms.h"

#include "engine/core/ErrorHook.h"
#include "engine/core/FrameLoop.h"
#include "engine/data/Text.h"
#include "engine/device/App.h"
#include "engine/net/RoomStay.h"

namespace Engine {
namespace {

// For a connection, a lobby's list, or the echo of one's own joining or leaving.
constexpr Seconds longestWait = 8s;

const FrameLoop::Hook hook(
    Phase::OutsideWork, [] { RoomService::Get().Dispatch(); }, 10);
const App::Company company([] { return RoomService::Get().InRoom() && !RoomService::Get().IsOffline(); });

// "C1 = 0 AND C3 <= 25". Anything else fits nothing.
bool Fits(const PropertyTable& properties, std::string_view filter) {
  // An empty filter fits everything. "C1 = 0 AND C3 <= 25" is cut at " AND ", five letters long,
  // and each part at its first two spaces into key, sign and number.
  while (!filter.empty()) {
    const auto end = filter.find(" AND ");
    const std::string_view part = filter.substr(0, end);
    filter = end == std::string_view::npos ? "" : filter.substr(end + 5);
    const auto first = part.find(' '), second = part.find(' ', first + 1);
    if (first == std::string_view::npos || second == std::string_view::npos) return false;
    const auto found = properties.find(part.substr(0, first));
    const std::string_view sign = part.substr(first + 1, second - first - 1);
    const auto wanted = Parse<std::int64_t>(part.substr(second + 1));
    if (found == properties.end() || !wanted) return false;
    // Whatever its width.
    const auto number = std::visit(
        [](const auto& value) -> std::optional<std::int64_t> {
          if constexpr (std::is_integral_v<std::decay_t<decltype(value)>>)
            return static_cast<std::int64_t>(value);
          else
            return std::nullopt;
        },
        found->second);
    if (!number || !(sign == "=" ? *number == *wanted : sign == "<=" && *number <= *wanted)) return false;
  }
  return true;
}

struct RoomSearch {
  int MaxMembers;
  std::string Lobby, Filter;

  // Takes the fullest room, and of equally full ones the one with the smaller Since. That is why
  // the two Since stand crossed: 3 members since 50 beat 3 since 80, as (3, 80) > (3, 50). Without
  // a fitting room it is null.
  const RoomCard* BestOf(const std::vector<RoomCard>& cards) const {
    const RoomCard* best = nullptr;
    for (const RoomCard& card : cards) {
      const bool fits = card.Lobby == Lobby && card.IsOpen && card.IsVisible && card.MaxMembers == MaxMembers &&
                        card.MemberCount < card.MaxMembers && Fits(card.Properties, Filter);
      if (fits && (!best || std::pair(card.MemberCount, best->Since) > std::pair(best->MemberCount, card.Since))) best = &card;
    }
    return best;
  }
};

}  // namespace

// What lasts as long as one connection.
struct RoomService::Line {
  std::shared_ptr<RoomLink> Link;
  std::string Version;
  Seconds WaitingSince{};
  std::optional<std::string> Lobby;            // joined, or on the way there
  std::optional<std::vector<RoomCard>> Cards;  // of all lobbies, once they are complete
  bool IsWatching = false;
  std::optional<RoomSearch> Search;  // that waits for the cards
  void (RoomListener::*OnRefused)(RoomFailure) = nullptr;

  // Clients of different versions never meet.
  std::string Address(const std::string& name) const { return Version + '/' + name; }

  void WatchAsNeeded() {
    // The cards are watched while a lobby or a search needs them. On a change the old ones are
    // dropped, so that they are not taken for a complete list, and the wait for new ones starts
    // over.
    const bool isNeeded = Lobby || Search;
    if (std::exchange(IsWatching, isNeeded) == isNeeded) return;
    Cards.reset();
    Link->WatchCards(isNeeded);
    WaitingSince = Link->Now();
  }
};

RoomService::RoomService() = default;

RoomService::~RoomService() {
  for (const auto& [id, view] : views)
    if (view) view->service = nullptr;
}

// --- The connection ---

void RoomService::BecomeBusy(RoomState busy) {
  state = busy;
  // The next Dispatch clears this and does not serve the line, so a busy state can be seen for a
  // frame before an answer ends it.
  isStateNew = true;
  if (line) line->WaitingSince = line->Link->Now();
}

void RoomService::Connect(std::shared_ptr<RoomLink> newLink, std::string newAccount, std::string gameVersion) {
  // Who disconnects and connects at once would otherwise still be Disconnecting, and the line
  // below would turn him away.
  FinishDisconnecting();
  if (state != RoomState::Uninitialized && state != RoomState::Disconnected) return;
  isOffline = false;
  account = std::move(newAccount);
  line = std::make_unique<Line>(Line{.Link = std::move(newLink), .Version = std::move(gameVersion)});
  BecomeBusy(RoomState::Connecting);
}

void RoomService::Disconnect() {
  if (state == RoomState::Uninitialized) state = RoomState::Disconnected;
  if (state == RoomState::Disconnected || state == RoomState::Disconnecting) return;
  if (stay && line && state != RoomState::LeavingRoom) stay->Say({.What = RoomEvent::Kind::Left});
  EndStay();
  line = nullptr;
  BecomeBusy(RoomState::Disconnecting);
  if (isOffline) FinishDisconnecting();  // alone there is nobody to take leave of, and the mode stays on
}

void RoomService::FinishDisconnecting() {
  if (state != RoomState::Disconnecting) return;
  state = RoomState::Disconnected;
  isStateNew = false;
  Tell([](RoomListener& listener) { listener.OnDisconnected(); });
}

void RoomService::Lose(RoomFailure failure) {
  // Chosen before Disconnect changes the state it depends on.
  const auto callback = IsConnecting() ? &RoomListener::OnConnectFailed : &RoomListener::OnConnectionFailed;
  Tell([callback, failure](RoomListener& listener) { (listener.*callback)(failure); });
  Disconnect();
  FinishDisconnecting();
}

// Going offline takes leave of the line at once, without waiting a frame. Coming back only drops
// the room he had alone: the state becomes Disconnected without OnDisconnected.
void RoomService::SetOffline(bool value) {
  if (isOffline == value) return;
  if (value) {
    if (line) Disconnect();
    FinishDisconnecting();
  } else if (state != RoomState::Uninitialized) {
    EndStay();
    state = RoomState::Disconnected;
  }
  isOffline = value;
}

void RoomService::Dispatch() {
  if (!std::exchange(isStateNew, false)) {
    FinishDisconnecting();
    if (line) ServeLine();
  }
  TellListeners();
}

void RoomService::ServeLine() {
  line->Link->Poll();
  if (IsConnecting() && line->Link->IsOpen()) {
    state = RoomState::Connected;
    Tell([](RoomListener& listener) { listener.OnConnected(); });
  }
  ServeLobby();
  ServeStay();  // what has come is read, also when the line broke behind it
  // A listener or a failure in ServeStay may have ended the line or begun a new wait, so line is
  // asked for again before it is used.
  if (!line || isStateNew) return;
  const bool isWaiting = IsBusy() || (line->IsWatching && !line->Cards);
  if (const auto failure = line->Link->Failure())
    Lose(*failure);
  else if (isWaiting && line->Link->Now() - line->WaitingSince > longestWait)
    Lose(IsConnecting() ? RoomFailure::Unreachable : RoomFailure::LostLine);
}

void RoomService::Listen(const Ref<Component>& listener) { listeners.push_back(listener); }

void RoomService::TellListeners() {
  while (!messages.empty()) {
    std::erase_if(listeners, [](const Ref<Component>& listener) { return !listener; });
    // Both are taken out or copied first, because a listener may cause new messages or call Listen
    // while he hears. New messages go out in the next round, and a new listener hears from the
    // next message on.
    for (const Told& message : std::exchange(messages, {}))
      for (const Ref<Component>& listener : std::vector(listeners))
        if (const Ref<RoomListener> hearing = listener.As<RoomListener>()) Guarded([&] { message(*hearing); });
  }
}

// --- The lobby ---

void RoomService::JoinLobby(std::string name) {
  // One is in the lobby only when the cards have come; until then the state stays Connected, and
  // ServeLobby changes it.
  if (!line || state != RoomState::Connected) return;
  line->Lobby = std::move(name);
  line->WatchAsNeeded();
}

void RoomService::LeaveLobby() {
  if (!MayJoin()) return;
  line->Lobby.reset();
  line->WatchAsNeeded();
  state = RoomState::Connected;
}

std::vector<RoomCard> RoomService::Rooms() const {
  if (!InLobby()) return {};
  std::vector<RoomCard> cards = *line->Cards;
  // A card's Lobby holds the version too, so rooms of other versions drop out here. Closed and
  // full rooms stay in the list.
  std::erase_if(cards, [lobby = line->Address(*line->Lobby)](const RoomCard& card) { return card.Lobby != lobby || !card.IsVisible; });
  return cards;
}

RoomLink* RoomStay::LobbyOf(const RoomService& room) { return room.InLobby() ? room.line->Link.get() : nullptr; }
std::optional<RoomCard> RoomStay::CardIn(const RoomService& room, const std::string& name) {
  if (!room.InLobby()) return std::nullopt;
  const std::string lobby = room.line->Address(*room.line->Lobby);
  // Unlike Rooms, this finds a hidden room too.
  for (const RoomCard& card : *room.line->Cards)
    if (card.Name == name && card.Lobby == lobby) return card;
  return std::nullopt;
}
std::string RoomStay::AddressIn(const RoomService& room, const std::string& name) { return room.line->Address(name); }

void RoomService::ServeLobby() {
  if (!line->IsWatching) return;
  if (auto cards = line->Link->NewCards()) {
    // Outside the lobby Rooms is empty before and after, so the first cards are announced below,
    // with the joining.
    const std::vector<RoomCard> before = Rooms();
    line->Cards = std::move(cards);
    if (Rooms() != before) Tell([](RoomListener& listener) { listener.OnRoomListChanged(); });
  }
  if (!line->Cards) return;
  // A search is taken out and so answered once. best points into Cards, which WatchAsNeeded may
  // reset, so that comes last.
  if (const auto search = std::exchange(line->Search, std::nullopt)) {
    if (const RoomCard* best = search->BestOf(*line->Cards))
      Knock(best->Name, {.What = RoomEvent::Kind::Joined});
    else
      FailJoin(RoomFailure::Missing);
    line->WatchAsNeeded();
  } else if (state == RoomState::Connected) {
    state = RoomState::InLobby;
    Tell([](RoomListener& listener) { listener.OnJoinedLobby(); });
    Tell([](RoomListener& listener) { listener.OnRoomListChanged(); });
  }
}

// --- Joining and leaving ---

void RoomService::Knock(const std::string& name, RoomEvent event) {
  roomName = name;
  // His properties go with the knock, so the log has them from his first event on.
  event.Properties = LocalMember()->Properties();
  stay = std::make_shared<RoomStay>(*this, line ? line->Link : nullptr, line ? line->Address(name) : name);
  stay->Say(std::move(event));
}

void RoomService::JoinRoom(const std::string& name) {
  if (isOffline) {
    EndStay();
    return Knock(name, {.What = RoomEvent::Kind::Created});
  }
  if (!MayJoin()) return;
  BecomeBusy(RoomState::JoiningRoom);
  line->OnRefused = &RoomListener::OnJoinRoomFailed;
  Knock(name, {.What = RoomEvent::Kind::Joined});
}

void RoomService::CreateRoom(const std::string& name, RoomOptions newOptions, std::string lobby) {
  if (isOffline) return JoinRoom(name);
  if (!MayJoin()) return;
  BecomeBusy(RoomState::JoiningRoom);
  line->OnRefused = &RoomListener::OnCreateRoomFailed;
  // A Created event carries its room's lobby in Method, with the version in front, as in "7/duel".
  // If none is named it is the lobby he has joined.
  Knock(name, {.What = RoomEvent::Kind::Created,
               .Options = std::move(newOptions),
               .Method = line->Address(lobby.empty() ? line->Lobby.value_or("") : lobby)});
}

void RoomService::JoinRandomRoom(int maxMembers, const std::string& lobby, const std::string& filter) {
  if (!MayJoin()) return;
  BecomeBusy(RoomState::JoiningRoom);
  line->OnRefused = &RoomListener::OnRandomJoinFailed;
  // Unlike CreateRoom, this takes the lobby as given and does not fall back to the joined one.
  // ServeLobby does the search once the cards are complete.
  line->Search = RoomSearch{maxMembers, line->Address(lobby), filter};
  line->WatchAsNeeded();
}

void RoomService::FailJoin(RoomFailure failure) {
  EndStay();
  state = line->Lobby && line->Cards ? RoomState::InLobby : RoomState::Connected;
  Tell([callback = line->OnRefused, failure](RoomListener& listener) { (listener.*callback)(failure); });
}

void RoomService::LeaveRoom() {
  if (!InRoom()) return;
  if (isOffline) {
    EndStay();
    state = RoomState::Connected;
    return;
  }
  // The stay goes on until the log gives this back; ServeStay then sees that he is out and ends
  // it.
  stay->Say({.What = RoomEvent::Kind::Left});
  BecomeBusy(RoomState::LeavingRoom);
}

void RoomService::EndStay() {
  if (!stay) return;
  std::exchange(stay, nullptr)->End();
  members.clear();
  roomName.clear();
  roomProperties.clear();
  options = {};
  local->isMaster = false;
  // An id of 0 means that he never got in; a refused knock thus ends without OnLeftRoom.
  if (std::exchange(local->id, 0) != 0) Tell([](RoomListener& listener) { listener.OnLeftRoom(); });
}

void RoomService::ServeStay() {
  if (stay && line && !isStateNew) stay->MendLine();
  // Whoever hears of an event may end the stay, or begin another.
  const std::shared_ptr<RoomStay> served = stay;
  // served keeps the stay alive even if a listener ends it in the middle of the loop.
  const auto goesOn = [&] { return served && served == stay && !isStateNew; };
  const auto leave = [this] {
    EndStay();
    state = RoomState::Connected;
  };
  while (goesOn() && served->FoldNext() && served == stay) {
    if (const auto refusal = served->Refusal()) return FailJoin(*refusal);
    // Out without having asked for it counts as a lost line; out after LeaveRoom is what he waited
    // for.
    if (served->IsOut() && state != RoomState::LeavingRoom) return Lose(RoomFailure::LostLine);
    if (served->IsOut()) return leave();
    // The line is good for as long as something keeps coming.
    if (line) line->WaitingSince = line->Link->Now();
    if (!InRoom()) continue;
    line->Lobby.reset();
    line->WatchAsNeeded();
    TellListeners();  // event by event: what one changes is seen by those who hear of it before the next comes
  }
  if (!goesOn()) return;
  // Asked again because the link can refuse without an event to fold.
  if (const auto refusal = served->Refusal())
    return state == RoomState::LeavingRoom ? leave() : InRoom() ? Lose(*refusal) : FailJoin(*refusal);
  if (InRoom()) served->LookAfterOthers();
}

// --- Members and properties ---

RoomMemberPtr RoomService::LocalMember() {
  if (!local) {
    local = std::make_shared<RoomMember>();
    local->isLocal = true;
  }
  local->account = account;
  return local;
}

std::vector<RoomMemberPtr> RoomService::OtherMembers() const {
  std::vector<RoomMemberPtr> others;
  for (const auto& member : members)
    if (!member->isLocal) others.push_back(member);
  return others;
}

RoomMemberPtr RoomService::Master() const {
  for (const auto& member : members)
    if (member->isMaster) return member;
  return nullptr;
}

std::shared_ptr<RoomMember> RoomService::FindMember(int id) const {
  for (const auto& member : members)
    if (member->id == id) return member;
  return nullptr;
}

void RoomService::SetRoom(const PropertyTable& changes) {
  if (InRoom() && local->isMaster) stay->WriteRoom(changes);
}

void RoomService::SetLocal(const PropertyTable& changes) {
  LocalMember();
  // Takes hold at once, in a room or not; a later Knock brings the whole table along, while a stay
  // that already runs is told only the changes.
  for (const auto& [key, value] : changes) local->properties[key] = value;
  if (stay) stay->Say({.What = RoomEvent::Kind::MemberProperties, .Properties = changes});
}

void RoomService::SetOpen(bool value) {
  // Both flags are written together, so the one that is not meant is repeated as it stands.
  if (InRoom() && local->isMaster) stay->WriteFlags(value, options.IsVisible);
}

void RoomService::SetVisible(bool value) {
  if (InRoom() && local->isMaster) stay->WriteFlags(options.IsOpen, value);
}

void RoomService::SetMaster(const RoomMemberPtr& member) {
  // Nothing changes in this line itself: another becomes master when the event is folded.
  if (InRoom() && local->isMaster && member) stay->Say({.What = RoomEvent::Kind::Master, .Member = member->Id()});
}

}  // namespace Engine
