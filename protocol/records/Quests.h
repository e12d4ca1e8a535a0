/*
 * Records how the player stands with quests, and the quest in play with its party and seed.
 */
#pragma once
// The player's progress through the quests.
#include "protocol/tables/Table.h"

namespace Radez::QV::Protocol {

struct UserQuest {
  TABLE(UserQuests, "uq", Player)
  FIELDS(UserQuest, (std::uint32_t, QuestId), (std::uint8_t, Status), (std::uint8_t, MissionStatuses))
};

// Has a flag for each of three missions where UserQuest has one number, so carrying a result over
// takes a conversion.
struct UserCurrentQuest {
  TABLE(UserCurrentQuests, "ucq", Player)
  FIELDS(UserCurrentQuest, (std::uint32_t, Id), (std::uint32_t, QuestId), (std::uint64_t, UserPartyId), (std::uint32_t, Seed),
         (bool, Master), (std::string, Bid), (bool, Mission1Cleared), (bool, Mission2Cleared), (bool, Mission3Cleared))
};

}  // namespace Radez::QV::Protocol
