#pragma once
// What can be built in the town, what the player has built, and what it gives him.
#include "game/data/Table.h"
#include "protocol/records/Town.h"
#include "protocol/tables/Kinds.h"
#include "protocol/tables/Town.h"

namespace Radez::QV::Models {

struct PlacementSkin : Protocol::PlacementSkin {};
struct PlacementSkins : Table<PlacementSkin> {
  using PlacementSkin = Models::PlacementSkin;
};

// What stands in the town: a building, a decoration or a part of the ground.
struct Placement : Protocol::Placement {
  bool IsMatchPlacementType(Protocol::PlacementType type) const { return IsMember(PlacementType, type); }
  std::string IconAssetBundleName() const;  // in the first skin; empty without any
};
struct Placements : Table<Placement> {
  using Placement = Models::Placement;
  using PlacementType = Protocol::PlacementType;
  using BuffType = Protocol::PlacementBuffType;
};

struct PlacementLevelBuff : Protocol::PlacementLevelBuff {
  bool IsMatchTarget(Protocol::TownBuffTarget target) const { return IsMember(Target, target); }
  bool IsMatchParameter(Protocol::TownBuffParameter parameter) const { return IsMember(Parameter, parameter); }
};
struct PlacementLevelBuffs : Table<PlacementLevelBuff> {
  using PlacementLevelBuff = Models::PlacementLevelBuff;
  using Parameter = Protocol::TownBuffParameter;
  using Target = Protocol::TownBuffTarget;
  static std::string GetBuffName(const PlacementLevelBuff& buff);  // empty for a stat of heroes
};

// Its costs and its rank are those of reaching it.
struct PlacementLevel : Protocol::PlacementLevel {
  RowPtr<Models::Placement> Placement() const;
  RowPtr<Models::PlacementSkin> PlacementSkin() const;
  RowList<PlacementLevelBuff> PlacementLevelBuffs() const;
  RowPtr<PlacementLevel> NextPlacementLevel() const;  // none at the top
};
struct PlacementLevels : Table<PlacementLevel> {
  using PlacementLevel = Models::PlacementLevel;
};

// An unused one is at the level that its first construction builds.
struct UserPlacement : Protocol::UserPlacement {
  bool IsMatchStatus(Protocol::PlacementStatus status) const { return IsMember(Status, status); }
  bool IsConstruction() const;  // being built or enhanced, or waiting to be completed
  RowPtr<Models::PlacementLevel> PlacementLevel() const;
  RowPtr<Models::PlacementSkin> PlacementSkin() const;
};
struct UserPlacements : Table<UserPlacement> {
  using UserPlacement = Models::UserPlacement;
  using Status = Protocol::PlacementStatus;
  static RowList<UserPlacement> NowConstructionPlacements();
  static int FinishedConstructionCount();  // of those, the ones that wait to be completed
};

struct UserPlacementSkin : Protocol::UserPlacementSkin {};
struct UserPlacementSkins : Table<UserPlacementSkin> {
  using UserPlacementSkin = Models::UserPlacementSkin;
};

// A step of how many constructions may run at once. Each may be none.
struct Carpenter : Protocol::Carpenter {};
struct Carpenters : Table<Carpenter> {
  using Carpenter = Models::Carpenter;
  static RowPtr<Carpenter> NowCarpenter();
  static RowPtr<Carpenter> NextCarpenter();
  static RowPtr<Carpenter> LimitCarpenter();  // the last step

  // 0 without such a step.
  static std::uint8_t NowCarpenterAmount();
  static std::uint8_t LimitCarpenterAmount();
  static bool IsAtLimit() { return NowCarpenter() == LimitCarpenter(); }
};

// All that the town grants, as the server has added it up.
struct UserTownBuff : Protocol::UserTownBuff {
  bool IsMatchTarget(Protocol::TownBuffTarget target) const { return IsMember(Target, target); }
  bool IsMatchParameter(Protocol::TownBuffParameter parameter) const { return IsMember(Parameter, parameter); }
};
struct UserTownBuffs : Table<UserTownBuff> {
  using UserTownBuff = Models::UserTownBuff;
  using Parameter = Protocol::TownBuffParameter;
  using Target = Protocol::TownBuffTarget;

  static RowPtr<UserTownBuff> Get(Parameter parameter, Target target);
  static float GetAmount(Parameter parameter, Target target);  // 0 without one
  // Percents of a stat, for heroes of an element or a job.
  static RowPtr<UserTownBuff> Get(Parameter parameter, Protocol::ElementType element);
  static RowPtr<UserTownBuff> Get(Parameter parameter, Protocol::JobType job);

  // How many items a Zadezede of that kind leaves.
  static std::int32_t UserExpItemAmount();
  static std::int32_t HeroEnhanceItemAmount();
  static std::int32_t WeaponEnhanceItemAmount();
};

}  // namespace Radez::QV::Models
