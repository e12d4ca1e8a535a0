// What the members of a room share besides its properties: objects, and calls on them.
#include "engine/core/ErrorHook.h"
#include "engine/data/Log.h"
#include "engine/data/Text.h"
#include "engine/data/content/BuiltIn.h"
#include "engine/net/RoomMoments.h"
#include "engine/net/RoomStay.h"

namespace Engine {

REGISTER(NetworkView)

namespace {

// One name may have several callers, which Run asks in turn. The keys are views into the names
// given to Add, so those must outlive the table.
std::unordered_multimap<std::string_view, RemoteCalls::Caller>& Calls() {
  static auto* calls = new std::unordered_multimap<std::string_view, RemoteCalls::Caller>();
  return *calls;
}

std::map<std::int32_t, std::string_view>& Numbers() {
  static auto* numbers = new std::map<std::int32_t, std::string_view>();
  return *numbers;
}

// Marks a number whose name is unknown here: 7 becomes "#7" in NameOf, and NumberOf reads 7 out of
// it again, so the call can be passed on unharmed.
constexpr char standIn = '#';

}  // namespace

// AllInOrder is not run here while online: it runs when it comes back in the log, at the same
// place in the order as for the others. Offline nothing comes back, so it runs at once. A master's
// call to the master stays here and is not sent.
void RoomService::Call(int view, std::string_view method, RpcTarget target, CallValues arguments) {
  if (!InRoom()) return;
  const bool isHere = target == RpcTarget::All || (target == RpcTarget::Master && local->isMaster);
  // It is sent before it runs here: what it sets off must reach the others behind it.
  if (!isOffline && !(isHere && target == RpcTarget::Master)) {
    RoomEvent event{.What = RoomEvent::Kind::Call,
                    .View = view,
                    .Method = std::string(method),
                    .Arguments = {arguments.begin(), arguments.end()},
                    .Target = static_cast<std::uint8_t>(target)};
    // Show lets the call wait for the next snapshot, Say puts it into the log.
    RoomMoments::Has(method) ? stay->Show(std::move(event)) : stay->Say(std::move(event));
  }
  if (isHere || (isOffline && target == RpcTarget::AllInOrder)) RemoteCalls::Run(FindView(view), method, arguments, *local);
}

Ref<SceneObject> RoomService::MakeCopy(const std::string& path, vec3 position, quat rotation, int id, const RoomMemberPtr& owner) {
  const Ref<SceneObject> original = BuiltIn::Load<SceneObject>(path);
  if (!original || !original->GetComponent<NetworkView>()) {
    Log::Error("{0} is no template of an object for rooms", path);
    return {};
  }
  // It sleeps below an inactive parent until it knows whose it is: its components ask when they are created.
  const Ref<SceneObject> cradle = NewObject("cradle");
  cradle->SetActive(false);
  const Ref<SceneObject> copy = Instantiate(original, cradle->Transform(), {.Position = position, .Rotation = rotation});
  NetworkView& view = *copy->GetComponent<NetworkView>();
  // The service comes before the id, because SetId enters the view into the table of its service.
  view.service = this;
  view.SetId(id);
  view.SetOwner(owner);
  // The copy has to be out of the cradle before that is destroyed.
  copy->Transform()->SetParent({}, false);
  Engine::Destroy(cradle);
  return copy;
}

Ref<NetworkView> RoomService::FindView(int id) const {
  const auto found = views.find(id);
  return found == views.end() ? Ref<NetworkView>() : found->second;
}

// A list of its own, so that the table may change while a caller goes through it and runs
// components.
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
  const int id = stay->NextObjectId();
  const Ref<SceneObject> copy = MakeCopy(path, position, rotation, id, isRoomObject ? nullptr : RoomMemberPtr(local));
  // Asked again, since the components of the copy have run by now and may have left the room. The
  // rotation travels as w and then the axis, in the order in which FoldOnObject reads it.
  if (copy && InRoom() && !isOffline)
    stay->Say({.What = RoomEvent::Kind::Made,
               .View = id,
               .Method = path,
               .Arguments = {position, rotation.w, vec3(rotation.x, rotation.y, rotation.z)},
               .Target = isRoomObject});
  return copy;
}

