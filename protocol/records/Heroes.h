/*
 * Holds the player's heroes, their skins and scenarios, and the equipment they carry.
 */
#pragma once
// The player's heroes.
#include "protocol/tables/Table.h"

namespace Radez::QV::Protocol {

// HeroId stands beside HeroEvolutionId, so whoever writes one must keep the other in step.
struct UserHero {
  TABLE(UserHeroes, "uh", Player)
  FIELDS(UserHero, (std::uint64_t, Id), (std::uint16_t, HeroId), (std::uint32_t, HeroEvolutionId), (std::uint16_t, Level),
         (std::uint32_t, Exp), (std::uint16_t, AwakeningLevel), (bool, Favorited))
};

struct UserHeroSkin {
  TABLE(UserHeroSkins, "uhs", Player)
  FIELDS(UserHeroSkin, (std::uint64_t, Id), (std::uint16_t, HeroSkinId))
};

struct UserHeroScenario {
  TABLE(UserHeroScenarios, "uhc", Player)
  FIELDS(UserHeroScenario, (std::uint32_t, HeroScenarioId), (std::uint8_t, Status))
};

// Joins two of the player's own rows, UserHero and UserEquip, and not rows of the master tables.
struct UserHeroEquip {
  TABLE(UserHeroEquips, "uhe", Player)
  FIELDS(UserHeroEquip, (std::uint64_t, Id), (std::uint64_t, UserHeroId), (std::uint64_t, UserEquipId))
};

}  // namespace Radez::QV::Protocol
