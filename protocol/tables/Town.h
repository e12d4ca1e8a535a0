/*
 * Describes the town as master tables whose rows point to one another by id: a level and a skin
 * name their placement, a buff names its level. Columns that hold an enumeration are plain
 * integers, so a number without an enumerator can arrive and is not turned away here. Only
 * ShorteningCost calculates; the rest is layout that other code reads.
 */
#pragma once
// Buildings of the home town and the creatures that visit it.
#include "engine/maths/Rounding.h"
#include "protocol/tables/Table.h"

namespace Radez::QV::Protocol {

enum class PlacementType : std::uint8_t { Building = 1, Decoration, Infra };
enum class PlacementBuffType : std::uint8_t { User = 1, Hero, ResourceZadezede, ItemZadezede };  // how its buffs are shown

struct Placement {
  TABLE(Placements, "p", Master)
  FIELDS(Placement, (std::uint16_t, Id), (std::string, Name), (std::string, Description), (std::uint8_t, PlacementType),
         (std::uint8_t, BuffType), (std::uint8_t, MaxLevel), (std::uint8_t, PlaceNo), (std::uint8_t, DefaultType),
         (std::uint32_t, ShorteningPerCost))

  // The jewels that end a construction at once: one for every begun `ShorteningPerCost` seconds.
  std::uint32_t ShorteningCost(double remainingSeconds) const {
    // Both sides are bounded: a time already over counts as 0, and a column of 0 counts as 1, so
    // nothing is divided by zero. At 60 seconds per jewel, 60 seconds cost 1, 61 cost 2 and 0 cost
    // nothing.
    return Engine::Ceil<std::uint32_t>(std::max(remainingSeconds, 0.0) / std::max(ShorteningPerCost, 1u));
  }
};

struct PlacementLevel {
  TABLE(PlacementLevels, "pl", Master)
  FIELDS(PlacementLevel, (std::uint32_t, Id), (std::uint16_t, PlacementId), (std::uint32_t, DefaultPlacementSkinId), (std::uint8_t, Level),
         (std::uint32_t, TimeCost), (std::uint32_t, GoldCost), (std::uint32_t, ManaCost), (std::uint16_t, RequiredUserRank),
         (std::uint32_t, FromPlacementLevelId))
};

// Whom a buff of the town serves, and what it raises.
enum class TownBuffTarget : std::uint16_t {
  None,
  UserParameter = 1001,
  Resource = 1011,
  UserExp,
  HeroExp,
  WeaponExp,
  // TownBonus.cpp adds a job's number to this value, so the nine jobs must stay consecutive and in
  // the order of JobType: 2001 to 2009.
  JobSaber = 2001,
  JobMage,
  JobGunner,
  JobFighter,
  JobWarrior,
  JobArcher,
  JobDoubleSaber,
  JobLancer,
  JobHeavyGunner,
  // Consecutive for the same reason, 3001 to 3005 for the colours; ElementNone is 3006 and lies
  // outside the range that TownBonus.cpp accepts.
  ElementRed = 3001,
  ElementBlue,
  ElementGreen,
  ElementYellow,
  ElementPurple,
  ElementNone,
};
enum class TownBuffParameter : std::uint16_t {
  PartyCost = 1001,
  MaxPlacements,
  Attack = 2001,
  Defense,
  Smash,
  Blast,
  MaxHp,
  Mana = 3001,
  Gold,
  Item,
  RarityItem1,
  RarityItem2,
  RarityItem3,
};
ENUM_NAMES(TownBuffTarget, None, JobSaber, JobMage, JobGunner, JobFighter, JobWarrior, JobArcher, JobDoubleSaber, JobLancer, JobHeavyGunner,
           ElementRed, ElementBlue, ElementGreen, ElementYellow, ElementPurple, ElementNone)

struct PlacementLevelBuff {
  TABLE(PlacementLevelBuffs, "plb", Master)
  FIELDS(PlacementLevelBuff, (std::uint32_t, Id), (std::uint32_t, PlacementLevelId), (std::uint16_t, Target), (std::uint16_t, Parameter),
         (float, Amount))
};

struct PlacementSkin {
  TABLE(PlacementSkins, "pk", Master)
  FIELDS(PlacementSkin, (std::uint32_t, Id), (std::uint16_t, PlacementId), (std::uint32_t, SkinCode), (bool, Obtainable))
};

struct Carpenter {
  TABLE(Carpenters, "c", Master)
  FIELDS(Carpenter, (std::uint8_t, Id), (std::uint8_t, Amount), (std::uint16_t, Jewel))
};

// What a creature that carries items leaves.
enum class ZadezedeKind : std::uint8_t { HeroEnhanceItem = 1, WeaponEnhanceItem, UserExpItem, Jewel, Item };

struct Zadezede {
  TABLE(Zadezedes, "m", Master)
  FIELDS(Zadezede, (std::uint8_t, Id), (std::uint8_t, ZadezedeType), (std::uint16_t, DropItemSkinCode))
};

enum class PlacementStatus : std::uint8_t { Unused = 1, Build, Built, Enhance };

}  // namespace Radez::QV::Protocol
