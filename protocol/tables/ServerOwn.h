#pragma once
// Tables that the server keeps to itself.
#include "protocol/tables/Table.h"

namespace Radez::QV::Protocol {

// What a Zadezede that carries items leaves.
struct ZadezedeLoot {
  TABLE(ZadezedeLoots, "ml", Master)
  FIELDS(ZadezedeLoot, (std::uint16_t, Id), (std::uint8_t, ZadezedeId), (std::uint8_t, Lot),  // of each lot, one row is drawn
         (std::uint8_t, PresentType), (std::uint32_t, PresentId), (std::uint32_t, Amount), (std::uint16_t, BuffTarget),
         (std::uint16_t, BuffParameter))  // the town's buff that the amount is multiplied by, if any
};

// A sheet with a stamp for each day on which the player comes. One without an end begins anew when it is full.
struct LoginSheet {
  TABLE(LoginSheets, "ls", Master)
  FIELDS(LoginSheet, (std::uint16_t, Id), (std::string, Digest), (Engine::DateTime, StartedAt), (Engine::DateTime, EndedAt))
};
struct LoginStamp {
  TABLE(LoginStamps, "lst", Master)
  FIELDS(LoginStamp, (std::uint16_t, Id), (std::uint16_t, SheetId), (std::uint8_t, PresentType), (std::uint32_t, PresentId),
         (std::uint32_t, Amount))
};

// What a newcomer finds in his present box when he has won for the second time.
struct WelcomeGift {
  TABLE(WelcomeGifts, "wg", Master)
  FIELDS(WelcomeGift, (std::uint16_t, Id), (std::uint8_t, PresentType), (std::uint32_t, PresentId), (std::uint32_t, Amount))
};

// The server's own players, so that nobody is ever alone. Their names and comments are the terms Residents/Name_<Id> and Comment_<Id>.
struct Resident {
  TABLE(Residents, "re", Master)
  FIELDS(Resident, (std::uint16_t, Id), (std::uint16_t, Rank), (std::uint16_t, HeroId),  // whom he sends to help
         (std::uint16_t, MinutesAway),                                                   // his last login is always so long ago
         (bool, WelcomesNewcomers), (bool, FollowsBack))
};

// A hero whom nobody owns, and who fights in that quest: its helper, or the party of the first run.
struct QuestHero {
  TABLE(QuestHeroes, "qh", Master)
  FIELDS(QuestHero, (std::uint16_t, Id), (std::uint32_t, QuestId), (std::uint16_t, HeroId), (std::uint16_t, Level))
};

inline constexpr std::string_view ServerOwnTables[] = {ZadezedeLoot::ShortName, LoginSheet::ShortName, LoginStamp::ShortName,
                                                       WelcomeGift::ShortName,  Resident::ShortName,   QuestHero::ShortName};

}  // namespace Radez::QV::Protocol
