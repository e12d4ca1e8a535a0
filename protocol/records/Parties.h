/*
 * Describes the player's parties as a tree: UserParty, the UserPartyHero rows in it, and the
 * UserPartyHeroEquip rows below those, linked by 64-bit Ids. UserDefaultParty points at a party.
 */
#pragma once
// The player's parties.
#include "protocol/tables/Table.h"

namespace Radez::QV::Protocol {

struct UserParty {
  TABLE(UserParties, "up", Player)
  FIELDS(UserParty, (std::uint64_t, Id), (std::string, Name))
};

struct UserDefaultParty {
  TABLE(UserDefaultParties, "udp", Player)
  FIELDS(UserDefaultParty, (std::uint32_t, Id), (std::uint64_t, UserPartyId))
};

inline constexpr std::uint8_t MostHeroesOfAParty = 4;

struct UserPartyHero {
  TABLE(UserPartyHeroes, "uph", Player)
  FIELDS(UserPartyHero, (std::uint64_t, Id), (std::uint64_t, UserPartyId), (std::uint64_t, UserHeroId), (std::uint16_t, HeroSkinId))
};

enum class EquipPositionType : std::uint8_t { Weapon = 1, Accessory };

// Hangs on the hero's place in the party, not on UserHero, so one hero can carry different pieces
// in two parties.
struct UserPartyHeroEquip {
  TABLE(UserPartyHeroEquips, "upe", Player)
  FIELDS(UserPartyHeroEquip, (std::uint64_t, Id), (std::uint64_t, UserPartyHeroId), (std::uint64_t, UserEquipId),
         (std::uint32_t, EquipSkinId), (std::uint8_t, EquipPositionType))
};

}  // namespace Radez::QV::Protocol
