/*
 * Keeps what must outlast a single draw: the count per plan, the added rate per weight bonus, and
 * the points per PointId.
 */
#pragma once
// The player's counters of draws.
#include "protocol/tables/Table.h"

namespace Radez::QV::Protocol {

struct UserGachaCount {
  TABLE(UserGachaCounts, "ugc", Player)
  FIELDS(UserGachaCount, (std::uint64_t, Id), (std::uint32_t, GachaPlanId), (std::uint32_t, Count), (Engine::DateTime, UpdatedAt))
};

// Keyed to a weight bonus and not to a plan, unlike UserGachaCount.
struct UserGachaAddRate {
  TABLE(UserGachaAddRates, "ugr", Player)
  FIELDS(UserGachaAddRate, (std::uint64_t, Id), (std::uint32_t, GachaWeightBonusId), (float, AddRate), (std::uint32_t, CountFromMax),
         (std::uint32_t, ResetCount))
};

struct UserGachaPoint {
  TABLE(UserGachaPoints, "ugp", Player)
  FIELDS(UserGachaPoint, (std::uint64_t, Id), (std::uint16_t, PointId), (std::uint32_t, Point))
};

}  // namespace Radez::QV::Protocol
