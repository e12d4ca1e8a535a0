/*
 * Joins the player's unlocked levels and reached locations to the map tables. Both checks climb
 * from the player's row towards its area through id lookups, and a link that finds nothing makes
 * the row count as no match.
 */
#include "game/data/quests/UserWorlds.h"

#include <algorithm>

#include "game/data/Words.h"
#include "game/data/quests/Worlds.h"

namespace Radez::QV::Models {

REGISTER_TABLE(UserAreaLevel)
REGISTER_TABLE(UserLocation)

RowPtr<AreaLevel> UserAreaLevel::AreaLevel() const { return AreaLevels::First<&AreaLevel::Id>(AreaLevelId); }
bool UserAreaLevels::IsMatch(const Area& area) {
  return std::ranges::any_of(All(), [&](const RowPtr<UserAreaLevel>& unlocked) {
    const RowPtr<AreaLevel> level = unlocked->AreaLevel();
    return level && level->AreaId == area.Id && level->Area();
  });
}

std::string UserLocation::StatusName() const { return ProgressName(Status); }
RowPtr<Location> UserLocation::Location() const { return Locations::FindLocation(LocationId); }

bool UserLocations::HasNewPlace() {
  return std::ranges::any_of(All(), [](const RowPtr<UserLocation>& reached) {
    // Null is handed down the chain, so a place without level or area is never announced as new.
    const RowPtr<Location> place = reached->IsMatchStatus(Protocol::LocationStatus::Newed) ? reached->Location() : nullptr;
    const RowPtr<AreaLevel> level = place ? place->AreaLevel() : nullptr;
    const RowPtr<Area> area = level ? level->Area() : nullptr;
    return area && !area->EventQuest();
  });
}

}  // namespace Radez::QV::Models
