#pragma once
// Rooms in which players act together: battles and the home town run in one, alone or with others.
//
// A room is an ordered log of events. Every client folds the same log into members, master and properties, and so comes to the same
// result: a join that comes too late is refused by everybody, and no server takes part in a decision. Alone, in offline mode, events
// are folded inside the call. RoomStay holds the rules of that fold, RoomLink carries the log.
#include <map>
#include <variant>

#include "engine/core/Component.h"
#include "engine/core/Single.h"
#include "engine/data/Bytes.h"

namespace Engine {

class NetworkView;
class RoomLink;
class RoomService;
class RoomStay;
struct RoomEvent;

using PropertyValue = std::variant<std::uint8_t, bool, std::int32_t, std::int64_t, float, std::string, Bytes>;
using PropertyTable = std::map<std::string, PropertyValue, std::less<>>;

// What travels with a remote call. Texts and lists may be none.
using CallValue = std::variant<std::monostate, std::uint8_t, bool, std::int32_t, std::int64_t, float, std::string, Bytes,
                               std::vector<std::int32_t>, vec3>;
using CallValues = std::span<const CallValue>;

class RoomMember {
public:
  int Id() const { return id; }  // never used again in the room
  const std::string& AccountId() const { return account; }
  bool IsLocal() const { return isLocal; }
  bool IsMaster() const { return isMaster; }
  // None when missing or of another type.
  template <class T>
  std::optional<T> Get(std::string_view key) const {
    const auto found = properties.find(key);
    const T* value = found == properties.end() ? nullptr : std::get_if<T>(&found->second);
    return value ? std::optional(*value) : std::nullopt;
  }
  const PropertyTable& Properties() const { return properties; }

private:
  friend class RoomService;
  friend class RoomStay;
  int id = 0;
  std::string account;
  bool isLocal = false, isMaster = false;
  PropertyTable properties;
};
using RoomMemberPtr = std::shared_ptr<const RoomMember>;

struct RoomOptions {
  int MaxMembers = 4;
  PropertyTable Properties;
  std::vector<std::string> LobbyProperties;  // names of those that the lobby shows
  bool IsOpen = true, IsVisible = true;
};

struct RoomCard {
  std::string Name, Lobby;
  int MemberCount = 0, MaxMembers = 0;
  bool IsOpen = true, IsVisible = true;
  PropertyTable Properties;
  std::int64_t Since = 0;  // lower for an older room

  bool operator==(const RoomCard&) const = default;
};

enum class RoomState : std::uint8_t {
  Uninitialized,
  Disconnected,
  Connecting,
  Authenticating,
  Connected,
  InLobby,
  JoiningRoom,
  LeavingRoom,
  InRoom,
  Disconnecting,
};
enum class RoomFailure : std::uint8_t { Unreachable, LostLine, Refused, Missing, Closed, Full, NameTaken };
ENUM_NAMES(RoomFailure, Unreachable, LostLine, Refused, Missing, Closed, Full, NameTaken)

// A component that hears of the room: it registers itself when it is created, and is gone with its object. Called once a frame.
struct RoomListener {
  virtual void OnConnected() {}
  virtual void OnConnectFailed(RoomFailure) {}
  virtual void OnConnectionFailed(RoomFailure) {}
  virtual void OnDisconnected() {}
  virtual void OnJoinedLobby() {}
  virtual void OnRoomListChanged() {}
  virtual void OnCreateRoomFailed(RoomFailure) {}
  virtual void OnJoinRoomFailed(RoomFailure) {}
  virtual void OnRandomJoinFailed(RoomFailure) {}
  virtual void OnJoinedRoom() {}
  virtual void OnLeftRoom() {}
  virtual void OnMemberJoined(const RoomMemberPtr&) {}
  virtual void OnMemberLeft(const RoomMemberPtr&) {}
  virtual void OnRoomPropertiesChanged(const PropertyTable& /*changed*/) {}
  virtual void OnMemberPropertiesChanged(const RoomMemberPtr&, const PropertyTable& /*changed*/) {}
  virtual void OnMasterChanged(const RoomMemberPtr&) {}

protected:
  ~RoomListener() = default;
};

// What a view tells of itself many times a second: the owner writes, the others read in the same order. Only the newest counts.
class RoomStream {
public:
  RoomStream() = default;
  explicit RoomStream(std::vector<CallValue> received) : values(std::move(received)), isWriting(false) {}
  bool IsWriting() const { return isWriting; }
  template <class T>
  void Write(T value) {
    values.emplace_back(std::move(value));
  }
  // A WrongArguments error where the owner wrote something else.
  template <class T>
  T Read();
  // The same line for both directions.
  template <class T>
  void Pass(T& value) {
    if (isWriting)
      Write(value);
    else
      value = Read<T>();
  }
  const std::vector<CallValue>& Values() const { return values; }

private:
  std::vector<CallValue> values;
  std::size_t next = 0;
  bool isWriting = true;
};

// A component beside a NetworkView that has something to stream.
class RoomStreamer {
public:
  virtual void OnRoomSerializeView(RoomStream& stream) = 0;

protected:
  ~RoomStreamer() = default;
};

enum class RpcTarget : std::uint8_t { All, Others, Master, AllInOrder };

class RoomService {
public:
  static RoomService& Get() { return Single<RoomService>(); }
  RoomService();
  RoomService(const RoomService&) = delete;
  RoomService& operator=(const RoomService&) = delete;
  ~RoomService();

