/*
 * Leads from the rows on growth, sale and exchange of equipment to the items, pieces, stages and
 * skills that they name. Costs and skills of evolution belong to a stage, while awakening, sale
 * and exchange go by the piece, whatever its stage. Growth costs are registered here as a table
 * but have no links to follow.
 */
#include "game/data/equipment/EquipGrowth.h"

#include "game/data/account/Items.h"
#include "game/data/battle/Skills.h"
#include "game/data/equipment/EquipEvolutions.h"
#include "game/data/equipment/Equips.h"

namespace Radez::QV::Models {

REGISTER_TABLE(EquipEnhancementItem)
REGISTER_TABLE(EquipAwakeningItem)
REGISTER_TABLE(EquipEvolutionItem)
REGISTER_TABLE(EquipEvolutionEquip)
REGISTER_TABLE(EquipEvolutionSkill)
REGISTER_TABLE(EquipGrowupCost)
REGISTER_TABLE(EquipLevelupExp)
REGISTER_TABLE(EquipSellPrice)
REGISTER_TABLE(EquipExchange)

RowPtr<Item> EquipEnhancementItem::Item() const { return Items::First<&Item::Id>(ItemId); }

RowPtr<Item> EquipAwakeningItem::Item() const { return Items::First<&Item::Id>(ItemId); }
RowPtr<Equip> EquipAwakeningItem::Equip() const { return Equips::First<&Equip::Id>(EquipId); }
// Equip::EquipAwakeningItems comes here too, so a change to the match reaches both. Nothing but
// the Id of the piece is read.
RowList<EquipAwakeningItem> EquipAwakeningItems::OfEquip(const Equip& equip) { return Every<&EquipAwakeningItem::EquipId>(equip.Id); }

RowPtr<Item> EquipEvolutionItem::Item() const { return Items::First<&Item::Id>(ItemId); }
RowPtr<EquipEvolution> EquipEvolutionItem::EquipEvolution() const { return EquipEvolutions::First<&EquipEvolution::Id>(EquipEvolutionId); }
// The stage to be reached, not the piece that is given up for it.
RowPtr<EquipEvolution> EquipEvolutionEquip::EquipEvolution() const { return EquipEvolutions::First<&EquipEvolution::Id>(EquipEvolutionId); }

RowPtr<EquipEvolution> EquipEvolutionSkill::EquipEvolution() const { return EquipEvolutions::First<&EquipEvolution::Id>(EquipEvolutionId); }
RowPtr<Skill> EquipEvolutionSkill::Skill() const { return Skills::First<&Skill::Id>(SkillId); }

// The way back from EquipEvolution::EquipLevelupExp: one experience row can serve many stages.
RowList<EquipEvolution> EquipLevelupExp::EquipEvolutions() const { return EquipEvolutions::Every<&EquipEvolution::EquipLevelupExpId>(Id); }

RowPtr<Equip> EquipSellPrice::Equip() const { return Equips::First<&Equip::Id>(EquipId); }

RowPtr<Item> EquipExchange::Item() const { return Items::First<&Item::Id>(ItemId); }
RowPtr<Equip> EquipExchange::Equip() const { return Equips::First<&Equip::Id>(EquipId); }

}  // namespace Radez::QV::Models
