/*
 * Splits equipment into the piece, which stays the same through its stages, and the skin, which
 * gives models and icons. A piece leads to its stages and to the rows on awakening, exchange and
 * sale; a skin leads to the stages that use it by default, to owned skins and to party members'
 * equipment. The two meet in EquipEvolution, which names both.
 */
#pragma once
// Weapons and accessories: what does not change while they grow, and what they look like.
#include "game/data/Fwd.h"
#include "game/data/Table.h"
#include "protocol/tables/Equips.h"

namespace Radez::QV::Models {

struct Equip : Protocol::Equip {
  bool IsMatchEquipType(Protocol::EquipType type) const { return IsMember(EquipType, type); }
  // Whatever is not an accessory is a weapon, so a new weapon type needs no change here.
  bool IsWeapon() const { return !IsMatchEquipType(Protocol::EquipType::Accessory); }

  // Rarity in the last stage, not in the one a player has reached.
  std::int32_t MaxRarity() const;
  RowPtr<EquipEvolution> OriginalEvolution() const;     // the first stage
  RowPtr<EquipEvolution> SkinChangedEvolution() const;  // the last one
  // Wants the EvolutionLevel of an existing stage, not its place in the list.
  RowPtr<Models::EquipSkin> EquipSkin(std::uint8_t evolutionLevel) const;
  std::string IconAssetBundleName() const;

  RowList<EquipEvolution> EquipEvolutions() const;
  RowList<EquipAwakeningItem> EquipAwakeningItems() const;
  RowList<EquipExchange> EquipExchanges() const;
  RowList<EquipSellPrice> EquipSellPrices() const;
};
struct Equips : Table<Equip> {
  using Equip = Models::Equip;
  using EquipType = Protocol::EquipType;
  static RowList<Equip> Weapons() { return All().Where(std::mem_fn(&Equip::IsWeapon)); }
  static std::string EquipTypeName(std::uint8_t type);
};

struct EquipSkin : Protocol::EquipSkin {
  bool IsMatchEquipType(Protocol::EquipType type) const { return IsMember(EquipType, type); }
  bool IsMatchSkinType(Protocol::SkinType type) const { return IsMember(SkinType, type); }
  // Empty for a hand that is left free.
  std::string RightWeaponModelAssetBundleName() const;
  std::string LeftWeaponModelAssetBundleName() const;
  std::string IconAssetBundleName() const;

  RowList<EquipEvolution> EquipEvolutions() const;
  RowList<UserEquipSkin> UserEquipSkins() const;
  RowList<UserPartyHeroEquip> UserPartyHeroEquips() const;
};
struct EquipSkins : Table<EquipSkin> {
  using EquipSkin = Models::EquipSkin;
  using EquipType = Protocol::EquipType;
  using SkinType = Protocol::SkinType;
};

}  // namespace Radez::QV::Models
