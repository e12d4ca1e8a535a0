#pragma once
// How far the player's road leads over the map.
#include "game/data/Fwd.h"
#include "game/data/Table.h"
#include "protocol/records/Worlds.h"
#include "protocol/tables/Worlds.h"

namespace Radez::QV::Models {

// The levels that the player has unlocked.
struct UserAreaLevel : Protocol::UserAreaLevel {
  RowPtr<Models::AreaLevel> AreaLevel() const;
};
struct UserAreaLevels : Table<UserAreaLevel> {
  using UserAreaLevel = Models::UserAreaLevel;
  static bool IsMatch(const Area& area);  // whether one of them is the area's
};

// The locations to which the player's road leads. He may still find them locked.
struct UserLocation : Protocol::UserLocation {
  std::string StatusName() const;
  bool IsMatchStatus(Protocol::LocationStatus status) const { return IsMember(Status, status); }
  RowPtr<Models::Location> Location() const;
};
struct UserLocations : Table<UserLocation> {
  using UserLocation = Models::UserLocation;
  static bool HasNewPlace();  // on the road, not in an event
  using Status = Protocol::LocationStatus;
};

}  // namespace Radez::QV::Models
