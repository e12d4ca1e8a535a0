#pragma once
// The player's heroes and equipment: how they come to him, and what follows when they grow.
#include "protocol/records/Equips.h"
#include "protocol/records/Heroes.h"
#include "protocol/records/Parties.h"
#include "protocol/tables/Equips.h"
#include "protocol/tables/Heroes.h"
#include "server/player/Rewards.h"

namespace Radez::QV::Server {

// What a hero is worth who comes a second time: his memories, which awaken him. Empty for one who is new.
std::optional<Reward> MemoriesInsteadOf(const Call& call, std::uint32_t stageId);
// A new hero joins with his looks. A second copy turns into memories.
void AddHero(Call& call, std::uint32_t stageId);
// Up to the last level of his stage.
void AddHeroExp(const Call& call, Protocol::UserHero& hero, std::uint32_t exp);
// After heroes have changed and were saved: opens the stories that they have reached, and tells the missions. Gives the heroes with a new
// story.
std::vector<std::uint16_t> NoteHeroes(Call& call);

// Saves the equipment, with how full its box is.
void KeepEquips(Call& call, const std::vector<Protocol::UserEquip>& equips);

// In the order of the line-up. Refuses a party that is not the player's.
std::vector<Protocol::UserPartyHero> MembersOf(const Call& call, std::uint64_t partyId);

}  // namespace Radez::QV::Server
