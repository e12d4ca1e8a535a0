#pragma once
// The player's progress on the map.
#include "protocol/tables/Table.h"

namespace Radez::QV::Protocol {

struct UserAreaLevel {
  TABLE(UserAreaLevels, "ual", Player)
  FIELDS(UserAreaLevel, (std::uint16_t, AreaLevelId), (std::uint16_t, ProgressAmount))
};

struct UserLocation {
  TABLE(UserLocations, "ul", Player)
  FIELDS(UserLocation, (std::uint32_t, LocationId), (std::uint8_t, Status))
};

}  // namespace Radez::QV::Protocol
