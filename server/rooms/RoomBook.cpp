#include "server/rooms/RoomBook.h"

#include "engine/data/Crypto.h"
#include "engine/data/Errors.h"
#include "engine/data/Log.h"
#include "engine/net/RoomWire.h"
#include "engine/net/broker/RoomSubjects.h"
#include "protocol/api/Rooms.h"

namespace Radez::QV::Server {
namespace {

namespace Subjects = Engine::RoomSubjects;
using Engine::RoomEvent;
using Kind = RoomEvent::Kind;

// In subjects it stands in hexadecimal digits.
std::string AddressOf(const std::string& subject) {
  try {
    return std::string(Engine::AsText(Engine::FromHex(subject)));
  } catch (const Engine::FormatError&) { return subject; }  // no game asks for it
}

bool IsPrivate(const Engine::RoomCard& card) {
  const auto disclosure = card.Properties.find(Protocol::RoomProperties::Disclosure);
  return disclosure != card.Properties.end() && disclosure->second == Engine::PropertyValue(Protocol::RoomProperties::Private);
}

}  // namespace

RoomBook::Room::Room(const std::string& subject) : Watch(AddressOf(subject)) {}

// --- Coming and going ---

bool RoomBook::Admit(const std::string& player, const std::string& name, const Engine::PropertyTable& vouched) {
  const std::lock_guard lock(mutex);
  Player& his = players[player];
  // Each login is a line in the room's log, and any open room lets him in.
  if (his.OutUntil > Clock::now() || !logins.Grants(player, Clock::now().time_since_epoch() / std::chrono::seconds(1))) return false;
  if (name.empty()) return true;
  if (!rooms.contains(name) && rooms.size() >= mostRooms) return false;
  Room& room = rooms.try_emplace(name, name).first->second;
  if (const auto card = room.Watch.Card(); card && !card->IsOpen && !room.Known.contains(player)) return false;
  if (his.Room != name) Leave(player, his, Kind::Gone);
  his.Room = name;
  his.MayKnock = true;
  his.AskedAt = room.HeardAt = Clock::now();
  if (his.EndedAt) his.EndedAt = Clock::now();
  room.Known.insert(player);
  announcements.push_back({name, {.What = Kind::Vouched, .Properties = vouched, .Method = player}});
  return true;
}

void RoomBook::Leave(const std::string& name, Player& player, Kind how) {
  const auto room = rooms.find(std::exchange(player.Room, ""));
  if (room == rooms.end()) return;
  if (room->second.Watch.HasMember(name))
    announcements.push_back({room->first, {.What = how, .Method = name}});
  else if (!room->second.Watch.Card() && std::ranges::none_of(players, [&](const auto& other) { return other.second.Room == room->first; }))
    rooms.erase(room);  // nobody holds more than one
}

bool RoomBook::Knows(const std::string& room) const {
  const std::lock_guard lock(mutex);
  return room.empty() || rooms.contains(room);
}

bool RoomBook::HaveMet(const std::vector<std::string>& all) const {
  const std::lock_guard lock(mutex);
  return std::ranges::any_of(rooms, [&](const auto& room) {
    return std::ranges::all_of(all, [&](const std::string& player) { return room.second.Known.contains(player); });
  });
}

bool RoomBook::AreTogether(const std::string& one, const std::string& other) const {
  const std::lock_guard lock(mutex);
  const auto first = players.find(one), second = players.find(other);
  return first != players.end() && second != players.end() && !first->second.Room.empty() && first->second.Room == second->second.Room;
}

// --- Speaking ---

bool RoomBook::SaysTooMuch(Player& player, std::size_t size) {
  const auto now = Clock::now();
  if (now - player.CountedSince > Limits::RoomWords.Period) {
    player.CountedSince = now;
    player.Words = 0;
    player.Bytes = 0;
  }
  return ++player.Words > Limits::RoomWords.Most || (player.Bytes += size) > Limits::RoomBytes;
}

void RoomBook::PutOut(const std::string& name, Player& player) {
  Engine::Log::Warn("The player {} says more in his room than any game would, and is put out", name);
  player.OutUntil = Clock::now() + Limits::RoomBan;
  dismissed.push_back(name);
  if (const auto room = rooms.find(player.Room); room != rooms.end()) room->second.Known.erase(name);
  Leave(name, player, Kind::Banned);
}

RoomBook::Room* RoomBook::Listen(const std::string& name, const std::string& room, std::size_t size) {
  const auto known = players.find(name);
  if (known == players.end()) return nullptr;
  Player& player = known->second;
  const auto now = Clock::now();
  if (now - std::exchange(player.HeardAt, now) > Limits::RoomSilence) player.SpeaksSince = now;
  if (player.OutUntil > now) return nullptr;
  if (SaysTooMuch(player, size)) return PutOut(name, player), nullptr;
  const auto found = rooms.find(room);
  return found == rooms.end() || player.Room != room ? nullptr : &found->second;
}

void RoomBook::HearLive(const std::string& player, const std::string& name, std::span<const std::byte> body) {
  const std::lock_guard lock(mutex);
  Room* room = Listen(player, name, body.size());
  if (!room || !room->Watch.HasMember(player)) return;
  room->HeardAt = Clock::now();
  constexpr std::size_t headOfASheaf = 8, headOfAWord = 8;  // at the most, beside the sender's name
  constexpr std::size_t mostOfASheaf = Engine::LongestRoomMessage - headOfASheaf;
  const std::size_t size = headOfAWord + player.size() + body.size();
  if (size > mostOfASheaf) return say(Subjects::Live(name, player), body);
  if (room->LiveSize + size > mostOfASheaf) PassOn(name, *room);
  room->Live.emplace_back(player, Engine::Bytes(body.begin(), body.end()));
  room->LiveSize += size;
  if (room->Live.size() == 1) live.push_back(name);
}

void RoomBook::PassOn(const std::string& name, Room& room) {
  say(Subjects::Live(name, Engine::RoomDoorkeeper), Engine::WriteRoomSheaf(std::exchange(room.Live, {})));
  room.LiveSize = 0;
  room.PassedOnAt = Clock::now();
}

void RoomBook::PassOnLive() {
  const auto now = Clock::now();
  const std::lock_guard lock(mutex);
  if (now < nextLive) return;  // there may be hundreds of rooms
  nextLive = now + Limits::RoomSheaf / 10;
  const auto latest = now - Limits::RoomSheaf;
  std::erase_if(live, [&](const std::string& name) {
    const auto room = rooms.find(name);
    if (room != rooms.end() && !room->second.Live.empty() && room->second.PassedOnAt > latest) return false;
    if (room != rooms.end() && !room->second.Live.empty()) PassOn(name, room->second);
    return true;
  });
}

void RoomBook::HearEvent(const std::string& player, const std::string& name, std::span<const std::byte> body) {
  const std::lock_guard lock(mutex);
  Room* room = Listen(player, name, body.size());
  if (!room || !room->HasLog) return;
  const bool wasMember = room->Watch.HasMember(player);
  if (!wasMember && !players.at(player).MayKnock) return;
  Engine::RoomEvents events = Engine::AdmitRoomEvents(body, player);
  if (events.empty()) return;  // no game says that
  const RoomEvent first{.What = events.front().What, .Token = events.front().Token, .Number = events.front().Number};
  const bool isKnock = first.What == Kind::Created || first.What == Kind::Joined;
  if (!wasMember && !(isKnock && std::exchange(players.at(player).MayKnock, false))) return;
  // Who is refused reads so in the log, and leaves nothing else there.
  bool isHeard = wasMember, isShown = false;
  for (RoomEvent& event : events) {
    isShown |= event.What != Kind::Call && event.What != Kind::MemberProperties;
    event.Time = std::chrono::system_clock::now().time_since_epoch();
    room->Watch.Hear(std::move(event));
    isHeard = isHeard || room->Watch.HasMember(player);
  }
  say(Subjects::Log(name, player), isHeard ? body : Engine::WriteRoomMessage(first));
  if (isShown) ShowCard(name, *room);
}

std::optional<RoomBook::Announcement> RoomBook::NextAnnouncement() {
  const std::lock_guard lock(mutex);
  if (announcements.empty()) return std::nullopt;
  Announcement next = std::move(announcements.front());
  announcements.pop_front();
  return next;
}

void RoomBook::Announce(Announcement announcement) {
  const std::lock_guard lock(mutex);
  auto& [name, event] = announcement;
  const auto room = rooms.find(name);
  if (room == rooms.end()) return;
  room->second.HasLog = true;
  say(Subjects::Log(name, Engine::RoomDoorkeeper), Engine::WriteRoomMessage(event));
  event.Account = Engine::RoomDoorkeeper;
  event.Time = std::chrono::system_clock::now().time_since_epoch();
  room->second.Watch.Hear(event);
  ShowCard(name, room->second);
}

bool RoomBook::HasSeat(const std::string& player, const std::string& name) const {
  const std::lock_guard lock(mutex);
  const auto room = rooms.find(name);
  return room != rooms.end() && room->second.Watch.HasMember(player);
}

bool RoomBook::Record(const std::string& name) {
  const std::lock_guard lock(mutex);
  const auto room = rooms.find(name);
  if (room == rooms.end() || !room->second.Watch.Card()) return false;
  const Engine::Bytes record = Engine::WriteRoomMessage(room->second.Watch.Record());
  if (record.size() > Engine::LongestRoomMessage) return false;
  say(Subjects::Log(name, Engine::RoomDoorkeeper), record);
  return true;
}

// --- The lobby ---

void RoomBook::ShowCard(const std::string& name, Room& room) {
  const std::optional<Engine::RoomCard> card = room.Watch.Card();
  const std::string kind = !card ? "" : IsPrivate(*card) ? Subjects::PrivateCards : Subjects::OpenCards;
  Engine::Bytes body = card ? Engine::WriteRoomMessage(*card) : Engine::Bytes();
  const bool isDue = Clock::now() - room.ShownAt > Subjects::CardLifetime / 3;
  if (body.size() > Limits::RoomCard || (kind == room.ShownAs && body == room.Card && !(card && isDue))) return;
  if (kind != room.ShownAs && !room.ShownAs.empty()) say(Subjects::Lobby(room.ShownAs, name, Engine::RoomDoorkeeper), {});
  if (card) say(Subjects::Lobby(kind, name, Engine::RoomDoorkeeper), body);
  room.ShownAs = kind;
  room.Card = std::move(body);
  room.ShownAt = Clock::now();
}

// --- Lines and ends ---

void RoomBook::HearLine(const std::string& name, bool isOpen) {
  const std::lock_guard lock(mutex);
  const auto known = players.find(name);
  if (known == players.end()) return;
  Player& player = known->second;
  player.Lines += isOpen ? 1 : -1;
  player.EndedAt.reset();
  if (player.Lines > Limits::RoomLines) dismissed.push_back(name);
  // A game that ends speaks until its last line closes, and the others need not keep its place. Over a line that was cut nothing has come
  // for a while when it closes, or only what it had kept back: he may find another yet, and his room waits for him by itself.
  const auto now = Clock::now();
  const bool hasSpoken = now - player.HeardAt < Limits::RoomSilence && now - player.SpeaksSince > Limits::RoomSilence;
  if (player.Lines == 0 && hasSpoken) player.EndedAt = now;
}

void RoomBook::LoseLines() {
  const std::lock_guard lock(mutex);
  for (auto& [name, player] : players) {
    player.Lines = 0;
    player.EndedAt.reset();
    player.AskedAt = Clock::now();
  }
  for (auto& [name, room] : rooms) {
    room.HeardAt = Clock::now();
    room.ShownAs.clear();
  }
}

void RoomBook::LookRound(Clock::time_point now) {
  const std::lock_guard lock(mutex);
  for (auto& [name, player] : players) {
    // Who has minimised his game is silent, but his line stands: he must find his room again.
    if (const auto room = rooms.find(player.Room); player.Lines > 0 && room != rooms.end() && room->second.Watch.HasMember(name))
      room->second.HeardAt = now;
    if (!player.EndedAt || now - *player.EndedAt < Limits::RoomAbsence) continue;
    const auto endedAt = *std::exchange(player.EndedAt, std::nullopt);
    if (player.HeardAt - endedAt < std::chrono::seconds(1)) Leave(name, player, Kind::Gone);
  }
  std::erase_if(players, [&](const auto& each) {
    const Player& player = each.second;
    return player.Lines <= 0 && player.OutUntil < now && now - std::max(player.AskedAt, player.HeardAt) > Limits::RoomLifetime;
  });
  for (auto& [name, room] : rooms)
    if (now - room.ShownAt > Subjects::CardLifetime / 3) ShowCard(name, room);
  std::erase_if(rooms, [&](const auto& each) {
    const Room& room = each.second;
    return now - room.HeardAt > (room.Watch.Card() ? Limits::RoomLifetime : Limits::EmptyRoomLifetime);
  });
}

std::vector<std::string> RoomBook::Rooms() const {
  const std::lock_guard lock(mutex);
  std::vector<std::string> names;
  for (const auto& [name, room] : rooms) names.push_back(name);
  return names;
}

void RoomBook::SetMostRooms(std::size_t value) {
  const std::lock_guard lock(mutex);
  mostRooms = value;
}

void RoomBook::Recall(const std::string& name, const RoomEvent& event) {
  const std::lock_guard lock(mutex);
  Room& room = rooms.try_emplace(name, name).first->second;
  room.HasLog = true;
  room.Watch.Hear(event);
  if (event.Account == Engine::RoomDoorkeeper && event.What != Kind::Seated) return;
  const std::string& player = event.What == Kind::Seated ? event.Method : event.Account;
  room.Known.insert(player);
  if (room.Watch.HasMember(player)) players[player].Room = name;
}

std::vector<std::string> RoomBook::TakeDismissed() {
  const std::lock_guard lock(mutex);
  return std::exchange(dismissed, {});
}

void RoomBook::Dismiss(const std::string& player) {
  const std::lock_guard lock(mutex);
  dismissed.push_back(player);
}

}  // namespace Radez::QV::Server
