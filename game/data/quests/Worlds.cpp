/*
 * Links the map tables in both directions and names the assets of regions and areas. Going down, a
 * row collects the children that carry its id; going up, it finds its parent by the id it holds.
 * Lists may be empty and single rows may be null, so callers test before they go further. The
 * player's own rows hang on levels and locations in the same way.
 */
#include "game/data/quests/Worlds.h"

#include <algorithm>
#include "game/data/quests/UserWorlds.h"

#include "game/data/Words.h"
#include "game/data/quests/EventQuests.h"
#include "game/data/quests/Quests.h"
#include "protocol/AssetNamingConventions.h"

namespace Radez::QV::Models {

REGISTER_TABLE(World)
REGISTER_TABLE(Region)
REGISTER_TABLE(Area)
REGISTER_TABLE(AreaLevel)
REGISTER_TABLE(Location)
REGISTER_TABLE(ShrineCondition)

using Names = AssetManagements::AssetNamingConventions;

RowList<Region> World::Regions() const { return Regions::Every<&Region::WorldId>(Id); }

std::string Region::SkySceneAssetBundleName() const { return Names::RegionSkyModel(SkyNo); }
std::string Region::TerrainSceneAssetBundleName() const { return Names::RegionTerrainModel(TerrainNo); }
std::string Region::LightSceneAssetBundleName() const { return Names::WorldScene(LightNo); }
RowPtr<World> Region::World() const { return Worlds::First<&World::Id>(WorldId); }
RowList<Area> Region::Areas() const { return Areas::Every<&Area::RegionId>(Id); }

std::string Area::AssetBundleName() const { return Names::AreaSettingData(Id, 1); }
RowPtr<Region> Area::Region() const { return Regions::First<&Region::Id>(RegionId); }
// None for an area whose EventQuestId matches no row. UserLocations::HasNewPlace takes that as the
// mark of an area outside events.
RowPtr<EventQuest> Area::EventQuest() const { return EventQuests::First<&EventQuest::Id>(EventQuestId); }
RowList<AreaLevel> Area::AreaLevels() const { return AreaLevels::Every<&AreaLevel::AreaId>(Id); }

// The qualifier is needed: inside this method a bare LevelName would find the method itself, not
// the function that takes a level type.
std::string AreaLevel::LevelName() const { return Models::LevelName(LevelType); }
RowPtr<Area> AreaLevel::Area() const { return Areas::First<&Area::Id>(AreaId); }
RowList<Location> AreaLevel::Locations() const { return Locations::Every<&Location::AreaLevelId>(Id); }
RowList<ShrineCondition> AreaLevel::ShrineConditions() const { return ShrineConditions::Every<&ShrineCondition::AreaLevelId>(Id); }
RowList<UserAreaLevel> AreaLevel::UserAreaLevels() const { return UserAreaLevels::Every<&UserAreaLevel::AreaLevelId>(Id); }

RowPtr<AreaLevel> Location::AreaLevel() const { return AreaLevels::First<&AreaLevel::Id>(AreaLevelId); }
RowList<Quest> Location::Quests() const { return Quests::Every<&Quest::LocationId>(Id); }
// Searched by the location's id, not by the condition's own, and only the first match is used.
RowPtr<ShrineCondition> Location::ShrineCondition() const { return ShrineConditions::First<&ShrineCondition::LocationId>(Id); }
RowList<UserLocation> Location::UserLocations() const { return UserLocations::Every<&UserLocation::LocationId>(Id); }
RowPtr<Location> Locations::FindLocation(std::uint32_t id) { return First<&Location::Id>(id); }

RowPtr<AreaLevel> ShrineCondition::AreaLevel() const { return AreaLevels::First<&AreaLevel::Id>(AreaLevelId); }
RowPtr<Location> ShrineCondition::Location() const { return Locations::FindLocation(LocationId); }

}  // namespace Radez::QV::Models