  RoomState State() const { return state; }
  bool IsConnecting() const { return state == RoomState::Connecting || state == RoomState::Authenticating; }
  bool IsConnected() const { return state >= RoomState::Connected && state <= RoomState::InRoom; }
  bool IsReady() const { return state == RoomState::Connected || state == RoomState::InLobby || state == RoomState::InRoom; }
  bool IsBusy() const {
    return IsConnecting() || state == RoomState::JoiningRoom || state == RoomState::LeavingRoom || state == RoomState::Disconnecting;
  }
  bool InLobby() const { return state == RoomState::InLobby; }
  bool InRoom() const { return state == RoomState::InRoom; }
  bool IsOffline() const { return isOffline; }

  // Online, whatever begins here ends in a later frame, and a busy state is seen for one whole frame at least.
  void Connect(std::shared_ptr<RoomLink> newLink, std::string newAccount, std::string gameVersion);
  void Disconnect();
  // On: any line is dropped, and the next join makes a room of one's own, all inside the call.
  void SetOffline(bool value);

  void JoinLobby(std::string name = "");
  void LeaveLobby();
  std::vector<RoomCard> Rooms() const;  // of the joined lobby
  void JoinRoom(const std::string& name);
  void CreateRoom(const std::string& name, RoomOptions options = {}, std::string lobby = "");
  // "C1 = 0 AND C3 <= 25": the fullest room of exactly that size, then the oldest.
  void JoinRandomRoom(int maxMembers, const std::string& lobby, const std::string& filter);
  void LeaveRoom();

  const std::string& RoomName() const { return roomName; }
  const PropertyTable& RoomProperties() const { return roomProperties; }
  const RoomOptions& Options() const { return options; }
  template <class T>
  std::optional<T> GetRoom(std::string_view key) const {
    const auto found = roomProperties.find(key);
    const T* value = found == roomProperties.end() ? nullptr : std::get_if<T>(&found->second);
    return value ? std::optional(*value) : std::nullopt;
  }
  void SetRoom(const PropertyTable& changes);  // merges; by the master only, like the next three
  void SetOpen(bool value);
  void SetVisible(bool value);
  void SetMaster(const RoomMemberPtr& member);

  // There without a connection too. In order of joining, the same for everybody.
  RoomMemberPtr LocalMember();
  void SetLocal(const PropertyTable& changes);
  std::vector<RoomMemberPtr> Members() const { return {members.begin(), members.end()}; }
  std::vector<RoomMemberPtr> OtherMembers() const;
  RoomMemberPtr Master() const;

  void Listen(const Ref<Component>& listener);
  void Call(int view, std::string_view method, RpcTarget target, CallValues arguments);
  void Call(int view, std::string_view method, RpcTarget target, std::initializer_list<CallValue> arguments) {
    Call(view, method, target, CallValues(arguments));
  }
  int NextViewId() { return ++lastView; }
  // Its own copies: the scene's views belong to the game's service, and what a service makes belongs to that one.
  Ref<NetworkView> FindView(int id) const;
  std::vector<Ref<NetworkView>> Views() const;

  // Makes an object of a built-in template for everybody, complete here when the call returns. It needs a NetworkView. The room's own
  // objects are made by the master and follow that role.
  Ref<SceneObject> Create(const std::string& path, vec3 position, quat rotation = quat(1, 0, 0, 0));
  Ref<SceneObject> CreateRoomObject(const std::string& path, vec3 position, quat rotation = quat(1, 0, 0, 0));
  // Removes every copy: by the owner, and by anybody once he has left.
  void Destroy(const Ref<SceneObject>& object);

  // Reads what came and calls the listeners; once a frame.
  void Dispatch();

private:
  friend class NetworkView;
  friend class RoomStay;
  struct Line;
  using Told = std::function<void(RoomListener&)>;
  void Tell(Told message) { messages.push_back(std::move(message)); }
  void TellListeners();

  void BecomeBusy(RoomState busy);
  bool MayJoin() const { return line && (state == RoomState::Connected || state == RoomState::InLobby); }
  void Knock(const std::string& name, RoomEvent event);
  void FailJoin(RoomFailure failure);
  void EndStay();
  void FinishDisconnecting();
  void Lose(RoomFailure failure);
  void ServeLine();
  void ServeLobby();
  void ServeStay();

  Ref<SceneObject> Create(const std::string& path, vec3 position, quat rotation, bool isRoomObject);
  Ref<SceneObject> MakeCopy(const std::string& path, vec3 position, quat rotation, int id, const RoomMemberPtr& owner);
  std::shared_ptr<RoomMember> FindMember(int id) const;

