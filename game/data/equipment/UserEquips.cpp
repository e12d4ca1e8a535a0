/*
 * Sorts the player's equipment into weapons and accessories and finds the stage, skin and carriers
 * of what is owned. The kind is not read from the owned row but from its piece, by way of the
 * stage. The lists of evolutions reuse the same split and hand the result to one common helper.
 */
#include "game/data/equipment/UserEquips.h"

#include "game/data/equipment/EquipEvolutions.h"
#include "game/data/equipment/Equips.h"
#include "game/data/heroes/UserParties.h"

namespace Radez::QV::Models {

REGISTER_TABLE(UserEquip)
REGISTER_TABLE(UserEquipSkin)

RowPtr<EquipEvolution> UserEquip::EquipEvolution() const { return EquipEvolutions::First<&EquipEvolution::Id>(EquipEvolutionId); }
RowList<UserPartyHeroEquip> UserEquip::UserPartyHeroEquips() const {
  return UserPartyHeroEquips::Every<&UserPartyHeroEquip::UserEquipId>(Id);
}
bool UserEquip::IsWeapon() const { return EquipEvolution()->Equip()->IsWeapon(); }

RowList<UserEquip> UserEquips::UserWeapons() { return All().Where(std::mem_fn(&UserEquip::IsWeapon)); }
// The exact opposite of UserWeapons, so a piece is in one list or the other.
RowList<UserEquip> UserEquips::UserAccessorys() { return All().Where(std::not_fn(std::mem_fn(&UserEquip::IsWeapon))); }
// Looks for a single piece below its highest level; with nothing owned the answer is no.
bool UserEquips::IsAnyImmatureEquip() { return static_cast<bool>(All().First(std::not_fn(std::mem_fn(&UserEquip::IsMaxLevel)))); }

RowList<EquipEvolution> UserEquips::AllEvolutions() { return UserEquip::EvolutionsOf(All()); }
RowList<EquipEvolution> UserEquips::UserWeaponsAllEvolutions() { return UserEquip::EvolutionsOf(UserWeapons()); }
RowList<EquipEvolution> UserEquips::UserAccessorysAllEvolutions() { return UserEquip::EvolutionsOf(UserAccessorys()); }

RowPtr<EquipSkin> UserEquipSkin::EquipSkin() const { return EquipSkins::First<&EquipSkin::Id>(EquipSkinId); }

}  // namespace Radez::QV::Models
