#pragma once
// What strangers may ask of a shared server, in one table: an honest player comes near none of it. The server inside the game has no
// strangers, and asks for none of what is counted by address.
#include <chrono>
#include <cstdint>
#include <map>
#include <string>

namespace Radez::QV::Server {

// So often in so long.
struct Rate {
  int Most;
  std::chrono::seconds Period;
};

namespace Limits {
using namespace std::chrono_literals;

// --- One connection ---
inline constexpr std::size_t RequestSize = 96 << 10;  // head and body, in bytes
inline constexpr std::size_t FormSize = 64 << 10;
inline constexpr std::size_t FieldsOfAForm = 40;
inline constexpr auto RequestTime = 15s;  // from its first byte to its last
inline constexpr auto IdleTime = 5s;      // between two requests
// To take the next piece of an answer. A phone on a slow line takes dozens of files at once, each of them slowly.
inline constexpr auto AnswerTime = 60s;
inline constexpr std::size_t AnswerPiece = 16 << 10;
inline constexpr auto FarewellTime = 5s;  // when the server ends, for answers that are on their way

// --- One address ---
// A game opens sixty at once for its downloads, and there may be sixteen games in one house: who is not served yet waits.
inline constexpr std::size_t Connections = 64, WaitingConnections = 1024;
inline constexpr Rate NewAccounts{60, 1h};
inline constexpr Rate WrongTransferCodes{5, 10min};
inline constexpr Rate NewRooms{60, 3min};  // one that nobody opens is forgotten after as long

// --- One player ---
inline constexpr Rate RoomReaders{30, 10s};   // he needs one for each lobby and each room
inline constexpr Rate RoomLogins{60, 10s};    // a line that is mended asks once a second
inline constexpr int QuickestWin = 20;        // this part of the time that the quest is meant for
inline constexpr std::size_t RoomName = 128;  // letters, as it stands in subjects
// What he says in his room. A fighter says twenty things a second, and a line that comes back says all that it has kept.
inline constexpr Rate RoomWords{5'000, 10s};
// In the same time. A fighter needs 20 kB; all of it goes down the lines of the others, who may be on phones.
inline constexpr std::size_t RoomBytes = 256 << 10;
inline constexpr auto RoomBan = 1min;  // for who says more
inline constexpr int RoomLines = 12;   // a phone leaves many behind on a bad day, and the broker notices late. With more, all are closed
inline constexpr int RoomEars = 5;     // subjects that a line hears
inline constexpr int RoomUnread = 8 << 20;  // bytes that the broker keeps for a line; then it is closed
inline constexpr auto RoomSilence = 5s;     // on his line; then it is cut. A game finds out after 6 s, and closes it
inline constexpr auto RoomAbsence = 10s;    // without any line; then his game has ended

// --- One room ---
inline constexpr auto RoomSheaf = 100ms;          // between two messages about what its members show each other
inline constexpr auto RoomLifetime = 3min;        // after a member has last been heard of: all may lose their line at once
inline constexpr auto EmptyRoomLifetime = 1min;   // without members
inline constexpr std::size_t RoomCard = 1 << 10;  // bytes; everybody in the lobby is sent it
// About so many bytes of its log lie between two records of how it stands. Each member is sent them.
inline constexpr std::uint64_t RoomRecord = 8 << 10;

// --- All together ---
// A connection keeps one. When they are used up, whoever comes has one of the spare ones, and a line that is silent is closed for it.
inline constexpr std::size_t Threads = 512, SpareThreads = 64;
inline constexpr std::size_t Rooms = 450;
// What their logs may take of the disk, and of what is free there. The broker sets it aside for each as the room opens: a part of what is
// left. That is 64 MB at first, for hours of battles, 30 MB for the hundredth room, and the least behind the 350th; so there is some for
// all.
inline constexpr std::int64_t RoomLogs = 8LL << 30, PartOfTheDisk = 10, PartForARoom = 128, LeastForARoom = 4 << 20;
inline constexpr std::uintmax_t BrokerLogSize = 8 << 20;
}  // namespace Limits

// Counts what each of them does, and says when it is enough for a while.
class Allowance {
public:
  explicit Allowance(Rate rate) : rate(rate) {}

  // The time is in seconds, of any clock.
  bool IsSpent(const std::string& who, std::int64_t now) {
    if (now < since || now - since >= rate.Period.count()) {
      since = now;
      counts.clear();
    }
    const auto found = counts.find(who);
    return found != counts.end() && found->second >= rate.Most;
  }
  void Count(const std::string& who) { ++counts[who]; }
  bool Grants(const std::string& who, std::int64_t now) {
    if (IsSpent(who, now)) return false;
    Count(who);
    return true;
  }

private:
  Rate rate;
  std::int64_t since = 0;
  std::map<std::string, int> counts;
};

// What was done from each address of late.
struct Strangers {
  Allowance NewAccounts{Limits::NewAccounts}, WrongTransferCodes{Limits::WrongTransferCodes}, NewRooms{Limits::NewRooms};
};

}  // namespace Radez::QV::Server
