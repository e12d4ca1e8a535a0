/*
 * Holds the state of the player's town: placements with their level, skin and times, the placement
 * skins he has, the zadezedes and their schedule, and the buffs.
 */
#pragma once
// The player's home town.
#include "protocol/tables/Table.h"

namespace Radez::QV::Protocol {

struct UserPlacement {
  TABLE(UserPlacements, "upl", Player)
  FIELDS(UserPlacement, (std::uint64_t, Id), (std::uint32_t, PlacementLevelId), (std::uint32_t, PlacementSkinId), (std::uint8_t, Status),
         (Engine::DateTime, StartedAt), (Engine::DateTime, EndedAt))
};

struct UserPlacementSkin {
  TABLE(UserPlacementSkins, "ups", Player)
  FIELDS(UserPlacementSkin, (std::uint64_t, Id), (std::uint32_t, PlacementSkinId))
};

struct UserZadezede {
  TABLE(UserZadezedes, "um", Player)
  FIELDS(UserZadezede, (std::uint32_t, Id), (std::uint8_t, ZadezedeId))
};

// Names no ZadezedeId: the times and the reserves of mana and gold are kept apart from the
// UserZadezede rows.
struct UserZadezedeSchedule {
  TABLE(UserZadezedeSchedules, "ums", Player)
  FIELDS(UserZadezedeSchedule, (std::uint32_t, Id), (Engine::DateTime, AppearedAt), (Engine::DateTime, GatheredAt),
         (std::uint32_t, TownManaReserve), (std::uint32_t, TownGoldReserve))
};

// Has no Id column; Target and Parameter are what tells the rows apart.
struct UserTownBuff {
  TABLE(UserTownBuffs, "utb", Player)
  FIELDS(UserTownBuff, (std::uint16_t, Target), (std::uint16_t, Parameter), (float, Amount))
};

}  // namespace Radez::QV::Protocol
