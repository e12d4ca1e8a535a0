/*
 * Answers what a piece of equipment is across its stages: its first and last stage, its highest
 * rarity, its skins, icons and names. A piece finds its stages by EquipId, puts them in order of
 * level where that matters, and reads the answer from the stage or from that stage's skin. A skin
 * names its own icon and leaves the weapon models to the Weapon namespace, once for each hand.
 */
#include "game/data/equipment/Equips.h"

#include "engine/data/Localization.h"
#include "game/data/equipment/EquipEvolutions.h"
#include "game/data/equipment/EquipGrowth.h"
#include "game/data/equipment/UserEquips.h"
#include "game/data/equipment/WeaponModels.h"
#include "game/data/heroes/Heroes.h"
#include "game/data/heroes/UserParties.h"
#include "protocol/AssetNamingConventions.h"

namespace Radez::QV::Models {

REGISTER_TABLE(Equip)
REGISTER_TABLE(EquipSkin)

std::string Equips::EquipTypeName(std::uint8_t type) {
  // Accessories go first because the other types are looked up as jobs: a weapon type and the job
  // that wields it share a number.
  if (type == static_cast<std::uint8_t>(EquipType::Accessory)) return Engine::Localize("Words/Accessory");
  const std::string weapon = Heroes::JobName(type);
  // A type without a job name falls back to the general word for a weapon.
  return weapon.empty() ? Engine::Localize("Words/Weapon") : weapon;
}

// Evolution levels count on top of the base: Rarity 3 with a last stage of EvolutionLevel 2 gives
// 5.
std::int32_t Equip::MaxRarity() const { return Rarity + SkinChangedEvolution()->EvolutionLevel; }
// Ordered by level before the first is taken, so the order of rows in the table does not matter.
RowPtr<EquipEvolution> Equip::OriginalEvolution() const { return InLevelOrder(EquipEvolutions()).First(); }
RowPtr<EquipEvolution> Equip::SkinChangedEvolution() const { return InLevelOrder(EquipEvolutions()).Last(); }
RowPtr<EquipSkin> Equip::EquipSkin(std::uint8_t evolutionLevel) const {
  // The level must be that of a stage the piece has, as the skin is asked of the stage found.
  return EquipEvolutions().First([=](const EquipEvolution& stage) { return stage.EvolutionLevel == evolutionLevel; })->EquipSkin();
}
std::string Equip::IconAssetBundleName() const { return EquipEvolutions().First()->IconAssetBundleName(); }

RowList<EquipEvolution> Equip::EquipEvolutions() const { return EquipEvolutions::Every<&EquipEvolution::EquipId>(Id); }
RowList<EquipAwakeningItem> Equip::EquipAwakeningItems() const { return EquipAwakeningItems::OfEquip(*this); }
RowList<EquipExchange> Equip::EquipExchanges() const { return EquipExchanges::Every<&EquipExchange::EquipId>(Id); }
RowList<EquipSellPrice> Equip::EquipSellPrices() const { return EquipSellPrices::Every<&EquipSellPrice::EquipId>(Id); }

std::string EquipSkin::RightWeaponModelAssetBundleName() const {
  return Weapon::ModelNameOf(EquipType, SkinCode, CharacterControllers::HandType::Right);
}
std::string EquipSkin::LeftWeaponModelAssetBundleName() const {
  return Weapon::ModelNameOf(EquipType, SkinCode, CharacterControllers::HandType::Left);
}
std::string EquipSkin::IconAssetBundleName() const {
  return AssetManagements::AssetNamingConventions::EquipIconTexture(EquipType, SkinCode);
}

// Stages that have this as their default skin, which may belong to different pieces.
RowList<EquipEvolution> EquipSkin::EquipEvolutions() const { return EquipEvolutions::Every<&EquipEvolution::DefaultEquipSkinId>(Id); }
RowList<UserEquipSkin> EquipSkin::UserEquipSkins() const { return UserEquipSkins::Every<&UserEquipSkin::EquipSkinId>(Id); }
RowList<UserPartyHeroEquip> EquipSkin::UserPartyHeroEquips() const {
  return UserPartyHeroEquips::Every<&UserPartyHeroEquip::EquipSkinId>(Id);
}

}  // namespace Radez::QV::Models
