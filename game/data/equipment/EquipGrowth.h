/*
 * Adds lookups to the plain protocol rows on enhancing, awakening, evolving, selling and
 * exchanging equipment, each with a table type to search. Rows that name an item lead to it
 * through Item, and the other side of the link is a piece or a stage. Equip and EquipEvolution
 * hold the lookups that start from the equipment and end in these rows. Some rows also carry a
 * type column, which the IsMatch methods compare with a protocol enum.
 */
#pragma once
// What equipment grows by, and what it is worth to those who part with it.
#include "game/data/Fwd.h"
#include "game/data/Table.h"
#include "protocol/tables/Equips.h"
#include "protocol/tables/Items.h"

namespace Radez::QV::Models {

// Tied to a type of equipment rather than to one piece, so there is no Equip to look up.
struct EquipEnhancementItem : Protocol::EquipEnhancementItem {
  bool IsMatchEquipType(Protocol::EquipType type) const { return IsMember(EquipType, type); }
  RowPtr<Models::Item> Item() const;
};
struct EquipEnhancementItems : Table<EquipEnhancementItem> {
  using EquipEnhancementItem = Models::EquipEnhancementItem;
  using EquipType = Protocol::EquipType;
};

// How many awakening levels a unit of the item gives a piece.
struct EquipAwakeningItem : Protocol::EquipAwakeningItem {
  RowPtr<Models::Item> Item() const;
  RowPtr<Models::Equip> Equip() const;
};
struct EquipAwakeningItems : Table<EquipAwakeningItem> {
  using EquipAwakeningItem = Models::EquipAwakeningItem;
  // Stands on the table, so that it can be called with any piece at hand; the result may hold
  // several items.
  static RowList<EquipAwakeningItem> OfEquip(const Equip& equip);
};

// What it takes to evolve into the stage: items, and for accessories other pieces too.
struct EquipEvolutionItem : Protocol::EquipEvolutionItem {
  RowPtr<Models::Item> Item() const;
  // The stage that the item helps to reach, not the one left behind.
  RowPtr<Models::EquipEvolution> EquipEvolution() const;
};
struct EquipEvolutionItems : Table<EquipEvolutionItem> {
  using EquipEvolutionItem = Models::EquipEvolutionItem;
};
struct EquipEvolutionEquip : Protocol::EquipEvolutionEquip {
  RowPtr<Models::EquipEvolution> EquipEvolution() const;
};
struct EquipEvolutionEquips : Table<EquipEvolutionEquip> {
  using EquipEvolutionEquip = Models::EquipEvolutionEquip;
};

// Joins one stage to one skill. AppearType sits on this row and not on the skill, so the same
// skill can appear differently from stage to stage.
struct EquipEvolutionSkill : Protocol::EquipEvolutionSkill {
  bool IsMatchAppearType(Protocol::AppearType type) const { return IsMember(AppearType, type); }
  RowPtr<Models::EquipEvolution> EquipEvolution() const;
  RowPtr<Models::Skill> Skill() const;
};
struct EquipEvolutionSkills : Table<EquipEvolutionSkill> {
  using EquipEvolutionSkill = Models::EquipEvolutionSkill;
  using AppearType = Protocol::AppearType;
};

// Adds nothing to the protocol row: the struct is there to give the table a row type in Models.
struct EquipGrowupCost : Protocol::EquipGrowupCost {};
struct EquipGrowupCosts : Table<EquipGrowupCost> {
  using EquipGrowupCost = Models::EquipGrowupCost;
};

struct EquipLevelupExp : Protocol::EquipLevelupExp {
  // Several stages may name the same row, so a change to it touches them all.
  RowList<EquipEvolution> EquipEvolutions() const;
};
struct EquipLevelupExps : Table<EquipLevelupExp> {
  using EquipLevelupExp = Models::EquipLevelupExp;
};

// One row is a price in one kind of wallet. A piece can have several, which is why
// Equip::EquipSellPrices gives a list.
struct EquipSellPrice : Protocol::EquipSellPrice {
  bool IsMatchWalletType(Protocol::WalletType type) const { return IsMember(WalletType, type); }
  RowPtr<Models::Equip> Equip() const;
};
struct EquipSellPrices : Table<EquipSellPrice> {
  using EquipSellPrice = Models::EquipSellPrice;
  using WalletType = Protocol::WalletType;
};

// The materials that a piece is taken apart for.
struct EquipExchange : Protocol::EquipExchange {
  // Rows of a piece can differ in this type, so filter by it before adding up materials.
  bool IsMatchExchangeType(Protocol::ExchangeType type) const { return IsMember(ExchangeType, type); }
  RowPtr<Models::Item> Item() const;
  RowPtr<Models::Equip> Equip() const;
};
struct EquipExchanges : Table<EquipExchange> {
  using EquipExchange = Models::EquipExchange;
  using ExchangeType = Protocol::ExchangeType;
};

}  // namespace Radez::QV::Models
