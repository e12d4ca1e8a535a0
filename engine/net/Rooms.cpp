#include "engine/net/Rooms.h"

#include "engine/core/Clock.h"
#include "engine/core/ErrorHook.h"
#include "engine/core/FrameLoop.h"
#include "engine/core/SceneObject.h"
#include "engine/core/Transform.h"
#include "engine/data/BuiltIn.h"
#include "engine/data/Log.h"
#include "engine/data/Text.h"

namespace Engine {

REGISTER(NetworkView)

namespace {

const FrameLoop::Hook hook(
    Phase::OutsideWork, [] { RoomService::Get().Dispatch(); }, 10);

// "C1 = 0 AND C3 <= 25". Anything else fits nothing.
bool Fits(const PropertyTable& properties, std::string_view filter) {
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

std::unordered_multimap<std::string, RemoteCalls::Caller>& Calls() {
  static auto* calls = new std::unordered_multimap<std::string, RemoteCalls::Caller>();
  return *calls;
}

}  // namespace

void RoomService::Connect(std::shared_ptr<RoomLink> newLink, std::string newAccount, std::string gameVersion) {
  if (state != RoomState::Uninitialized && state != RoomState::Disconnected && state != RoomState::Disconnecting) return;
  isOffline = false;
  link = std::move(newLink);
  account = std::move(newAccount);
  version = std::move(gameVersion);
  state = RoomState::Connecting;
}

void RoomService::Disconnect() {
  if (state == RoomState::Uninitialized || state == RoomState::Disconnected) {
    state = RoomState::Disconnected;
    return;
  }
  if (InRoom() || state == RoomState::LeavingRoom) {
    if (link && !roomName.empty()) link->Append(roomName, {.What = RoomEvent::Kind::Left, .Member = LocalMember()->Id()});
    EndRoom();
  }
  lobby.clear();
  link = nullptr;
  // Alone there is nobody to take leave of, and the mode stays on.
  state = RoomState::Disconnected;
  Tell([](RoomListener& listener) { listener.OnDisconnected(); });
}

void RoomService::SetOffline(bool value) {
  if (isOffline == value) return;
  if (value && IsConnected()) Disconnect();
  isOffline = value;
  if (!value && state != RoomState::Uninitialized) {
    if (InRoom()) EndRoom();
    state = RoomState::Disconnected;
  }
}

void RoomService::JoinLobby(std::string name) {
  if (state != RoomState::Connected) return;
  lobby = std::move(name);
  state = RoomState::InLobby;
  Tell([](RoomListener& listener) { listener.OnJoinedLobby(); });
}

void RoomService::LeaveLobby() {
  if (!InLobby()) return;
  lobby.clear();
  state = RoomState::Connected;
}

std::vector<RoomCard> RoomService::Rooms() const {
  if (!InLobby() || !link) return {};
  std::vector<RoomCard> cards = link->Cards(version + lobby);
  std::erase_if(cards, [](const RoomCard& card) { return !card.IsVisible; });
  return cards;
}

void RoomService::Say(RoomEvent event) {
  event.Member = event.Member ? event.Member : LocalMember()->Id();
  if (link) return link->Append(roomName, std::move(event));
  event.Account = account;
  Fold(event);
}

void RoomService::JoinRoom(const std::string& name) {
  if (isOffline) {
    // Joining makes the room, and all of it is true when the call returns.
    if (InRoom()) EndRoom();
    state = RoomState::JoiningRoom;
    roomName = name;
    wish = Wish::Join;
    Fold({.What = RoomEvent::Kind::Created, .Account = account, .Options = {}});
    Fold({.What = RoomEvent::Kind::Joined, .Account = account, .Properties = LocalMember()->properties});
    return;
  }
  if (state != RoomState::Connected && state != RoomState::InLobby) return;
  state = RoomState::JoiningRoom;
  roomName = name;
  position = 0;
  lastMember = 0;
  if (wish == Wish::None) wish = Wish::Join;
  if (!link->Read(name, 0)) return FailJoin(RoomFailure::Missing);
  link->Append(name, {.What = RoomEvent::Kind::Joined, .Properties = LocalMember()->properties});
}

void RoomService::CreateRoom(const std::string& name, RoomOptions newOptions, std::string newLobby) {
  if (isOffline) return JoinRoom(name);
  if (state != RoomState::Connected && state != RoomState::InLobby) return;
  wish = Wish::Create;
  roomName = name;
  if (link->Read(name, 0)) {
    state = RoomState::JoiningRoom;
    return FailJoin(RoomFailure::NameTaken);
  }
  roomLobby = newLobby.empty() ? lobby : std::move(newLobby);
  link->Append(name, {.What = RoomEvent::Kind::Created, .Properties = newOptions.Properties, .Options = newOptions, .Method = roomLobby});
  JoinRoom(name);
}

void RoomService::JoinRandomRoom(int maxMembers, const std::string& wantedLobby, const std::string& filter) {
  if (state != RoomState::Connected && state != RoomState::InLobby) return;
  const std::vector<RoomCard> cards = link->Cards(version + wantedLobby);
  const RoomCard* best = nullptr;
  for (const RoomCard& card : cards) {
    const bool fits = card.IsOpen && card.IsVisible && card.MaxMembers == maxMembers && card.MemberCount < card.MaxMembers &&
                      Fits(card.Properties, filter);
    if (fits && (!best || card.MemberCount > best->MemberCount)) best = &card;
  }
  wish = Wish::Random;
  if (best) return JoinRoom(std::string(best->Name));
  state = RoomState::JoiningRoom;
  FailJoin(RoomFailure::Missing);
}

void RoomService::FailJoin(RoomFailure failure) {
  const Wish wanted = std::exchange(wish, Wish::None);
  // Told, and over, with the next dispatch: screens see the busy state for a frame at least.
  messages.push_back([failure, wanted](RoomListener& listener) {
    if (wanted == Wish::Create)
      listener.OnCreateRoomFailed(failure);
    else if (wanted == Wish::Random)
      listener.OnRandomJoinFailed(failure);
    else
      listener.OnJoinRoomFailed(failure);
  });
  roomName.clear();
  roomProperties.clear();
  members.clear();
}

void RoomService::LeaveRoom() {
  if (!InRoom()) return;
  if (isOffline) {
    EndRoom();
    state = RoomState::Connected;
    return;
  }
  Say({.What = RoomEvent::Kind::Left});
  state = RoomState::LeavingRoom;
}

void RoomService::EndRoom() {
  if (members.size() == 1 && link && !roomName.empty()) link->Hide(roomName);
  members.clear();
  roomName.clear();
  roomProperties.clear();
  position = 0;
  lastMember = lastMade = 0;
  readNumbers.clear();
  LocalMember();
  local->id = 0;
  local->isMaster = false;
  Tell([](RoomListener& listener) { listener.OnLeftRoom(); });
}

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
  if (!InRoom()) return;
  for (const auto& [key, value] : changes) roomProperties[key] = value;  // the writer reads his own value back at once
  Say({.What = RoomEvent::Kind::RoomProperties, .Properties = changes});
}

void RoomService::SetLocal(const PropertyTable& changes) {
  LocalMember();
  for (const auto& [key, value] : changes) local->properties[key] = value;
  if (InRoom()) Say({.What = RoomEvent::Kind::MemberProperties, .Properties = changes});
}

void RoomService::SetOpen(bool value) {
  if (!InRoom() || !local->isMaster) return;
  options.IsOpen = value;
  Say({.What = RoomEvent::Kind::Flags, .Options = options});
}

void RoomService::SetVisible(bool value) {
  if (!InRoom() || !local->isMaster) return;
  options.IsVisible = value;
  Say({.What = RoomEvent::Kind::Flags, .Options = options});
}

void RoomService::SetMaster(const RoomMemberPtr& member) {
  if (InRoom() && local->isMaster && member) Say({.What = RoomEvent::Kind::Master, .View = member->Id()});
}

void RoomService::Listen(const Ref<Component>& listener) { listeners.push_back(listener); }

void RoomService::Call(int view, const std::string& method, RpcTarget target, std::vector<CallValue> arguments) {
  if (!InRoom()) return;
  const bool isHere = target == RpcTarget::All || (target == RpcTarget::Master && local->isMaster);
  if (isHere || (isOffline && target == RpcTarget::AllInOrder)) RemoteCalls::Run(FindView(view), method, arguments, *local);
  if (!isOffline && !(target == RpcTarget::Master && local->isMaster))
    Say({.What = RoomEvent::Kind::Call,
         .View = view,
         .Method = method,
         .Arguments = std::move(arguments),
         .Target = static_cast<std::uint8_t>(target)});
}

namespace {

constexpr float streamPause = 0.1f;
constexpr int viewsOfMember = 100'000;  // ids never meet: each member counts in his own range

}  // namespace

RoomService::~RoomService() {
  for (const auto& [id, view] : views)
    if (view) view->service = nullptr;
}

Ref<SceneObject> RoomService::MakeCopy(const std::string& path, vec3 position, quat rotation, int id, const RoomMemberPtr& owner) {
  const Ref<SceneObject> original = BuiltIn::Load<SceneObject>(path);
  if (!original || !original->GetComponent<NetworkView>()) {
    Log::Error("{0} is no template of an object for rooms", path);
    return {};
  }
  const Ref<SceneObject> copy = Instantiate(original, {}, {.Position = position, .Rotation = rotation});
  NetworkView& view = *copy->GetComponent<NetworkView>();
  view.OnDestroyed();  // it has entered the game's service under a number of that one's
  view.service = this;
  view.SetId(id);
  view.SetOwner(owner);
  return copy;
}

Ref<NetworkView> RoomService::FindView(int id) const {
  const auto found = views.find(id);
  return found == views.end() ? Ref<NetworkView>() : found->second;
}

std::vector<Ref<NetworkView>> RoomService::Views() const {
  std::vector<Ref<NetworkView>> all;
  for (const auto& [id, view] : views) all.push_back(view);
  return all;
}

Ref<SceneObject> RoomService::Create(const std::string& path, vec3 position, quat rotation) {
  return Create(path, position, rotation, false);
}
Ref<SceneObject> RoomService::CreateRoomObject(const std::string& path, vec3 position, quat rotation) {
  return LocalMember()->IsMaster() ? Create(path, position, rotation, true) : Ref<SceneObject>();
}

Ref<SceneObject> RoomService::Create(const std::string& path, vec3 position, quat rotation, bool isRoomObject) {
  if (!InRoom()) return {};
  const int id = local->id * viewsOfMember + ++lastMade;
  const Ref<SceneObject> copy = MakeCopy(path, position, rotation, id, isRoomObject ? nullptr : RoomMemberPtr(local));
  if (copy && link)
    Say({.What = RoomEvent::Kind::Made,
         .View = id,
         .Method = path,
         .Arguments = {position, rotation.w, vec3(rotation.x, rotation.y, rotation.z)},
         .Target = isRoomObject});
  return copy;
}

void RoomService::Destroy(const Ref<SceneObject>& object) {
  const Ref<NetworkView> view = object ? object->GetComponent<NetworkView>() : Ref<NetworkView>();
  if (!view || (!view->IsMine() && view->Owner())) return;
  if (InRoom() && link) Say({.What = RoomEvent::Kind::Destroyed, .View = view->Id()});
  Engine::Destroy(object);
}

void RoomService::ExchangeStreams() {
  if (!link || !InRoom() || members.size() < 2) return;
  for (const RoomSnapshot& snapshot : link->Newest(roomName)) {
    const Ref<NetworkView> view = FindView(snapshot.View);
    const RoomMemberPtr owner = view ? (view->OwnerId() ? view->Owner() : Master()) : nullptr;
    std::uint32_t& read = readNumbers[snapshot.View];
    if (!owner || owner->IsLocal() || owner->AccountId() != snapshot.Account || snapshot.Number <= read) continue;
    read = snapshot.Number;
    RoomStream stream(snapshot.Values);
    if (const Ref<RoomStreamer> streamer = view->GetComponent<RoomStreamer>()) Guarded([&] { streamer->OnRoomSerializeView(stream); });
  }
  sinceStream += Clock::RealFrameTime();
  if (sinceStream < streamPause) return;
  sinceStream = 0;
  ++streamNumber;
  for (const Ref<NetworkView>& view : Views()) {
    const Ref<RoomStreamer> streamer = view && view->IsMine() ? view->GetComponent<RoomStreamer>() : Ref<RoomStreamer>();
    if (!streamer) continue;
    RoomStream stream;
    Guarded([&] { streamer->OnRoomSerializeView(stream); });
    link->Stream(roomName, {.View = view->Id(), .Number = streamNumber, .Values = stream.Values()});
  }
}

void RoomService::ChooseMaster() {
  if (members.empty() || Master()) return;
  const auto next = std::ranges::min_element(members, {}, [](const auto& member) { return member->id; });
  (*next)->isMaster = true;
  Tell([member = RoomMemberPtr(*next)](RoomListener& listener) { listener.OnMasterChanged(member); });
}

// The master keeps the room's card in the lobby. It is a hint: the log decides.
void RoomService::RefreshCard() {
  if (!link || !InRoom() || !local->isMaster) return;
  RoomCard card{.Name = roomName,
                .Lobby = version + roomLobby,
                .MemberCount = static_cast<int>(members.size()),
                .MaxMembers = options.MaxMembers,
                .IsOpen = options.IsOpen,
                .IsVisible = options.IsVisible,
                .Properties = {}};
  for (const std::string& key : options.LobbyProperties)
    if (const auto found = roomProperties.find(key); found != roomProperties.end()) card.Properties.insert(*found);
  link->Show(card);
}

void RoomService::Fold(const RoomEvent& event) {
  using Kind = RoomEvent::Kind;
  const bool isIn = InRoom() || state == RoomState::LeavingRoom;
  const std::shared_ptr<RoomMember> sender = FindMember(event.Member);
  // Only the member itself speaks as itself; who leaves may be declared gone by others.
  const bool isTrue = sender && (sender->account == event.Account || event.What == Kind::Left);
  switch (event.What) {
    case Kind::Created:
      options = event.Options;
      roomProperties = event.Properties;
      roomLobby = event.Method;
      return;
    case Kind::Joined: {
      const int id = ++lastMember;
      const bool isOwn = !isIn && event.Account == account && state == RoomState::JoiningRoom;
      if (!options.IsOpen || static_cast<int>(members.size()) >= options.MaxMembers) {
        if (isOwn) FailJoin(options.IsOpen ? RoomFailure::Full : RoomFailure::Closed);
        return;
      }
      LocalMember();
      const auto member = isOwn ? local : std::make_shared<RoomMember>();
      member->id = id;
      member->account = event.Account;
      if (!isOwn) member->properties = event.Properties;
      member->isMaster = members.empty();
      members.push_back(member);
      if (isOwn) {
        state = RoomState::InRoom;
        wish = Wish::None;
        Tell([](RoomListener& listener) { listener.OnJoinedRoom(); });
      } else if (isIn) {
        Tell([member = RoomMemberPtr(member)](RoomListener& listener) { listener.OnMemberJoined(member); });
      }
      return RefreshCard();
    }
    case Kind::Left:
      if (!isTrue) return;
      if (sender->isLocal) {
        EndRoom();
        state = RoomState::Connected;
        return;
      }
      std::erase(members, sender);
      if (isIn) Tell([member = RoomMemberPtr(sender)](RoomListener& listener) { listener.OnMemberLeft(member); });
      sender->isMaster = false;
      ChooseMaster();
      return RefreshCard();
    case Kind::RoomProperties:
      if (!isTrue) return;
      for (const auto& [key, value] : event.Properties) roomProperties[key] = value;
      if (isIn) Tell([changed = event.Properties](RoomListener& listener) { listener.OnRoomPropertiesChanged(changed); });
      return RefreshCard();
    case Kind::MemberProperties:
      if (!isTrue) return;
      for (const auto& [key, value] : event.Properties) sender->properties[key] = value;
      if (isIn)
        Tell([member = RoomMemberPtr(sender), changed = event.Properties](RoomListener& listener) {
          listener.OnMemberPropertiesChanged(member, changed);
        });
      return;
    case Kind::Flags:
      if (!isTrue || !sender->isMaster) return;
      options.IsOpen = event.Options.IsOpen;
      options.IsVisible = event.Options.IsVisible;
      return RefreshCard();
    case Kind::Master: {
      const auto next = FindMember(event.View);
      if (!isTrue || !sender->isMaster || !next) return;
      sender->isMaster = false;
      next->isMaster = true;
      if (isIn) Tell([member = RoomMemberPtr(next)](RoomListener& listener) { listener.OnMasterChanged(member); });
      return;
    }
    case Kind::Call: {
      const auto target = static_cast<RpcTarget>(event.Target);
      if (!isIn || !isTrue || (sender->isLocal && target != RpcTarget::AllInOrder) || (target == RpcTarget::Master && !local->isMaster))
        return;
      RemoteCalls::Run(FindView(event.View), event.Method, event.Arguments, *sender);
      return;
    }
    case Kind::Made: {
      const vec3* position = event.Arguments.size() == 3 ? std::get_if<vec3>(&event.Arguments[0]) : nullptr;
      const float* w = position ? std::get_if<float>(&event.Arguments[1]) : nullptr;
      const vec3* axis = w ? std::get_if<vec3>(&event.Arguments[2]) : nullptr;
      const bool isRoomObject = event.Target != 0;
      if (!isIn || !isTrue || sender->isLocal || !axis || event.View / viewsOfMember != sender->id || (isRoomObject && !sender->isMaster))
        return;
      MakeCopy(event.Method, *position, quat(*w, axis->x, axis->y, axis->z), event.View, isRoomObject ? nullptr : RoomMemberPtr(sender));
      return;
    }
    case Kind::Destroyed: {
      const Ref<NetworkView> view = isIn && isTrue && !sender->isLocal ? FindView(event.View) : Ref<NetworkView>();
      if (!view) return;
      const bool isOwners = view->OwnerId() ? view->OwnerId() == sender->id || !view->Owner() : sender->isMaster;
      if (isOwners) Engine::Destroy(Ref<SceneObject>(view->Host()));
      return;
    }
  }
}

void RoomService::Dispatch() {
  if (state == RoomState::Connecting) {
    state = RoomState::Connected;
    Tell([](RoomListener& listener) { listener.OnConnected(); });
  }
  const auto tell = [this] {
    while (!messages.empty()) {
      std::erase_if(listeners, [](const Ref<Component>& listener) { return !listener; });
      for (const Told& message : std::exchange(messages, {}))
        for (const Ref<Component>& listener : std::vector(listeners))
          if (const Ref<RoomListener> hearing = listener.As<RoomListener>()) Guarded([&] { message(*hearing); });
    }
  };
  if (state == RoomState::JoiningRoom && roomName.empty()) state = lobby.empty() ? RoomState::Connected : RoomState::InLobby;
  // Told event by event: what one changes is seen by those who hear of it before the next comes.
  while (link && !roomName.empty()) {
    const RoomEvent* event = link->Read(roomName, position);
    if (!event) break;
    ++position;
    Fold(RoomEvent(*event));
    if (InRoom()) tell();
  }
  tell();
  ExchangeStreams();
}

void NetworkView::OnCreated() { SetId(id == 0 ? Service().NextViewId() : id); }

void NetworkView::OnDestroyed() {
  auto& views = Service().views;
  if (const auto found = views.find(id); found != views.end() && found->second == this) views.erase(found);
}

void NetworkView::SetId(int value) {
  OnDestroyed();
  id = value;
  Service().views[id] = Ref<NetworkView>(this);
}

RoomMemberPtr NetworkView::Owner() const { return Service().FindMember(owner); }

bool NetworkView::IsMine() const {
  const RoomService& room = Service();
  return !room.members.empty() && room.local && (owner ? owner == room.local->Id() : room.local->IsMaster());
}

bool RemoteCalls::Add(std::string_view name, Caller caller) {
  Calls().emplace(std::string(name), std::move(caller));
  return true;
}

void RemoteCalls::Run(const Ref<NetworkView>& view, const std::string& method, const std::vector<CallValue>& arguments,
                      const RoomMember& sender) {
  if (!view) return;  // a client that still loads, or an object that has gone
  const auto [first, last] = Calls().equal_range(method);
  for (const Ref<Component>& component : view->GetComponents<Component>())
    for (auto call = first; call != last; ++call) {
      if (!component) continue;
      try {
        if (call->second(*component, arguments, sender)) return;
      } catch (const WrongArguments& error) {
        return Log::Warn("The call {0} from another member was dropped: {1}", method, error.what());
      } catch (...) { return ReportError(std::current_exception()); }
    }
}

}  // namespace Engine
