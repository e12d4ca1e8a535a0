#include "engine/net/RoomHub.h"

namespace Engine {

struct RoomHub::Logs {
  std::map<std::string, std::vector<RoomEvent>> rooms;
  std::vector<RoomCard> cards;
  std::map<std::string, std::map<int, RoomSnapshot>> streams;
  std::size_t appended = 0;
};

class RoomHub::HubLink final : public RoomLink {
public:
  HubLink(std::shared_ptr<Logs> logs, std::string account) : logs(std::move(logs)), account(std::move(account)) {}
  void Append(const std::string& room, RoomEvent event) override {
    event.Account = account;  // nobody can speak for another
    logs->rooms[room].push_back(std::move(event));
    ++logs->appended;
  }
  const RoomEvent* Read(const std::string& room, std::size_t position) override {
    const auto& log = logs->rooms[room];
    return position < log.size() ? &log[position] : nullptr;
  }
  std::vector<RoomCard> Cards(const std::string& lobby) override {
    std::vector<RoomCard> found;
    for (const RoomCard& card : logs->cards)
      if (card.Lobby == lobby) found.push_back(card);
    return found;
  }
  void Show(const RoomCard& card) override {
    const auto found = std::ranges::find(logs->cards, card.Name, &RoomCard::Name);
    if (found == logs->cards.end())
      logs->cards.push_back(card);
    else
      *found = card;
  }
  void Hide(const std::string& room) override {
    std::erase_if(logs->cards, [&](const RoomCard& card) { return card.Name == room; });
    logs->rooms.erase(room);
    logs->streams.erase(room);
  }
  void Stream(const std::string& room, RoomSnapshot snapshot) override {
    snapshot.Account = account;
    logs->streams[room][snapshot.View] = std::move(snapshot);
  }
  std::vector<RoomSnapshot> Newest(const std::string& room) override {
    std::vector<RoomSnapshot> newest;
    for (const auto& [view, snapshot] : logs->streams[room]) newest.push_back(snapshot);
    return newest;
  }

private:
  std::shared_ptr<Logs> logs;
  std::string account;
};

RoomHub::RoomHub() : logs(std::make_shared<Logs>()) {}

std::shared_ptr<RoomLink> RoomHub::Link(const std::string& account) { return std::make_shared<HubLink>(logs, account); }

std::shared_ptr<RoomService> RoomHub::AddPeer(const std::string& account) {
  auto peer = std::make_shared<RoomService>();
  peer->Connect(Link(account), account, "1");
  peers.push_back(peer);
  Deliver();
  return peer;
}

void RoomHub::Deliver() {
  std::size_t before;
  do {
    before = logs->appended;
    for (const auto& peer : peers) peer->Dispatch();
    RoomService::Get().Dispatch();
  } while (logs->appended != before);
}

void RoomHub::Step() {
  for (const auto& peer : std::vector(peers)) peer->Dispatch();
}

void RoomHub::Cut(const std::shared_ptr<RoomService>& peer) {
  // The others learn it from the room, where he is declared gone.
  const std::string room = peer->RoomName();
  const int member = peer->LocalMember()->Id();
  peer->Disconnect();
  std::erase(peers, peer);
  if (!room.empty() && !peers.empty()) logs->rooms[room].push_back({.What = RoomEvent::Kind::Left, .Member = member});
}

}  // namespace Engine
