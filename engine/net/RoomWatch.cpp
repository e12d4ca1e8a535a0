/*
 * Folds a room's log for somebody outside it, by running a whole RoomStay over a service of its
 * own. Hear lays one event into a link that can only be read from and lets the stay fold it; the
 * questions are then answered from what was folded.
 */
#include "engine/net/RoomWatch.h"

#include "engine/net/RoomStay.h"

namespace Engine {
namespace {

// Carries the log one way.
class Listening final : public RoomLink {
public:
  std::optional<RoomEvent> Heard;

  std::optional<RoomEvent> Next() override { return std::exchange(Heard, std::nullopt); }
  bool IsOpen() override { return true; }
  std::optional<RoomFailure> Failure() override { return std::nullopt; }
  Seconds Now() override { return {}; }
  void WatchCards(bool) override {}
  std::optional<std::vector<RoomCard>> NewCards() override { return std::nullopt; }
  void Follow(const std::string&) override {}
  void Append(const RoomEvent&) override {}
  void Stream(const RoomSnapshot&) override {}
  std::vector<RoomSnapshot> NewSnapshots() override { return {}; }
  Seconds Silence(const std::string&) override { return {}; }
};

}  // namespace

struct RoomWatch::Stay {
  RoomService Room;
  // RoomStay looks into the service's local member, which exists only once LocalMember was called,
  // so this stands before Fold.
  RoomMemberPtr Nobody = Room.LocalMember();
  std::shared_ptr<Listening> Link = std::make_shared<Listening>();
  RoomStay Fold{Room, Link, ""};
};

// "7/Hall" gives "Hall"; without a slash find gives npos, npos + 1 is 0, and the whole address
// stays.
RoomWatch::RoomWatch(const std::string& address) : name(address.substr(address.find('/') + 1)), stay(std::make_unique<Stay>()) {}
RoomWatch::~RoomWatch() = default;

void RoomWatch::Hear(RoomEvent event) {
  stay->Link->Heard = std::move(event);
  while (stay->Fold.FoldNext()) {}
}

bool RoomWatch::HasMember(const std::string& account) const { return stay->Fold.FindAccount(account) != nullptr; }

RoomEvents RoomWatch::Record() const { return stay->Fold.Record(); }

std::optional<RoomCard> RoomWatch::Card() const {
  if (stay->Room.Members().empty()) return std::nullopt;
  RoomCard card = stay->Fold.Card();
  card.Name = name;
  return card;
}

}  // namespace Engine
