#pragma once
// Where rooms lie on the broker. Players speak to the game server alone, under subjects that end in their account and so name the true
// sender. What a member says it writes into his room:
//
//   say.log.ROOM.ACCOUNT      as log.ROOM.ACCOUNT: the events of a room; stored. There the server itself speaks as the doorkeeper
//   say.live.ROOM.ACCOUNT     as live.ROOM.ACCOUNT: snapshots, or nothing as a sign of life
//   read.ROOM.INBOX.ACCOUNT   has a room's log from behind that place (0: from its newest record on), or cards, sent to. Who is not inside
//                             yet says so behind the place
//   inbox.INBOX.ACCOUNT       where an empty message that is not out of the log says: his seat in the room is gone
//   lobby.KIND.ROOM.ACCOUNT   the card of a room, by the doorkeeper, or nothing to take it back; stored for a short while
//
// A card is open for all, or private for those who ask for that room. One that names a player tells him that he has read all that he has
// asked for.
// A login names the one room to which the game server has let the player in; of all others he sees the cards.
// Players do not set up their readers themselves: who may do that can have the broker send to any subject at all.
#include <string>
#include <string_view>
#include <vector>

#include "engine/core/Time.h"

namespace Engine::RoomSubjects {

inline constexpr std::string_view AllCards = "cards";                        // in place of a room, whose name travels in hexadecimal digits
inline constexpr std::string_view EndOfCards = "end";                        // the same, for what follows the last of them
inline constexpr const char *OpenCards = "open", *PrivateCards = "private";  // the kinds of the lobby
inline constexpr const char* Newcomer = "n";
inline constexpr Seconds CardLifetime = 15s;

inline std::string Log(const std::string& room, const std::string& account) { return "log." + room + '.' + account; }
inline std::string Lobby(const std::string& kind, const std::string& room, const std::string& account) {
  return "lobby." + kind + '.' + room + '.' + account;
}
inline std::string Live(const std::string& room, const std::string& account) { return "live." + room + '.' + account; }
inline std::string Say(const std::string& subject) { return "say." + subject; }
inline std::string Inbox(const std::string& inbox, const std::string& account) { return "inbox." + inbox + '.' + account; }
inline std::string Read(const std::string& room, const std::string& inbox, const std::string& account) {
  return "read." + room + '.' + inbox + '.' + account;
}

inline std::vector<std::string> Words(std::string_view subject) {
  std::vector<std::string> words(1);
  for (const char letter : subject) letter == '.' ? void(words.emplace_back()) : words.back().push_back(letter);
  return words;
}

}  // namespace Engine::RoomSubjects
