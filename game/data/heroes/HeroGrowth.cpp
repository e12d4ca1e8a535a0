/*
 * Registers the tables of hero growth and leads from their rows to items, heroes, stages and
 * skills. Nothing is calculated here: each method is a query by id, made anew on each call against
 * the other table.
 */
#include "game/data/heroes/HeroGrowth.h"

#include "game/data/account/Items.h"
#include "game/data/battle/Skills.h"
#include "game/data/heroes/HeroEvolutions.h"
#include "game/data/heroes/Heroes.h"

namespace Radez::QV::Models {

// Each table struct of the header has its line here; HeroEvolution is registered in its own
// source.
REGISTER_TABLE(HeroEnhancementItem)
REGISTER_TABLE(HeroAwakeningItem)
REGISTER_TABLE(HeroToAwakeningItem)
REGISTER_TABLE(HeroEvolutionItem)
REGISTER_TABLE(HeroEvolutionSkill)
REGISTER_TABLE(HeroGrowupCost)
REGISTER_TABLE(HeroLevelupExp)

RowPtr<Item> HeroEnhancementItem::Item() const { return Items::First<&Item::Id>(ItemId); }

RowPtr<Hero> HeroAwakeningItem::Hero() const { return Heroes::First<&Hero::Id>(HeroId); }
RowPtr<Item> HeroAwakeningItem::Item() const { return Items::First<&Item::Id>(ItemId); }
// A list, because several items can name the same hero.
RowList<HeroAwakeningItem> HeroAwakeningItems::OfHero(const Hero& hero) { return Every<&HeroAwakeningItem::HeroId>(hero.Id); }

RowPtr<Hero> HeroToAwakeningItem::Hero() const { return Heroes::First<&Hero::Id>(HeroId); }
RowPtr<Item> HeroToAwakeningItem::Item() const { return Items::First<&Item::Id>(ItemId); }

RowPtr<Item> HeroEvolutionItem::Item() const { return Items::First<&Item::Id>(ItemId); }
RowPtr<HeroEvolution> HeroEvolutionItem::HeroEvolution() const { return HeroEvolutions::First<&HeroEvolution::Id>(HeroEvolutionId); }

RowPtr<HeroEvolution> HeroEvolutionSkill::HeroEvolution() const { return HeroEvolutions::First<&HeroEvolution::Id>(HeroEvolutionId); }
RowPtr<Skill> HeroEvolutionSkill::Skill() const { return Skills::First<&Skill::Id>(SkillId); }

// Stages name their curve, so several may share one; a change to the curve reaches each stage in
// this list.
RowList<HeroEvolution> HeroLevelupExp::HeroEvolutions() const { return HeroEvolutions::Every<&HeroEvolution::HeroLevelupExpId>(Id); }

}  // namespace Radez::QV::Models