  std::string account = "0";
  RoomState state = RoomState::Uninitialized;
  bool isOffline = false;
  bool isStateNew = false;  // no frame has seen it yet
  std::unique_ptr<Line> line;
  std::shared_ptr<RoomStay> stay;
  std::string roomName;
  RoomOptions options;
  PropertyTable roomProperties;
  std::vector<std::shared_ptr<RoomMember>> members;
  std::shared_ptr<RoomMember> local;
  int lastView = 1000;
  std::map<int, Ref<NetworkView>> views;
  std::vector<Ref<Component>> listeners;
  std::vector<Told> messages;
};

// Makes an object the same one for all members. Those of a scene carry fixed ids.
class NetworkView : public Component {
  FIELDS(NetworkView, (int, id))

public:
  void OnCreated() override;
  void OnDestroyed() override;
  RoomService& Service() const { return service ? *service : RoomService::Get(); }  // the client whose copy this is
  int Id() const { return id; }
  void SetId(int value);
  RoomMemberPtr Owner() const;  // none: the room
  void SetOwner(const RoomMemberPtr& value) { owner = value ? value->Id() : 0; }
  bool IsMine() const;                   // the room's are the master's
  int OwnerId() const { return owner; }  // 0: the room
  template <class... Arguments>
  void Call(std::string_view method, RpcTarget target, const Arguments&... arguments) const {
    Service().Call(id, method, target, {CallValue(arguments)...});
  }
  static Ref<NetworkView> Find(int id) { return RoomService::Get().FindView(id); }
  static std::vector<Ref<NetworkView>> All() { return RoomService::Get().Views(); }

private:
  friend class RoomService;
  RoomService* service = nullptr;
  int owner = 0;
};

// Methods that other members may call: REMOTE_CALLS(CharacterAnimation, PlayRPC). A last parameter `const RoomMember&` is who calls.
// Wrong arguments are dropped and logged.
namespace RemoteCalls {
// False: the object has no component of its class.
using Caller = std::function<bool(const SceneObject&, CallValues, const RoomMember& sender)>;
bool Add(std::string_view name, Caller caller);  // a name that stays
void Run(const Ref<NetworkView>& view, std::string_view method, CallValues arguments, const RoomMember& sender);
struct WrongArguments : std::runtime_error {
  using std::runtime_error::runtime_error;
};
// For who answers a call: what does not fit is a WrongArguments error.
void CheckCount(CallValues values, std::size_t wanted);
template <class T>
T Argument(CallValues values, std::size_t index) {
  const CallValue& value = values[index];
  if constexpr (std::is_same_v<T, std::string> || std::is_same_v<T, Bytes> || std::is_same_v<T, std::vector<std::int32_t>>) {
    if (std::holds_alternative<std::monostate>(value)) return T();
  }
  if (const T* fitting = std::get_if<T>(&value)) return *fitting;
  throw WrongArguments("argument " + std::to_string(index + 1) + " is of another type");
}
}  // namespace RemoteCalls

template <class T>
T RoomStream::Read() {
  const T* value = next < values.size() ? std::get_if<T>(&values[next]) : nullptr;
  if (!value) throw RemoteCalls::WrongArguments("the stream has another value here");
  ++next;
  return *value;
}

#define REMOTE_CALLS(Type, ...) \
  [[maybe_unused]] static const bool HOUSE_JOIN(remoteCalls, __COUNTER__) = (HOUSE_FOR_EACH(HOUSE_REMOTE_CALL, Type, __VA_ARGS__) true);
#define HOUSE_REMOTE_CALL(Type, name) ::Engine::RemoteCalls::Add(#name, ::Engine::Detail::RemoteCaller<Type>(&Type::name)),

namespace Detail {
template <class T, class Result, class Owner, class... Parameters>
RemoteCalls::Caller RemoteCaller(Result (Owner::*method)(Parameters...)) {
  return [method](const SceneObject& object, CallValues values, const RoomMember& sender) {
    T* target = object.GetComponent<T>().Get();
    if (!target) return false;
    RemoteCalls::CheckCount(values, (0 + ... + (std::is_same_v<std::decay_t<Parameters>, RoomMember> ? 0 : 1)));
    std::size_t index = 0;
    const auto read = [&]<class P>(std::type_identity<P>) -> decltype(auto) {
      if constexpr (std::is_same_v<P, RoomMember>)
        return (sender);
      else
        return RemoteCalls::Argument<P>(values, index++);
    };
    // Braces keep the order.
    const std::tuple<decltype(read(std::type_identity<std::decay_t<Parameters>>()))...> arguments{
        read(std::type_identity<std::decay_t<Parameters>>())...};
    std::apply([&](const auto&... each) { (target->*method)(each...); }, arguments);
    return true;
  };
}
}  // namespace Detail

}  // namespace Engine
