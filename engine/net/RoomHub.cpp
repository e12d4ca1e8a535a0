/*
 * Joins several room clients in one process through shared Logs. Each HubLink appends events to
 * the list of its room and reads them from its own position, while snapshots go straight into the
 * queues of the other links. Time moves only through Step, which lets the peers dispatch; Deliver
 * and Pass also dispatch the game's own client. The counter of changes tells Deliver when all is
 * quiet and NewCards when to list the rooms again.
 */
#include "engine/net/RoomHub.h"

#include <deque>

#include "engine/net/RoomWatch.h"
#include "engine/net/RoomWire.h"

namespace Engine {

struct RoomHub::Logs {
  struct Room {
    explicit Room(const std::string& address) : Watch(address) {}
    std::vector<RoomEvent> Events;
    RoomWatch Watch;
  };
  std::map<std::string, Room> Rooms;
  std::set<HubLink*> Links;
  std::map<std::string, Seconds> MutedAt;  // by account
  std::set<std::string> Deaf;
  Seconds Now{}, Delay{};
  // Grows with each event written and also with each one read.
  std::size_t Changes = 0;

  Room& At(const std::string& address) { return Rooms.try_emplace(address, address).first->second; }
  void Write(Room& room, RoomEvent event) {
    event.Time = Now;
    room.Watch.Hear(event);
    room.Events.push_back(std::move(event));
    ++Changes;
  }
};

// The set holds bare pointers, so a link enters itself and must leave again when destroyed. Its
// share in the logs keeps them alive even when the hub is gone.
class RoomHub::HubLink final : public RoomLink {
public:
  HubLink(std::shared_ptr<Logs> shared, std::string account) : logs(std::move(shared)), account(std::move(account)) {
    logs->Links.insert(this);
  }
  ~HubLink() override { logs->Links.erase(this); }

  void SetCopies(Copies value) { copies = value; }

  bool IsOpen() override { return true; }
  std::optional<RoomFailure> Failure() override { return std::nullopt; }
  Seconds Now() override { return logs->Now; }

  // Forgets what was listed, so the next question gets the full list even if nothing has changed.
  void WatchCards(bool) override { cardsAsOf.reset(); }
  std::optional<std::vector<RoomCard>> NewCards() override {
    if (std::exchange(cardsAsOf, logs->Changes) == logs->Changes) return std::nullopt;
    std::vector<RoomCard> cards;
    for (const auto& [address, listed] : logs->Rooms)
      if (const auto card = listed.Watch.Card()) cards.push_back(*card);
    return cards;
  }

  void Follow(const std::string& name) override {
    room = name;
    snapshots.clear();
    if (name.empty()) return;
    Logs::Room& followed = logs->At(name);
    // Taken before the record is written, so reading begins with it: after 40 events, a record of
    // 3 is read at 40, 41 and 42, and the older ones are passed over.
    position = followed.Events.size();
    for (RoomEvent& event : followed.Watch.Record()) {
      event.Account = RoomDoorkeeper;
      logs->Write(followed, std::move(event));
    }
  }
  bool IsThrough() override { return !logs->Deaf.contains(account); }
  void Append(const RoomEvent& event) override {
    if (auto heard = Carry(event)) logs->Write(logs->At(room), std::move(*heard));
  }
  std::optional<RoomEvent> Next() override {
    const std::vector<RoomEvent>& log = logs->At(room).Events;
    // With a delay of 0.5 s, an event written at 2 s is heard from 2.5 s on. While the line is
    // broken the position stays, so nothing in the log is lost.
    if (!IsThrough() || position == log.size() || log[position].Time + logs->Delay > logs->Now) return std::nullopt;
    // Reading counts as a change, or Deliver could stop while somebody is still catching up.
    ++logs->Changes;
    const RoomEvent& event = log[position++];
    return event.What == RoomEvent::Kind::Made && copies == Copies::None ? Next() : event;
  }
  void Stream(const RoomSnapshot& snapshot) override {
    if (const auto heard = Carry(snapshot))
      for (HubLink* other : logs->Links)
        if (other != this && other->room == room && other->IsThrough()) other->snapshots.emplace_back(logs->Now + logs->Delay, *heard);
  }
  std::vector<RoomSnapshot> NewSnapshots() override {
    std::vector<RoomSnapshot> arrived;
    // Only the front is looked at, so none overtakes an earlier one, even after the delay was
    // shortened.
    for (; !snapshots.empty() && snapshots.front().first <= logs->Now; snapshots.pop_front())
      arrived.push_back(std::move(snapshots.front().second));
    return arrived;
  }
  Seconds Silence(const std::string& other) override {
    const auto muted = logs->MutedAt.find(other);
    return muted == logs->MutedAt.end() ? 0s : logs->Now - muted->second;
  }

private:
  template <class Message>
  std::optional<Message> Carry(const Message& message) const {
    // A muted account's message ends here. Any other goes through the wire form and is admitted
    // under the link's account, not one that the sender wrote.
    return logs->MutedAt.contains(account) ? std::nullopt : AdmitRoomMessage<Message>(WriteRoomMessage(message), account);
  }

