/*
 * Keeps this member's picture of a room by folding one log of events, which all members read in
 * the same order and judge by the same rules. What he does goes out through Say and counts as
 * agreed only when it comes back through FoldNext; his own writes to the room show at once and are
 * counted until their echo. Without a link, Say folds the event directly, so that a room offline
 * obeys the same fold. Beside the log, LookAfterOthers exchanges snapshots of views and momentary
 * calls, and turns the silence of others into complaints, which the log then judges.
 */
#include "engine/net/RoomStay.h"

#include "engine/audio/Hush.h"
#include "engine/core/Clock.h"
#include "engine/core/ErrorHook.h"
#include "engine/data/Crypto.h"
#include "engine/net/RoomLimits.h"
#include "engine/net/RoomMoments.h"

namespace Engine {
namespace {

constexpr float snapshotPause = 0.1f;
constexpr double repetitionPause = 2;     // of a view that stands still
// Member 3 has the ids from 300000 to 399999.
constexpr int objectsOfMember = 100'000;  // ids never meet: each member counts in his own range
// This is 21473. The one taken off keeps (id + 1) * objectsOfMember, the end of a member's range,
// within an int: 21474 * 100000 still fits.
constexpr int highestMember = std::numeric_limits<int>::max() / objectsOfMember - 1;

// A cut of half a minute must end in time to find a way back.
constexpr Seconds silenceToDoubt = 7s, silenceToRest = 10s, silenceToBeGone = 45s;
// Measured between the times of events in the log, so that all members come to the same verdict.
// The silences above leave room for it: 10 s is 3 s after the doubt at 7 s, and 45 s is 35 s after
// the rest began.
constexpr Seconds timeToAnswer = 2.5s, longestRest = 30s;
// Without the master all enemies stand still.
constexpr Seconds silenceOfMaster = 2s, timeForMaster = 1.2s;
// A complaint that comes too early changes nothing, so it is repeated. A master silent since 0 is
// doubted at about 2 s; of the repetitions at 2.5, 3 and 3.5 s, the last is the first to come more
// than 1.2 s after the doubt.
constexpr Seconds complaintPause = 500ms;
constexpr Seconds longestEcho = 500ms;  // what comes later than that behind its time is past

std::int64_t InMicroseconds(Seconds time) { return std::llround(time.count() * 1e6); }
Seconds FromMicroseconds(std::int64_t time) { return Seconds(static_cast<double>(time) / 1e6); }

// Tells this stay from an earlier one under the same account, whose late words FindSender then no
// longer takes for his.
std::int32_t NewToken() {
  std::int32_t token;
  std::memcpy(&token, RandomBytes(sizeof token).data(), sizeof token);
  return token;
}

// As far as the room keeps it.
void Merge(PropertyTable& table, const PropertyTable& changes) {
  for (const auto& [key, value] : changes) {
    const auto* text = std::get_if<std::string>(&value);
    const auto* bytes = std::get_if<Bytes>(&value);
    const std::size_t length = key.size() + (text ? text->size() : bytes ? bytes->size() : 0);
    // A full table takes no new key, but the keys it has may still change. Values other than text
    // and bytes count only by the length of their key.
    if (length <= RoomLimits::LengthOfAProperty && (table.contains(key) || table.size() < RoomLimits::Properties)) table[key] = value;
  }
}

}  // namespace

// --- Asked from outside ---

bool RoomPlaces::IsResting(const RoomMember& member, const RoomService& room) {
  const RoomStay* stay = RoomStay::Of(room);
  return stay && stay->IsResting(member.Id());
}
bool RoomPlaces::IsReconnecting(const RoomService& room) {
  const RoomStay* stay = RoomStay::Of(room);
  return stay && stay->IsBehind();
}
void RoomPlaces::HoldObjects(bool isHolding, RoomService& room) { RoomStay::HoldObjects(room, isHolding); }
bool RoomPlaces::AreObjectsHeld(const RoomService& room) {
  const RoomStay* stay = RoomStay::Of(room);
  return stay && stay->AreObjectsHeld();
}
void RoomPlaces::Seek(const std::string& name, RoomService& room) {
  if (RoomLink* lobby = RoomStay::LobbyOf(room)) lobby->Seek(RoomStay::AddressIn(room, name));
}
bool RoomPlaces::IsSeeking(const RoomService& room) {
  RoomLink* lobby = RoomStay::LobbyOf(room);
  return lobby && lobby->IsSeeking();
}
std::optional<RoomCard> RoomPlaces::CardOf(const std::string& name, const RoomService& room) { return RoomStay::CardIn(room, name); }

RoomStay::RoomStay(RoomService& room, std::shared_ptr<RoomLink> link, const std::string& address)
    : room(room), link(std::move(link)), token(NewToken()) {
  // The parameter of the same name has been moved from, so the member must be asked. No link means
  // a room offline.
  if (!this->link) return;
  this->link->Follow(address);
  isThrough = this->link->IsThrough();
}

void RoomStay::End() {
  // The member is emptied before the link is told, so a second End does nothing.
  if (link) std::exchange(link, nullptr)->Follow("");
}

// --- Speaking ---

void RoomStay::Say(RoomEvent event) {
  // What goes over the link gets a rising number and stays in unheard until it has come back, so
  // that MendLine can send it again. Offline there is no number, and the account is filled in here
  // because the event is folded on the spot.
  event.Token = token;
  if (link) {
    event.Number = ++lastSaid;
    link->Append(event);
    unheard.push_back(std::move(event));
  } else {
    event.Account = room.account;
    Fold(event);
  }
}

void RoomStay::MendLine() {
  // Acts only at the moment when the line goes from down to up.
  const bool wasThrough = std::exchange(isThrough, link->IsThrough());
  if (wasThrough || !isThrough) return;
  // Some of these may have reached the log before the cut. Their numbers are unchanged, so IsNews
  // drops the second copy everywhere.
  for (const RoomEvent& event : unheard) link->Append(event);
  if (!IsIn()) return;
  Say({.What = RoomEvent::Kind::Here});  // when this comes back, so has all that he has missed
  presentFrom = lastSaid;
}

// The count keeps older values in the log from overwriting the new one until its echo is here. It
// must go up before Say, which offline folds the event, and counts down again, before it returns.
void RoomStay::WriteRoom(const PropertyTable& changes) {
  for (const auto& [key, value] : changes) {
    room.roomProperties[key] = value;
    ++unechoedProperties[key];
  }
  Say({.What = RoomEvent::Kind::RoomProperties, .Properties = changes});
}

void RoomStay::WriteFlags(bool isOpen, bool isVisible) {
  room.options.IsOpen = isOpen;
  room.options.IsVisible = isVisible;
  ++unechoedFlags;
  Say({.What = RoomEvent::Kind::Flags, .Options = {.IsOpen = isOpen, .IsVisible = isVisible}});
}

int RoomStay::NextObjectId() {
  // Runs from 1 to 99999 and then begins again at 1, so it does not leave the member's range. The
  // first object of member 3 is 300001.
  lastObject = lastObject % (objectsOfMember - 1) + 1;
  return room.local->id * objectsOfMember + lastObject;
}

// --- The fold ---

RoomStay::Member RoomStay::FindAccount(const std::string& account) const {
  const auto found = std::ranges::find(room.members, account, &RoomMember::account);
  return found == room.members.end() ? nullptr : *found;
}

// Relies on each member having a seat: whoever adds to or takes from room.members must do the same
// with seats.
RoomStay::Member RoomStay::FindSender(const std::string& account, std::int32_t hisToken) const {
  const Member member = FindAccount(account);
  return member && seats.at(member->id).Token == hisToken ? member : nullptr;
}

// What happened before one came in is nobody's news.
template <class... Parameters, class... Arguments>
void RoomStay::Tell(void (RoomListener::*callback)(Parameters...), Arguments... arguments) {
  if (IsIn()) room.Tell([=](RoomListener& listener) { (listener.*callback)(arguments...); });
}

void RoomStay::Tell(void (RoomPlaceListener::*callback)(const RoomMemberPtr&), const Member& member) {
  if (!IsIn()) return;
  // The room knows its listeners only as RoomListener; the cast finds those who want to hear of
  // places too.
  room.Tell([callback, member](RoomListener& listener) {
    if (auto* places = dynamic_cast<RoomPlaceListener*>(&listener)) (places->*callback)(member);
  });
}

// Takes in all that the link has, but folds only the oldest event. False means that nothing can be
// folded now, be it that nothing is there or that objects are held.
bool RoomStay::FoldNext() {
  while (auto event = link->Next()) arrived.push_back(*std::move(event));
  if (arrived.empty() || AreObjectsHeld()) return false;
  const RoomEvent event = std::move(arrived.front());
  // It is out of the queue before it is folded, so a fold that fails is not tried again.
  arrived.pop_front();
  // Who was away sees at once what has come of it, and does not hear all of it at once.
  if (IsBehind() || (!arrived.empty() && arrived.back().Time - event.Time > longestEcho)) Audio::Hush();
  Guarded([&] { Fold(event); });
  return true;
}

void RoomStay::Fold(const RoomEvent& event) {
  using Kind = RoomEvent::Kind;
  // The doorkeeper has no seat, so his words must branch off before a sender is asked for.
  if (event.Account == RoomDoorkeeper) return FoldWordOfDoorkeeper(event);
  const Member sender = FindSender(event.Account, event.Token);
  // Behind this line the sender is null only for Created and Joined; the other cases may use him
  // unasked.
  if (!IsNews(event, sender)) return;

  switch (event.What) {
    case Kind::Created:
    case Kind::Joined: FoldKnock(event); break;
    case Kind::Left: Remove(sender); break;
    case Kind::Doubted:
    case Kind::Gone: FoldSilence(event); break;
    // Its work is done already: IsNews has set the sender's line to Up, as any word of his does.
    case Kind::Here: return;
    // Only the doorkeeper can say these; from a member they have no effect.
    case Kind::Vouched:
    case Kind::Banned:
    case Kind::Record:
    case Kind::Seated: return;
    case Kind::RoomProperties: FoldRoomProperties(event, *sender); break;
    case Kind::MemberProperties: return FoldMemberProperties(event, sender);
    case Kind::Flags: FoldFlags(event, *sender); break;
    case Kind::Master:
      // Only the master can give the role away, and not to one who rests.
      if (const Member next = room.FindMember(event.Member); next && !IsResting(next->id) && sender->isMaster) {
        sender->isMaster = false;
        Crown(next);
      }
      break;
    case Kind::Call:
    case Kind::Made:
    case Kind::Destroyed:
      if (IsIn()) FoldOnObject(event, sender);
      break;
  }
}

void RoomStay::FoldWordOfDoorkeeper(const RoomEvent& event) {
  using Kind = RoomEvent::Kind;
  const Member member = FindAccount(event.Method);
  switch (event.What) {
    case Kind::Vouched:
      // Kept also for an account that is not inside, to be applied when it joins. The same words
      // said again are not told to the listeners.
      if (std::exchange(vouched[event.Method], event.Properties) != event.Properties && member) FoldMemberProperties(event, member);
      break;
    case Kind::Banned:
    case Kind::Gone:
      // At once, without the waiting times that FoldSilence asks of a member's complaint.
      if (member) Remove(member);
      break;
    case Kind::Record: return FoldRecord(event);
    case Kind::Seated: return FoldSeat(event);
    // Also for who is inside: on the doorkeeper's clock a silence may have been longer than on the log's.
    case Kind::Master:
      // Who is inside does not accept a master who rests. Who is still reading the record takes
      // him as he stands there.
      if (const Member master = room.FindMember(event.Member); master && !master->isMaster && !(IsIn() && IsResting(master->id))) {
        for (const Member& each : room.members) each->isMaster = false;
        Crown(master);
      }
      break;
    default: break;
  }
}

// --- The room as it stands ---

RoomEvents RoomStay::Record() const {
  using Kind = RoomEvent::Kind;
  // The order matters to the reader: Record empties his tables, and Master finds its member only
  // when he is seated. The properties in agreed are those of the log, without own writes that have
  // not come back.
  RoomEvents record{
      {.What = Kind::Record, .Member = lastMember, .Options = agreed, .Method = lobby, .Arguments = {InMicroseconds(createdAt)}}};
  for (const auto& [account, properties] : vouched) record.push_back({.What = Kind::Vouched, .Properties = properties, .Method = account});
  for (const Member& member : room.members) {
    const Seat& seat = seats.at(member->id);
    record.push_back({.What = Kind::Seated,
                      .Member = member->id,
                      .Properties = member->properties,
                      .Method = member->account,
                      .Arguments = {seat.Token, seat.LastEvent, static_cast<std::uint8_t>(seat.Line), InMicroseconds(seat.LineSince)}});
  }
  if (const RoomMemberPtr master = room.Master()) record.push_back({.What = Kind::Master, .Member = master->Id()});
  return record;
}

void RoomStay::FoldRecord(const RoomEvent& event) {
  // For one who is inside it would wipe out the members whom he already knows.
  if (IsIn()) return;
  createdAt = FromMicroseconds(RemoteCalls::Argument<std::int64_t>(event.Arguments, 0));
  room.members.clear();
  seats.clear();
  room.options = agreed = event.Options;
  room.roomProperties = event.Options.Properties;
  lobby = event.Method;
  // The count goes on from here, so the number of a member who has left is not given again.
  lastMember = event.Member;
}

void RoomStay::FoldSeat(const RoomEvent& event) {
  if (IsIn()) return;
  // The second parameter only names the type to read; its value is not used.
  const auto argument = [&]<class T>(std::size_t index, T) { return RemoteCalls::Argument<T>(event.Arguments, index); };
  // Same order as in Record. With LastEvent restored, a late copy of an older event is still
  // recognised as one.
  seats[event.Member] = {.Token = argument(0, std::int32_t()),
                         .LastEvent = argument(1, std::int32_t()),
                         .Line = static_cast<LineState>(argument(2, std::uint8_t())),
                         .LineSince = FromMicroseconds(argument(3, std::int64_t()))};
  const auto member = std::make_shared<RoomMember>();
  member->id = event.Member;
  member->account = event.Method;
  member->properties = event.Properties;
  room.members.push_back(member);
}

// --- Word by word ---

// Whether it is the word of a member, or of one who would be; and the first time that it comes.
bool RoomStay::IsNews(const RoomEvent& event, const Member& sender) {
  // Done before the checks below, since an own word that is then refused has come back too and
  // need not be sent again. The maximum keeps a repeated event from turning lastHeard back.
  if (IsOwn(event)) {
    lastHeard = std::max(lastHeard, event.Number);
    while (!unheard.empty() && unheard.front().Number <= lastHeard) unheard.pop_front();
  }
  if (!sender) return event.What == RoomEvent::Kind::Created || event.What == RoomEvent::Kind::Joined;
  Seat& seat = seats.at(sender->id);
  // With LastEvent at 6, events 5 and 6 sent again after a cut are dropped here. Number 0 passes,
  // as events offline are not counted.
  if (event.Number != 0 && event.Number <= seat.LastEvent) return false;
  seat.LastEvent = event.Number;
  // Any word lifts the doubt, but only a return from Down is told, because only the rest was told
  // before.
  if (std::exchange(seat.Line, LineState::Up) == LineState::Down) {
    if (!sender->isLocal) Tell(&RoomPlaceListener::OnMemberBack, sender);
  }
  // Offline nothing is limited. Online all count the same events by the log's time.
  if (!link || !IsTooMuch(seat, event)) return true;
  Remove(sender);
  return false;
}

bool RoomStay::IsTooMuch(Seat& seat, const RoomEvent& event) {
  // The first event that comes more than a period after the start of the count opens the next one.
  // Reaching a limit is allowed, going beyond it is not.
  if (event.Time - seat.CountedSince > RoomLimits::Period) {
    seat.CountedSince = event.Time;
    seat.Events = seat.Objects = 0;
  }
  seat.Objects += event.What == RoomEvent::Kind::Made;
  return ++seat.Events > RoomLimits::EventsOfMember || seat.Objects > RoomLimits::ObjectsOfMember;
}

// Nothing means that he may come in. A name can be created again once its room is empty, while
// joining needs somebody inside. The numbers of members are not reused, so a room also counts as
// full when they run out.
std::optional<RoomFailure> RoomStay::RefusalOf(const RoomEvent& knock) const {
  if (knock.What == RoomEvent::Kind::Created) return room.members.empty() ? std::nullopt : std::optional(RoomFailure::NameTaken);
  if (room.members.empty()) return RoomFailure::Missing;
  if (!agreed.IsOpen) return RoomFailure::Closed;
  if (std::ssize(room.members) >= agreed.MaxMembers || lastMember == highestMember) return RoomFailure::Full;
  return std::nullopt;
}

void RoomStay::FoldKnock(const RoomEvent& event) {
  // Who knocks is not inside: a member of that account is what a crash has left of him.
  if (const Member ghost = FindAccount(event.Account)) Remove(ghost);
  // Remove sets isOut when the ghost was this member himself; then there is no room left to come
  // into.
  if (isOut) return;
  // All judge the knock alike and ignore one that is refused; only he who knocked keeps the
  // reason.
  if (const auto failure = RefusalOf(event)) {
    if (IsOwn(event)) refusal = failure;
    return;
  }
  if (event.What == RoomEvent::Kind::Created) {
    agreed = event.Options;
    // Put in again through Merge, so that the creator's properties obey the same limits as later
    // ones.
    agreed.Properties.clear();
    Merge(agreed.Properties, event.Options.Properties);
    room.options = agreed;
    room.roomProperties = agreed.Properties;
    lobby = event.Method;
    createdAt = event.Time;
    lastMember = 0;
  }
  const Member member = IsOwn(event) ? room.local : std::make_shared<RoomMember>();
  // Counted in the order of the log, so all give him the same number. The first one in is the
  // master.
  member->id = ++lastMember;
  member->account = event.Account;
  member->isMaster = room.members.empty();
  room.members.push_back(member);
  seats[member->id] = {.Token = event.Token, .LastEvent = event.Number};
  if (member->isLocal) {
    room.state = RoomState::InRoom;
    Tell(&RoomListener::OnJoinedRoom);
  } else {
    Merge(member->properties, event.Properties);
    // After Merge, so that what is vouched for wins over what he says of himself.
    SetVouched(*member);
    Tell(&RoomListener::OnMemberJoined, member);
  }
}

// The local member stays in the tables and is only marked as out. For others, the argument must
// not be a reference into room.members, since erase shifts the entries below it; the callers hold
// pointers of their own.
void RoomStay::Remove(const Member& member) {
  if (member->isLocal) {
    isOut = true;
    return;
  }
  std::erase(room.members, member);
  seats.erase(member->id);
  Tell(&RoomListener::OnMemberLeft, member);
  PassMasterOn(member);
}

// The local member loses the master's role here too, although he is only late: the others take it
// from him at the same event.
void RoomStay::Rest(const Member& member) {
  if (member->isLocal)
    Say({.What = RoomEvent::Kind::Here});  // he is only late
  else
    Tell(&RoomPlaceListener::OnMemberRests, member);
  PassMasterOn(member);
}

// Does nothing unless he had the role. It goes to the first in the list who does not rest: with 1
// leaving and 2 resting, 3 gets it. When all rest, the first of them has it, so that the room is
// not without a master.
void RoomStay::PassMasterOn(const Member& from) {
  if (!std::exchange(from->isMaster, false) || room.members.empty()) return;
  const auto next = std::ranges::find_if(room.members, [this](const Member& member) { return !IsResting(member->id); });
  Crown(next == room.members.end() ? room.members.front() : *next);
}

void RoomStay::Crown(const Member& member) {
  member->isMaster = true;
  Tell(&RoomListener::OnMasterChanged, member);
}

// A complaint counts only if it fits the state of the line. Several members may complain of the
// same silence: the first moves the line on, and the rest find it changed or come too early.
void RoomStay::FoldSilence(const RoomEvent& event) {
  const Member silent = room.FindMember(event.Member);
  if (!silent) return;
  Seat& seat = seats.at(silent->id);
  const auto passTo = [&](LineState line) {
    seat.Line = line;
    seat.LineSince = event.Time;
  };
  const Seconds waited = event.Time - seat.LineSince;
  if (event.What == RoomEvent::Kind::Doubted) {
    // A second doubt must not set LineSince anew, or the time to answer would never run out.
    if (seat.Line != LineState::Up) return;
    passTo(LineState::Doubted);
    if (silent->isLocal) Say({.What = RoomEvent::Kind::Here});
  } else if (seat.Line == LineState::Doubted && waited >= (silent->isMaster ? timeForMaster : timeToAnswer)) {
    // Before Rest, because passing on the master's role asks who is resting, and he must not be
    // chosen again.
    passTo(LineState::Down);
    Rest(silent);
  } else if (seat.Line == LineState::Down && waited >= longestRest) {
    Remove(silent);
  }
}

// A write that was not the master's changes nothing, and he who has read it back reads again what all agree on.
void RoomStay::FoldRoomProperties(const RoomEvent& event, const RoomMember& sender) {
  if (sender.isMaster) Merge(agreed.Properties, event.Properties);
  for (const auto& [key, value] : event.Properties) {
    const auto unechoed = unechoedProperties.find(key);
    // Two own writes of 1 and then 2 to a key make a count of 2. The echo of 1 leaves one open,
    // and the table keeps showing 2; the echo of 2 clears the count, and the agreed value is
    // shown.
    if (IsOwn(event) && unechoed != unechoedProperties.end() && --unechoed->second == 0) unechoedProperties.erase(unechoed);
    if (unechoedProperties.contains(key)) continue;
    if (const auto found = agreed.Properties.find(key); found != agreed.Properties.end())
      room.roomProperties[key] = found->second;
    else
      room.roomProperties.erase(key);
  }
  if (sender.isMaster) Tell(&RoomListener::OnRoomPropertiesChanged, event.Properties);
}

// However many he has written himself.
void RoomStay::SetVouched(RoomMember& member) {
  for (const auto& [key, value] : vouched[member.account]) member.properties[key] = value;
}

void RoomStay::FoldMemberProperties(const RoomEvent& event, const Member& sender) {
  if (!sender->isLocal) {  // one's own table is ahead of the log
    Merge(sender->properties, event.Properties);
    SetVouched(*sender);
  }
  Tell(&RoomListener::OnMemberPropertiesChanged, sender, event.Properties);
}

void RoomStay::FoldFlags(const RoomEvent& event, const RoomMember& sender) {
  if (sender.isMaster) {
    agreed.IsOpen = event.Options.IsOpen;
    agreed.IsVisible = event.Options.IsVisible;
  }
  if (sender.isLocal) --unechoedFlags;
  // While an own write is still on its way, the options keep showing it. With the last echo they
  // become what is agreed, whether or not the write was accepted.
  if (unechoedFlags == 0) room.options = agreed;
}

void RoomStay::FoldOnObject(const RoomEvent& event, const Member& sender) {
  const Ref<NetworkView> view = room.FindView(event.View);
  if (event.What == RoomEvent::Kind::Call) {
    // A call to the master is in the log only when its sender had not that role; he may have got it since.
    const auto target = static_cast<RpcTarget>(event.Target);
    // All and Others have done their part at the sender when he called, so they run only at the
    // others. AllInOrder has waited for this moment and runs at the sender too.
    const bool isForUs = target == RpcTarget::Master ? room.local->isMaster : target == RpcTarget::AllInOrder || !sender->isLocal;
    if (isForUs) RemoteCalls::Run(view, event.Method, event.Arguments, *sender);
  } else if (sender->isLocal) {
    // He made or destroyed it himself before he said so.
    return;
  } else if (event.What == RoomEvent::Kind::Made) {
    const bool isRoomObject = event.Target != 0;
    // The id must lie in the sender's own range: 300005 / 100000 is 3. Objects of the room can
    // come only from the master.
    if (event.View / objectsOfMember != sender->id || (isRoomObject && !sender->isMaster)) return;
    const auto first = room.views.lower_bound(sender->id * objectsOfMember),
               behind = room.views.lower_bound((sender->id + 1) * objectsOfMember);
    // An id that is in use is not made twice, and the views in the sender's range are limited. The
    // two bounds rely on views being sorted by id.
    if (view || std::distance(first, behind) >= RoomLimits::ObjectsOfMember) return;
    const vec3 axis = std::get<vec3>(event.Arguments[2]);
    room.MakeCopy(event.Method, std::get<vec3>(event.Arguments[0]), quat(std::get<float>(event.Arguments[1]), axis.x, axis.y, axis.z),
                  event.View, isRoomObject ? nullptr : sender);
  } else if (view && (view->OwnerId() ? view->OwnerId() == sender->id || !view->Owner() : sender->isMaster)) {
    Destroy(Ref<SceneObject>(view->Host()));
  }
}

// It is a hint: the log decides.
RoomCard RoomStay::Card() const {
  RoomCard card{.Name = room.roomName,
                .Lobby = lobby,
                .MemberCount = static_cast<int>(room.members.size()),
                .MaxMembers = agreed.MaxMembers,
                .IsOpen = agreed.IsOpen,
                .IsVisible = agreed.IsVisible,
                .Since = InMicroseconds(createdAt)};
  // Only the properties listed for the lobby are shown there, with their values as this member
  // sees them.
  for (const std::string& key : agreed.LobbyProperties)
    if (const auto found = room.roomProperties.find(key); found != room.roomProperties.end()) card.Properties.insert(*found);
  return card;
}

// --- Beside the log ---

void RoomStay::LookAfterOthers() {
  // Momentary calls that wait are dropped here, lest they arrive long after their moment.
  if (room.members.size() < 2 || IsBehind()) return shown.clear();
  ReadStreams();
  ComplainOfSilence();
  WriteStreams();
}

void RoomStay::ComplainOfSilence() {
  for (const RoomMemberPtr& member : room.OtherMembers()) {
    Seat& seat = seats.at(member->id);
    // For the master the same 2 s serve both for the doubt and for the complaint after it. Once
    // his line is down, he gets the patience given to anyone.
    const Seconds patience = seat.Line != LineState::Down && member->isMaster ? silenceOfMaster
                             : seat.Line == LineState::Up                     ? silenceToDoubt
                             : seat.Line == LineState::Doubted                ? silenceToRest
                                                                              : silenceToBeGone;
    if (link->Now() < seat.NextComplaint || link->Silence(member->account) < patience) continue;
    seat.NextComplaint = link->Now() + complaintPause;
    // Gone is said both of a doubted member and of a resting one; FoldSilence decides by the line
    // whether he now rests or leaves.
    Say({.What = seat.Line == LineState::Up ? RoomEvent::Kind::Doubted : RoomEvent::Kind::Gone, .Member = member->id});
  }
}

void RoomStay::ReadStreams() {
  constexpr std::size_t mostWaiting = 50;
  for (RoomSnapshot& snapshot : link->NewSnapshots()) {
    const Member sender = FindSender(snapshot.Account, snapshot.Token);
    // Snapshots may be overtaken or repeated; one that is not newer than the last is of no use any
    // more.
    if (!sender || sender->isLocal || snapshot.Number <= seats.at(sender->id).LastSnapshot) continue;
    Seat& seat = seats.at(sender->id);
    seat.LastSnapshot = snapshot.Number;
    seat.Waiting.push_back(std::move(snapshot));
    // If the log lags, the oldest snapshots go first, since newer ones follow them.
    if (seat.Waiting.size() > mostWaiting) seat.Waiting.pop_front();
  }
  // Read runs the game's components, which may change the members. Hence the copy of the list, and
  // the seat looked up anew in each round.
  for (const Member& sender : std::vector(room.members)) {
    while (seats.contains(sender->id)) {
      Seat& seat = seats.at(sender->id);
      // After is the sender's last event when he wrote the snapshot. With After at 12 and
      // LastEvent at 11 it waits, so that an object is made before its values arrive.
      if (seat.Waiting.empty() || seat.Waiting.front().After > seat.LastEvent) break;
      RoomSnapshot snapshot = std::move(seat.Waiting.front());
      seat.Waiting.pop_front();
      Read(snapshot, sender);
    }
  }
}

void RoomStay::Read(RoomSnapshot& snapshot, const Member& sender) {
  for (auto& [id, values] : snapshot.Views) {
    const Ref<NetworkView> view = room.FindView(id);
    // Only the owner may write to a view, and only the master to one of the room.
    if (!view || (view->OwnerId() ? view->OwnerId() != sender->id : !sender->isMaster)) continue;
    // A stream made from values is there to be read, an empty one to be written, so one method of
    // the streamer serves both ways.
    RoomStream stream(std::move(values));
    if (const Ref<RoomStreamer> streamer = view->GetComponent<RoomStreamer>()) Guarded([&] { streamer->OnRoomSerializeView(stream); });
  }
  for (const RoomEvent& call : snapshot.Calls) {
    const auto target = static_cast<RpcTarget>(call.Target);
    // The receiver checks name and target himself: other calls have to come through the log. A
    // name that he has not registered as momentary is dropped.
    if (RoomMoments::Has(call.Method) && (target == RpcTarget::All || target == RpcTarget::Others))
      RemoteCalls::Run(room.FindView(call.View), call.Method, call.Arguments, *sender);
  }
}

void RoomStay::Show(RoomEvent call) {
  // Alone or offline there is nobody to show it to.
  if (link && room.members.size() > 1) shown.push_back(std::move(call));
}

void RoomStay::WriteStreams() {
  sinceSnapshot += Clock::RealFrameTime();
  // At most about ten snapshots a second, however short the frames are.
  if (sinceSnapshot < snapshotPause) return;
  sinceSnapshot = 0;
  // A later view with the same id must not be compared with what was told of the old one.
  std::erase_if(told, [this](const auto& each) { return !room.FindView(each.first); });
  // The number is used up only if the snapshot is really sent, further below.
  RoomSnapshot snapshot{.Token = token, .Number = lastSnapshot + 1, .After = lastSaid, .Calls = std::exchange(shown, {})};
  for (const Ref<NetworkView>& view : room.Views()) {
    const Ref<RoomStreamer> streamer = view && view->IsMine() ? view->GetComponent<RoomStreamer>() : Ref<RoomStreamer>();
    if (!streamer) continue;
    RoomStream stream;
    Guarded([&] { streamer->OnRoomSerializeView(stream); });
    if (IsWorthTelling(*view, stream.Values())) snapshot.Views[view->Id()] = stream.Values();
  }
  // The link is looked at again here, after the streamers have run. A snapshot without news is not
  // sent.
  if (!link || (snapshot.Views.empty() && snapshot.Calls.empty())) return;
  lastSnapshot = snapshot.Number;
  link->Stream(snapshot);
}

// Not what the others have heard already; and now and then all the same, for who has missed it.
bool RoomStay::IsWorthTelling(const NetworkView& view, const std::vector<CallValue>& values) {
  constexpr float smallest = 0.02f;
  const auto isSame = [](const CallValue& one, const CallValue& other) {
    const float *number = std::get_if<float>(&one), *before = std::get_if<float>(&other);
    // Compared with what was last told, not with the last frame, so slow movement adds up: from 0,
    // a value of 0.015 counts as the same, and 0.03 is news.
    return number && before ? std::abs(*number - *before) < smallest : one == other;
  };
  const double now = Clock::RealTime();
  Told& last = told[view.Id()];
  const bool isNew = !std::ranges::equal(values, last.Values, isSame);
  // News waits as long as the pace of the view demands, which is not at all without a rule. What
  // stands still is repeated after 2 s. Until it is told, the old values stay in place for the
  // next comparison.
  if (now - last.At < (isNew ? RoomMoments::PaceOf(view) : repetitionPause)) return false;
  last = {values, now};
  return true;
}

}  // namespace Engine
