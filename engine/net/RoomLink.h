#pragma once
// What lies below the room service: the events of a room's log, and the line that carries them.
#include "engine/core/Time.h"
#include "engine/net/Rooms.h"

namespace Engine {

// What happens in a room, in the order that all agree on.
struct RoomEvent {
  enum class Kind : std::uint8_t {
    Created,  // and joined by its creator
    Joined,
    Left,
    Doubted,  // a member has been silent; whatever he says next answers it
    Here,     // such an answer
    Gone,     // he has not answered: first his place rests, then it is free. By the doorkeeper: his game has ended
    RoomProperties,
    MemberProperties,
    Flags,
    Master,
    Call,
    Made,
    Destroyed,
    // By the doorkeeper only, about the account that stands in place of a method.
    Vouched,  // these properties are not that player's to write
    Banned,
    // How the room stands, for who comes in and need not read what led to it: what it is, then its members, and who leads them.
    Record,
    Seated,
  };
  Kind What;
  std::int32_t Token = 0;   // tells this stay of the sender's from his earlier ones
  std::int32_t Number = 0;  // counts what he says during it: after a break he repeats himself, and only news counts
  int Member = 0;           // who is doubted, gone, or made the master
  PropertyTable Properties;
  RoomOptions Options;
  int View = 0;
  std::string Method;  // or the template that is made, or the lobby of a new room
  std::vector<CallValue> Arguments;
  std::uint8_t Target = 0;

  // The link vouches for these; a sender has no say in them.
  std::string Account;
  Seconds Time{};  // on a clock that is the same for all readers
};

// What is said in one breath: events with one token, whose numbers follow each other.
using RoomEvents = std::vector<RoomEvent>;

// Who lets players in, as their events name him. No player has such an account.
inline constexpr const char* RoomDoorkeeper = "door";

// What one member shows of one moment: the streams of those of his views that have changed, and his calls that are of that moment only.
struct RoomSnapshot {
  std::int32_t Token = 0;
  std::int32_t Number = 0;  // grows during his stay
  std::int32_t After = 0;   // the last event that he has said before
  std::map<int, std::vector<CallValue>> Views;
  std::vector<RoomEvent> Calls;  // of these, only what makes a call travels

  std::string Account;  // vouched for by the link
};

// The line to the others. No call waits: what is asked for is found by a later one. It is closed by letting it go, and what was appended
// before still goes out.
class RoomLink {
public:
  virtual ~RoomLink() = default;
  virtual void Poll() {}  // once a frame, before the rest is asked
  virtual bool IsOpen() = 0;
  virtual std::optional<RoomFailure> Failure() = 0;  // final
  virtual Seconds Now() = 0;                         // waits are measured on this clock: others do not live by our frames

  virtual void WatchCards(bool isWatching) = 0;
  // Those of all rooms: first when they are complete, then after each change.
  virtual std::optional<std::vector<RoomCard>> NewCards() = 0;
  // While cards are watched: adds that of a room which only those find who know its name.
  virtual void Seek(const std::string& /*room*/) {}
  virtual bool IsSeeking() { return false; }

  // All below concerns the room that is followed; its log is read from its newest record on. An empty name: none.
  virtual void Follow(const std::string& room) = 0;
  // Whether he is not let near it.
  virtual std::optional<RoomFailure> Refusal() { return std::nullopt; }
  // Not before the way to the room is open, nor while a broken line is mended. The log goes on where it was; what was appended may be lost.
  virtual bool IsThrough() { return true; }
  virtual void Append(const RoomEvent& event) = 0;  // it may wait a moment for others
  virtual std::optional<RoomEvent> Next() = 0;
  virtual void Stream(const RoomSnapshot& snapshot) = 0;
  virtual std::vector<RoomSnapshot> NewSnapshots() = 0;  // in their order
  // Since the last sign of life. A link gives such signs by itself.
  virtual Seconds Silence(const std::string& account) = 0;
};

}  // namespace Engine
