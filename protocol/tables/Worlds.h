/*
 * Lays out the map as flat tables joined by ids: a region names its world, an area its region, an
 * area's level its area, and a location the level it lies on. Locations therefore belong to one
 * difficulty of an area, not to the area as a whole.
 */
#pragma once
// The map: worlds, regions, areas, locations.
#include "protocol/tables/Table.h"

namespace Radez::QV::Protocol {

enum class WorldType : std::uint8_t { Normal = 1, Event, Tutorial };

struct World {
  TABLE(Worlds, "w", Master)
  FIELDS(World, (std::uint16_t, Id), (std::uint8_t, WorldType), (std::string, Name))
};

struct Region {
  TABLE(Regions, "r", Master)
  FIELDS(Region, (std::uint16_t, Id), (std::uint16_t, WorldId), (std::string, Name), (std::uint16_t, SkyNo), (std::uint16_t, TerrainNo),
         (std::uint16_t, LightNo))
};

struct Area {
  TABLE(Areas, "a", Master)
  FIELDS(Area, (std::uint16_t, Id), (std::uint16_t, RegionId), (std::uint32_t, EventQuestId), (std::string, Name))
};

enum class LevelType : std::uint8_t { Normal = 1, Hard, Extreme };

struct AreaLevel {
  TABLE(AreaLevels, "al", Master)
  FIELDS(AreaLevel, (std::uint16_t, Id), (std::uint16_t, AreaId), (std::uint8_t, LevelType), (std::uint16_t, ProgressAmount))
};

// A shrine stays locked until its condition is met.
enum class LocationType : std::uint8_t { Normal = 1, Shrine };

struct Location {
  TABLE(Locations, "l", Master)
  FIELDS(Location, (std::uint32_t, Id), (std::uint16_t, AreaLevelId), (std::uint16_t, PlaceNo), (std::string, Name),
         (std::uint8_t, LocationType))
};

struct ShrineCondition {
  TABLE(ShrineConditions, "sc", Master)
  FIELDS(ShrineCondition, (std::uint16_t, Id), (std::uint16_t, AreaLevelId), (std::uint32_t, LocationId), (float, ProgressPercent))
};

// Its rows name an event quest directly, with no area in between.
struct NoAreaEventQuestLevel {
  TABLE(NoAreaEventQuestLevels, "nal", Master)
  FIELDS(NoAreaEventQuestLevel, (std::uint32_t, Id), (std::uint32_t, EventQuestId), (std::uint8_t, LevelType))
};

// Locked has the highest number, so comparing statuses by size would put a locked location above a
// completed one; 0 is no status.
enum class LocationStatus : std::uint8_t { Newed = 1, Opened, Cleared, Completed, Locked };

}  // namespace Radez::QV::Protocol
