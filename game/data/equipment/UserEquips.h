/*
 * Describes what the player owns, pieces and skins, as records that point into the fixed tables by
 * id. Level and evolution logic comes to UserEquip from OwnedGrowth, which is told the type of its
 * stages.
 */
#pragma once
#include "game/data/heroes/Growth.h"
#include "protocol/records/Equips.h"

namespace Radez::QV::Models {

// A weapon or an accessory of the player's.
struct UserEquip : Protocol::UserEquip, OwnedGrowth<UserEquip, EquipEvolution> {
  // Follows the stage to its piece, so EquipEvolutionId must name a row in the tables.
  bool IsWeapon() const;
  RowPtr<Models::EquipEvolution> EquipEvolution() const;
  RowList<UserPartyHeroEquip> UserPartyHeroEquips() const;  // who carries it
};
struct UserEquips : Table<UserEquip> {
  using UserEquip = Models::UserEquip;
  static RowList<UserEquip> UserWeapons();
  static RowList<UserEquip> UserAccessorys();
  static bool IsAnyImmatureEquip();  // something can still gain levels

  static RowList<EquipEvolution> AllEvolutions();
  static RowList<EquipEvolution> UserWeaponsAllEvolutions();
  static RowList<EquipEvolution> UserAccessorysAllEvolutions();
};

struct UserEquipSkin : Protocol::UserEquipSkin {
  RowPtr<Models::EquipSkin> EquipSkin() const;
};
struct UserEquipSkins : Table<UserEquipSkin> {
  using UserEquipSkin = Models::UserEquipSkin;
};

}  // namespace Radez::QV::Models
