/*
 * Describes equipment as master data. EquipEvolution rows are the stages of an Equip and inherit
 * the stats and formulas of GrowthStage; further tables hold what enhancing, awakening, evolving,
 * selling and exchanging take or give. EquipLevelupExp and EquipGrowupCost put tables behind the
 * shared formulas of LevelCurve and GrowthCost. The one piece of logic here is ExpFor, which
 * decides what a material gives to a piece.
 */
#pragma once
// Weapons and accessories, how they grow, and the player's own.
#include "protocol/tables/Growth.h"
#include "protocol/tables/Table.h"

namespace Radez::QV::Protocol {

// Weapons have the number of the job that can carry them.
enum class EquipType : std::uint8_t {
  // The values count on from 1 to 10 at WeaponAll, and rows store them as bare numbers, so an
  // entry put in between would change what existing rows mean.
  WeaponSaber = 1,
  WeaponMage,
  WeaponGunner,
  WeaponFighter,
  WeaponWarrior,
  WeaponArcher,
  WeaponDoubleSaber,
  WeaponLancer,
  WeaponHeavyGunner,
  WeaponAll,  // only of materials: they suit everything
  Accessory = 99,
};

struct Equip {
  TABLE(Equips, "e", Master)
  FIELDS(Equip, (std::uint32_t, Id), (std::uint8_t, Rarity), (std::uint8_t, EquipType), (std::uint32_t, ExchangeCost))
};

struct EquipSkin {
  TABLE(EquipSkins, "es", Master)
  FIELDS(EquipSkin, (std::uint32_t, Id), (std::string, Name), (std::uint8_t, EquipType), (std::uint8_t, SkinType),
         (std::uint32_t, SkinCode))
};

// The inherited OnLevel has to be given the last level, which is not stored here: it is the
// MaxLevel of the EquipLevelupExp that EquipLevelupExpId names.
struct EquipEvolution : GrowthStage {
  TABLE(EquipEvolutions, "ee", Master)
  FIELDS(EquipEvolution, (std::uint32_t, Id), (std::uint32_t, EquipId), (std::uint16_t, EquipLevelupExpId),
         (std::uint32_t, DefaultEquipSkinId), (std::uint8_t, ElementType), (float, MaxCooltimeReduction), (float, MinCooltimeReduction),
         (float, WalkSpeed), (float, RunSpeed))
};

struct EquipEnhancementItem {
  TABLE(EquipEnhancementItems, "een", Master)
  FIELDS(EquipEnhancementItem, (std::uint32_t, Id), (std::uint32_t, ItemId), (std::uint8_t, EquipType), (std::uint32_t, Exp))
  static constexpr float JobBonus = 50;  // percent
  // A material of the piece's own type, or of WeaponAll, earns the bonus, and WeaponAll does so
  // for accessories too. With Exp 100 that makes 150, otherwise 100.
  std::uint32_t ExpFor(const Equip& equip) const {
    // Within this struct EquipType is the column, a plain number, so the enum needs the Protocol::
    // prefix and a cast.
    const bool suits = EquipType == equip.EquipType || EquipType == static_cast<std::uint8_t>(Protocol::EquipType::WeaponAll);
    return suits ? ExpWithBonus(Exp, JobBonus) : Exp;
  }
};

struct EquipAwakeningItem {
  TABLE(EquipAwakeningItems, "eai", Master)
  FIELDS(EquipAwakeningItem, (std::uint32_t, Id), (std::uint32_t, EquipId), (std::uint32_t, ItemId), (std::uint16_t, Amount))
};

struct EquipEvolutionItem {
  TABLE(EquipEvolutionItems, "eev", Master)
  FIELDS(EquipEvolutionItem, (std::uint32_t, Id), (std::uint32_t, EquipEvolutionId), (std::uint32_t, ItemId), (std::uint8_t, Amount))
};

// Asks for pieces at a given stage, not merely for pieces of a given Equip.
struct EquipEvolutionEquip {
  TABLE(EquipEvolutionEquips, "eee", Master)
  FIELDS(EquipEvolutionEquip, (std::uint32_t, Id), (std::uint32_t, EquipEvolutionId), (std::uint32_t, RequiredEquipEvolutionId),
         (std::uint8_t, Amount))
};

struct EquipEvolutionSkill {
  TABLE(EquipEvolutionSkills, "ees", Master)
  FIELDS(EquipEvolutionSkill, (std::uint32_t, Id), (std::uint32_t, EquipEvolutionId), (std::uint32_t, SkillId), (std::uint8_t, AppearType))
};

struct EquipGrowupCost : GrowthCost {
  TABLE(EquipGrowupCosts, "egc", Master)
};

struct EquipLevelupExp : LevelCurve {
  TABLE(EquipLevelupExps, "ele", Master)
};

struct EquipSellPrice {
  TABLE(EquipSellPrices, "esp", Master)
  FIELDS(EquipSellPrice, (std::uint32_t, Id), (std::uint32_t, EquipId), (std::uint8_t, WalletType), (std::uint32_t, Amount))
};

// The materials that a piece is taken apart for.
enum class ExchangeType : std::uint8_t { Enhancement = 1, Awakening };

struct EquipExchange {
  TABLE(EquipExchanges, "eex", Master)
  FIELDS(EquipExchange, (std::uint32_t, Id), (std::uint32_t, EquipId), (std::uint8_t, ExchangeType), (std::uint32_t, ItemId),
         (std::uint16_t, Amount))
};

}  // namespace Radez::QV::Protocol
