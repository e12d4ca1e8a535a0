#pragma once
#include <deque>
#include <mutex>

#include "engine/net/RoomWatch.h"
#include "engine/net/RoomWire.h"
#include "server/Limits.h"

namespace Radez::QV::Server {

// Who is in which room, and what each may say there. A player is in one room at most. Who has been let in may knock; all else is for
// members, and who is one is told by the room's log. Players and rooms are named as in the broker's subjects. From any thread.
class RoomBook {
public:
  // Says something on the broker, in the order in which it happens here.
  using Voice = std::function<void(const std::string& subject, std::span<const std::byte> body)>;
  explicit RoomBook(Voice say) : say(std::move(say)) {}

  // Into a room, or the lobby. What is vouched for stands in place of what he says of himself.
  bool Admit(const std::string& player, const std::string& room, const Engine::PropertyTable& vouched);
  bool Knows(const std::string& room) const;
  bool HaveMet(const std::vector<std::string>& players) const;  // whether all have been let into one room, which still stands
  bool AreTogether(const std::string& one, const std::string& other) const;

  bool HasSeat(const std::string& player, const std::string& room) const;
  void HearEvent(const std::string& player, const std::string& room, std::span<const std::byte> body);
  // What the members show each other goes out tied together: on a phone's line the heads of so many messages cost more than what is in
  // them.
  void HearLive(const std::string& player, const std::string& room, std::span<const std::byte> body);
  void PassOnLive();  // all that is due; many times a second
  // By the doorkeeper. First there must be a log to hold it.
  struct Announcement {
    std::string Room;
    Engine::RoomEvent Event;
  };
  std::optional<Announcement> NextAnnouncement();
  void Announce(Announcement announcement);
  // Writes into its log how the room stands. False: that is more than one message holds.
  bool Record(const std::string& room);

  void SetMostRooms(std::size_t value);
  // Of a room that was there before this book: all its events, in their order.
  void Recall(const std::string& room, const Engine::RoomEvent& event);
  void HearLine(const std::string& player, bool isOpen);
  void LoseLines();  // of all: the broker has ended
  // Those whose logins are good no longer.
  std::vector<std::string> TakeDismissed();
  void Dismiss(const std::string& player);

  // Now and then: cards are renewed, and who or what has ended is forgotten.
  using Clock = std::chrono::steady_clock;
  void LookRound(Clock::time_point now = Clock::now());
  std::vector<std::string> Rooms() const;

private:
  struct Room {
    explicit Room(const std::string& subject);
    Engine::RoomWatch Watch;
    bool HasLog = false;
    std::set<std::string> Known;  // who has been in may come back, also when it has closed behind him
    Clock::time_point HeardAt = Clock::now(), ShownAt;
    std::string ShownAs;  // the kind of its card, if it has one
    Engine::Bytes Card;
    Engine::RoomSheaf Live;  // not passed on yet
    std::size_t LiveSize = 0;
    Clock::time_point PassedOnAt;
  };
  struct Player {
    std::string Room;  // the last one that he was let into
    bool MayKnock = false;
    int Lines = 0;
    Clock::time_point AskedAt = Clock::now(), OutUntil;
    Clock::time_point HeardAt, SpeaksSince;    // without a longer silence
    std::optional<Clock::time_point> EndedAt;  // his last line was closed while he spoke
    // What he has said of late.
    Clock::time_point CountedSince;
    int Words = 0;
    std::size_t Bytes = 0;
  };

  // None where he has no business.
  Room* Listen(const std::string& name, const std::string& room, std::size_t size);
  static bool SaysTooMuch(Player& player, std::size_t size);
  void PutOut(const std::string& name, Player& player);
  void Leave(const std::string& name, Player& player, Engine::RoomEvent::Kind how);
  void PassOn(const std::string& name, Room& room);
  void ShowCard(const std::string& name, Room& room);

  const Voice say;
  mutable std::mutex mutex;
  std::size_t mostRooms = Limits::Rooms;
  std::map<std::string, Room> rooms;
  std::vector<std::string> live;  // rooms in which something waits to be passed on
  Clock::time_point nextLive;
  std::map<std::string, Player> players;
  std::deque<Announcement> announcements;
  std::vector<std::string> dismissed;
  Allowance logins{Limits::RoomLogins};
};

}  // namespace Radez::QV::Server
