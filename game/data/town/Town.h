#pragma once
// What the player's town gives him.
#include "game/data/Table.h"
#include "protocol/tables/Heroes.h"
#include "protocol/tables/Town.h"

namespace Radez::QV::Models {

// What stands in the town: a building, a decoration or a part of the ground.
struct Placement : Protocol::Placement {
  bool IsMatchPlacementType(Protocol::PlacementType type) const { return IsMember(PlacementType, type); }
  std::string IconAssetBundleName() const;  // in the first skin
};
struct Placements : Table<Placement> {
  using Placement = Models::Placement;
  using PlacementType = Protocol::PlacementType;
};

struct PlacementLevel : Protocol::PlacementLevel {
  RowPtr<Models::Placement> Placement() const;
};
struct PlacementLevels : Table<PlacementLevel> {
  using PlacementLevel = Models::PlacementLevel;
};

struct UserPlacement : Protocol::UserPlacement {
  bool IsMatchStatus(Protocol::PlacementStatus status) const { return IsMember(Status, status); }
  RowPtr<Models::PlacementLevel> PlacementLevel() const;
};
struct UserPlacements : Table<UserPlacement> {
  using UserPlacement = Models::UserPlacement;
  using Status = Protocol::PlacementStatus;
  static RowList<UserPlacement> NowConstructionPlacements();  // being built or enhanced
  static int FinishedConstructionCount();                     // of those, the ones that wait to be completed
};

struct PlacementSkin : Protocol::PlacementSkin {};
struct PlacementSkins : Table<PlacementSkin> {
  using PlacementSkin = Models::PlacementSkin;
};

struct Carpenter : Protocol::Carpenter {};
struct Carpenters : Table<Carpenter> {
  using Carpenter = Models::Carpenter;
};

// Percents of a stat that the town adds for heroes of an element or a job.
struct UserTownBuff : Protocol::UserTownBuff {};
struct UserTownBuffs : Table<UserTownBuff> {
  using UserTownBuff = Models::UserTownBuff;
  using Parameter = Protocol::TownBuffParameter;
  using Target = Protocol::TownBuffTarget;

  static RowPtr<UserTownBuff> Get(Parameter parameter, Target target);
  static RowPtr<UserTownBuff> Get(Parameter parameter, Protocol::ElementType element);
  static RowPtr<UserTownBuff> Get(Parameter parameter, Protocol::JobType job);
};

}  // namespace Radez::QV::Models