// Leaves alone what has no view, and what belongs to another member who is still in the room.
void RoomService::Destroy(const Ref<SceneObject>& object) {
  const Ref<NetworkView> view = object ? object->GetComponent<NetworkView>() : Ref<NetworkView>();
  if (!view || (!view->IsMine() && view->Owner())) return;
  if (InRoom() && !isOffline) stay->Say({.What = RoomEvent::Kind::Destroyed, .View = view->Id()});
  Engine::Destroy(object);
}

// An id that MakeCopy has set is kept; a view without one gets the next from its service.
void NetworkView::OnCreated() { SetId(id == 0 ? Service().NextViewId() : id); }

void NetworkView::OnDestroyed() {
  auto& views = Service().views;
  // Another view may have taken the id since; its entry must stay.
  if (const auto found = views.find(id); found != views.end() && found->second == this) views.erase(found);
}

// The old entry goes first, while id still holds the key under which it is found.
void NetworkView::SetId(int value) {
  OnDestroyed();
  id = value;
  Service().views[id] = Ref<NetworkView>(this);
}

RoomMemberPtr NetworkView::Owner() const { return Service().FindMember(owner); }

// An owner of 0 stands for the room itself, whose objects are the master's.
bool NetworkView::IsMine() const {
  const RoomService& room = Service();
  return !room.members.empty() && room.local && (owner ? owner == room.local->Id() : room.local->IsMaster());
}

// The same name may come again with another caller. Two names with one number are a clash: NameOf
// then gives the first of them for both.
bool RemoteCalls::Add(std::string_view name, Caller caller) {
  Calls().emplace(name, std::move(caller));
  const auto [known, isNew] = Numbers().emplace(RoomMoments::NumberOf(name), name);
  if (!isNew && known->second != name) Log::Error("The calls {0} and {1} have the same number", name, known->second);
  return true;
}

// FNV-1a.
std::int32_t RoomMoments::NumberOf(std::string_view method) {
  if (method.starts_with(standIn)) return Parse<std::int32_t>(method.substr(1)).value_or(0);
  std::uint32_t number = 2'166'136'261;
  // Without the cast a letter above 127 would be negative where char is signed, and the number
  // would differ between platforms.
  for (const char letter : method) number = (number ^ static_cast<unsigned char>(letter)) * 16'777'619;
  return static_cast<std::int32_t>(number);
}

std::string RoomMoments::NameOf(std::int32_t number) {
  const auto known = Numbers().find(number);
  return known == Numbers().end() ? standIn + std::to_string(number) : std::string(known->second);
}

void RemoteCalls::CheckCount(CallValues values, std::size_t wanted) {
  if (values.size() != wanted) throw WrongArguments("it takes another number of arguments");
}

// A caller that returns false leaves the call to the next of that name; the first that returns
// true ends the search. Wrong arguments end it too, with a warning, and other exceptions are
// reported here, so none of them reaches who reads the log.
void RemoteCalls::Run(const Ref<NetworkView>& view, std::string_view method, CallValues arguments, const RoomMember& sender) {
  if (!view) return;  // a client that still loads, or an object that has gone
  const Ref<SceneObject> object = view->Host();
  const auto [first, last] = Calls().equal_range(method);
  for (auto call = first; call != last; ++call) {
    try {
      if (call->second(*object, arguments, sender)) return;
    } catch (const WrongArguments& error) {
      return Log::Warn("The call {0} from another member was dropped: {1}", method, error.what());
    } catch (...) { return ReportError(std::current_exception()); }
  }
}

}  // namespace Engine
