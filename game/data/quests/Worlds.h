#pragma once
// The map: a world has regions, a region areas, an area a level for each difficulty, and a level the locations where quests wait.
#include "game/data/Fwd.h"
#include "game/data/Table.h"
#include "protocol/tables/Worlds.h"

namespace Radez::QV::Models {

struct World : Protocol::World {
  bool IsMatchWorldType(Protocol::WorldType type) const { return IsMember(WorldType, type); }
  RowList<Region> Regions() const;
};
struct Worlds : Table<World> {
  using World = Models::World;
  using WorldType = Protocol::WorldType;
};

struct Region : Protocol::Region {
  std::string SkySceneAssetBundleName() const;
  std::string TerrainSceneAssetBundleName() const;
  std::string LightSceneAssetBundleName() const;
  RowPtr<Models::World> World() const;
  RowList<Area> Areas() const;
};
struct Regions : Table<Region> {
  using Region = Models::Region;
};

struct Area : Protocol::Area {
  std::string AssetBundleName() const;
  RowPtr<Models::Region> Region() const;
  RowPtr<Models::EventQuest> EventQuest() const;
  RowList<AreaLevel> AreaLevels() const;
};
struct Areas : Table<Area> {
  using Area = Models::Area;
};

struct AreaLevel : Protocol::AreaLevel {
  std::string LevelName() const;
  bool IsMatchLevelType(Protocol::LevelType type) const { return IsMember(LevelType, type); }
  RowPtr<Models::Area> Area() const;
  RowList<Location> Locations() const;
  RowList<ShrineCondition> ShrineConditions() const;
  RowList<UserAreaLevel> UserAreaLevels() const;
};
struct AreaLevels : Table<AreaLevel> {
  using AreaLevel = Models::AreaLevel;
  using LevelType = Protocol::LevelType;
};

struct Location : Protocol::Location {
  bool IsMatchLocationType(Protocol::LocationType type) const { return IsMember(LocationType, type); }
  RowPtr<Models::AreaLevel> AreaLevel() const;
  RowList<Quest> Quests() const;
  RowPtr<Models::ShrineCondition> ShrineCondition() const;
  RowList<UserLocation> UserLocations() const;
};
struct Locations : Table<Location> {
  using Location = Models::Location;
  using LocationType = Protocol::LocationType;
  static RowPtr<Location> FindLocation(std::uint32_t id);
};

// How far the player must come in a level to open a shrine. The server judges; here it is told.
struct ShrineCondition : Protocol::ShrineCondition {
  RowPtr<Models::AreaLevel> AreaLevel() const;
  RowPtr<Models::Location> Location() const;
};
struct ShrineConditions : Table<ShrineCondition> {
  using ShrineCondition = Models::ShrineCondition;
};

}  // namespace Radez::QV::Models
