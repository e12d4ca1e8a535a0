#pragma once
#include "engine/net/RoomLink.h"

namespace Engine {

// One client's stay in one room, from its knock to its leaving: folds the room's log into the service's members, master and properties.
// Whether an event counts depends on the log alone, never on who reads it.
//
// Nobody can put another out. Who has been silent is doubted first, and declaring him gone counts only when he has left that unanswered
// for a while, by the log's own clock. So anybody may do it, and a room goes on however many of its members die at once.
class RoomStay {
public:
  // Without a link the room is one's own, and what is said is folded at once.
  RoomStay(RoomService& room, std::shared_ptr<RoomLink> link, const std::string& address);
  void End();

  void Say(RoomEvent event);
  // The writer reads these back at once, and goes on doing so while older writes come in.
  void WriteRoom(const PropertyTable& changes);
  void WriteFlags(bool isOpen, bool isVisible);
  int NextObjectId();

  bool FoldNext();  // false: nothing new
  std::optional<RoomFailure> Refusal() const { return refusal; }
  bool IsOut() const { return isOut; }
  // Once a frame: their streams and ours, and who of them is silent.
  void LookAfterOthers();

private:
  struct Seat {
    std::int32_t Token = 0;
    std::optional<Seconds> DoubtedAt;  // by the log's clock
    Seconds NextComplaint{};           // by the link's
    std::int32_t LastSnapshot = 0;
  };
  using Member = std::shared_ptr<RoomMember>;

  bool IsIn() const { return room.local->id != 0; }
  bool IsOwn(const RoomEvent& event) const { return event.Account == room.account && event.Token == token; }
  Member FindAccount(const std::string& account) const;
  Member FindSender(const std::string& account, std::int32_t token) const;
  template <class... Parameters, class... Arguments>
  void Tell(void (RoomListener::*callback)(Parameters...), Arguments... arguments);

  void Fold(const RoomEvent& event);
  void FoldKnock(const RoomEvent& event);
  void FoldSilence(const RoomEvent& event);
  void FoldRoomProperties(const RoomEvent& event);
  void FoldFlags(const RoomEvent& event, const RoomMember& sender);
  void FoldOnObject(const RoomEvent& event, const Member& sender);
  std::optional<RoomFailure> RefusalOf(const RoomEvent& knock) const;
  void Remove(const Member& member);
  void Crown(const Member& member);
  void RefreshCard();

  void ReadStreams();
  void WriteStreams();
  void ComplainOfSilence();

  RoomService& room;
  std::shared_ptr<RoomLink> link;
  const std::int32_t token;
  std::optional<RoomFailure> refusal;
  bool isOut = false;

  RoomOptions agreed;  // as the log has them
  std::string lobby;
  Seconds createdAt{};
  std::map<int, Seat> seats;  // by member
  int lastMember = 0, lastObject = 0;

  std::map<std::string, int> unechoedProperties;
  int unechoedFlags = 0;
  std::optional<RoomCard> card;
  float sinceSnapshot = 0;
  std::int32_t lastSnapshot = 0;
};

}  // namespace Engine