  std::shared_ptr<Logs> logs;
  std::string account, room;
  std::size_t position = 0;
  Copies copies = Copies::Made;
  std::optional<std::size_t> cardsAsOf;
  std::deque<std::pair<Seconds, RoomSnapshot>> snapshots;  // with the time when they arrive
};

RoomHub::RoomHub() : logs(std::make_shared<Logs>()) {}

std::shared_ptr<RoomLink> RoomHub::Link(const std::string& account) {
  // A new link starts with a working line, even if the account was muted before.
  MendLine(account);
  return std::make_shared<HubLink>(logs, account);
}

std::shared_ptr<RoomService> RoomHub::AddPeer(const std::string& account, Copies copies, const std::string& gameVersion) {
  auto peer = std::make_shared<RoomService>();
  const auto link = std::static_pointer_cast<HubLink>(Link(account));
  link->SetCopies(copies);
  peer->Connect(link, account, gameVersion);
  while (peer->IsConnecting()) peer->Dispatch();
  peers.push_back(peer);
  return peer;
}

void RoomHub::Step(Seconds frame) {
  logs->Now += frame;
  // Goes over a copy, since a peer's dispatch may lead to peers being added or cut.
  for (const auto& peer : std::vector(peers)) peer->Dispatch();
}

// Any change starts the count of quiet rounds again. What the delay still holds back stays
// unheard, as the clock stands still.
void RoomHub::Deliver() {
  // A client that has just become busy lets one round go by.
  for (int quietRounds = 0; quietRounds < 3;) {
    const std::size_t before = logs->Changes;
    Step(0s);
    RoomService::Get().Dispatch();
    quietRounds = logs->Changes == before ? quietRounds + 1 : 0;
  }
}

void RoomHub::Pass(Seconds time) {
  constexpr Seconds frame(1.0 / 32);
  for (; time > 0s; time -= frame) {
    // The last frame is cut to fit: 0.1 s makes three frames of 0.03125 s and one of 0.00625 s.
    Step(std::min(time, frame));
    RoomService::Get().Dispatch();
  }
}

void RoomHub::SetDelay(Seconds delay) { logs->Delay = delay; }

void RoomHub::Cut(const std::shared_ptr<RoomService>& peer) {
  peer->Disconnect();
  std::erase(peers, peer);
}

// A second call keeps the first time, so the silence goes on growing from there.
void RoomHub::Mute(const std::string& account) { logs->MutedAt.emplace(account, logs->Now); }

void RoomHub::BreakLine(const std::string& account) {
  Mute(account);
  logs->Deaf.insert(account);
}

void RoomHub::MendLine(const std::string& account) {
  logs->MutedAt.erase(account);
  logs->Deaf.erase(account);
}

}  // namespace Engine
