#pragma once
#include <deque>

#include "engine/net/RoomLink.h"
#include "engine/net/RoomPlaces.h"

namespace Engine {

// One client's stay in one room, from its knock to its leaving: folds the room's log into the service's members, master and properties.
// Whether an event counts depends on the log alone, never on who reads it.
//
// A member has a seat, whose line may be down for a while. Who has been silent is doubted first; when he leaves that unanswered, he rests:
// the seat stays his and he may come back to it, but another becomes master. Only after a long rest it is free. How long each takes goes by
// the log's own clock, so anybody may declare it, nobody can put another out, and a room goes on however many of its members die at once.
//
// A line that breaks is mended below, and the log goes on where it was. What one has said and not heard back may be lost: he says it again,
// and the log takes each once.
class RoomStay {
public:
  static const RoomStay* Of(const RoomService& room) { return room.InRoom() ? room.stay.get() : nullptr; }
  static RoomLink* LobbyOf(const RoomService& room);  // none outside it
  static std::optional<RoomCard> CardIn(const RoomService& room, const std::string& name);
  static std::string AddressIn(const RoomService& room, const std::string& name);
  static void HoldObjects(RoomService& room, bool isHolding) {
    if (room.stay) room.stay->isHoldingObjects = isHolding;
  }
  // Without a link the room is one's own, and what is said is folded at once.
  RoomStay(RoomService& room, std::shared_ptr<RoomLink> link, const std::string& address);
  void End();

  void Say(RoomEvent event);
  void Show(RoomEvent call);  // with the next snapshot
  // The writer reads these back at once, and goes on doing so while older writes come in.
  void WriteRoom(const PropertyTable& changes);
  void WriteFlags(bool isOpen, bool isVisible);
  int NextObjectId();

  bool FoldNext();  // false: nothing new
  bool AreObjectsHeld() const { return isHoldingObjects && !arrived.empty() && arrived.front().What == RoomEvent::Kind::Made; }
  std::optional<RoomFailure> Refusal() const { return refusal || !link ? refusal : link->Refusal(); }
  bool IsOut() const { return isOut; }
  RoomCard Card() const;  // of a room with members, for the lobby
  // As the doorkeeper says it. Who reads on behind it knows all that the others know.
  RoomEvents Record() const;
  std::shared_ptr<RoomMember> FindAccount(const std::string& account) const;
  // Once a frame, before the log is read.
  void MendLine();
  // Whether what he sees of the room is its past.
  bool IsResting(int member) const { return seats.contains(member) && seats.at(member).Line == LineState::Down; }
  bool IsBehind() const { return link && (!isThrough || lastHeard < presentFrom); }
  // Once a frame: their streams and ours, and who of them is silent.
  void LookAfterOthers();

private:
  enum class LineState : std::uint8_t { Up, Doubted, Down };
  struct Seat {
    std::int32_t Token = 0, LastEvent = 0, LastSnapshot = 0;
    LineState Line = LineState::Up;
    Seconds LineSince{};      // by the log's clock
    Seconds NextComplaint{};  // by the link's
    // What he has lately said, from a moment of the log on.
    Seconds CountedSince{};
    int Events = 0, Objects = 0;
    std::deque<RoomSnapshot> Waiting;  // for what he has said before
  };
  using Member = std::shared_ptr<RoomMember>;

  bool IsIn() const { return room.local->id != 0; }
  bool IsOwn(const RoomEvent& event) const { return event.Account == room.account && event.Token == token; }
  Member FindSender(const std::string& account, std::int32_t token) const;
  void Tell(void (RoomPlaceListener::*callback)(const RoomMemberPtr&), const Member& member);
  template <class... Parameters, class... Arguments>
  void Tell(void (RoomListener::*callback)(Parameters...), Arguments... arguments);

  void Fold(const RoomEvent& event);
  void FoldWordOfDoorkeeper(const RoomEvent& event);
  void FoldRecord(const RoomEvent& event);
  void FoldSeat(const RoomEvent& event);
  bool IsNews(const RoomEvent& event, const Member& sender);
  static bool IsTooMuch(Seat& seat, const RoomEvent& event);
  void FoldKnock(const RoomEvent& event);
  void FoldSilence(const RoomEvent& event);
  void FoldRoomProperties(const RoomEvent& event, const RoomMember& sender);
  void SetVouched(RoomMember& member);
  void FoldMemberProperties(const RoomEvent& event, const Member& sender);
  void FoldFlags(const RoomEvent& event, const RoomMember& sender);
  void FoldOnObject(const RoomEvent& event, const Member& sender);
  std::optional<RoomFailure> RefusalOf(const RoomEvent& knock) const;
  void Remove(const Member& member);
  void Rest(const Member& member);
  void PassMasterOn(const Member& from);
  void Crown(const Member& member);

  void ReadStreams();
  void Read(RoomSnapshot& snapshot, const Member& sender);
  void WriteStreams();
  bool IsWorthTelling(const NetworkView& view, const std::vector<CallValue>& values);
  void ComplainOfSilence();

  RoomService& room;
  std::shared_ptr<RoomLink> link;
  const std::int32_t token;
  std::optional<RoomFailure> refusal;
  bool isOut = false, isHoldingObjects = false;

  std::deque<RoomEvent> unheard;  // what he has said and not heard back
  std::int32_t lastSaid = 0, lastHeard = 0, presentFrom = 0;
  bool isThrough = false;
  std::deque<RoomEvent> arrived;  // and not folded yet

  RoomOptions agreed;                            // as the log has them; so are the room's properties in it
  std::map<std::string, PropertyTable> vouched;  // by account
  std::string lobby;
  Seconds createdAt{};
  std::map<int, Seat> seats;  // by member
  int lastMember = 0, lastObject = 0;

  std::map<std::string, int> unechoedProperties;
  int unechoedFlags = 0;
  float sinceSnapshot = 0;
  std::int32_t lastSnapshot = 0;
  std::vector<RoomEvent> shown;  // calls of this moment
  struct Told {
    std::vector<CallValue> Values;
    double At = 0;
  };
  std::map<int, Told> told;  // by view
};

}  // namespace Engine
