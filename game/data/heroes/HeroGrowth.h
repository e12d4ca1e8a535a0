/*
 * Pairs each row type with a table type. The row extends its Protocol struct with type tests and
 * lookups, while the table offers the queries over its rows. Rows refer to one another by id, and
 * the lookups turn an id into the related row only when asked.
 */
#pragma once
// What heroes grow by: materials, gold, experience, and the skills that each stage brings.
#include "game/data/Fwd.h"
#include "game/data/Table.h"
#include "protocol/tables/Heroes.h"

namespace Radez::QV::Models {

struct HeroEnhancementItem : Protocol::HeroEnhancementItem {
  // ElementType is the field inherited from the Protocol row here, not the alias of that name in
  // the table struct below.
  bool IsMatchElementType(Protocol::MaterialElement type) const { return IsMember(ElementType, type); }
  // Models:: is needed because the method hides the type of the same name inside the struct.
  RowPtr<Models::Item> Item() const;
};
// The aliases let code that names the table reach the row and enum types through it.
struct HeroEnhancementItems : Table<HeroEnhancementItem> {
  using HeroEnhancementItem = Models::HeroEnhancementItem;
  using ElementType = Protocol::MaterialElement;
};

// How many awakening levels a unit of the item gives a hero.
struct HeroAwakeningItem : Protocol::HeroAwakeningItem {
  RowPtr<Models::Hero> Hero() const;
  RowPtr<Models::Item> Item() const;
};
struct HeroAwakeningItems : Table<HeroAwakeningItem> {
  using HeroAwakeningItem = Models::HeroAwakeningItem;
  static RowList<HeroAwakeningItem> OfHero(const Hero& hero);
};

// Where HeroAwakeningItem allows a list for each hero, Hero::HeroToAwakeningItem takes just the
// first row of this table.
struct HeroToAwakeningItem : Protocol::HeroToAwakeningItem {
  RowPtr<Models::Hero> Hero() const;
  RowPtr<Models::Item> Item() const;
};
struct HeroToAwakeningItems : Table<HeroToAwakeningItem> {
  using HeroToAwakeningItem = Models::HeroToAwakeningItem;
};

// What it takes to evolve into the stage.
struct HeroEvolutionItem : Protocol::HeroEvolutionItem {
  RowPtr<Models::Item> Item() const;
  RowPtr<Models::HeroEvolution> HeroEvolution() const;
};
struct HeroEvolutionItems : Table<HeroEvolutionItem> {
  using HeroEvolutionItem = Models::HeroEvolutionItem;
};

// Ties one skill to one stage, so a stage with three skills has three rows.
struct HeroEvolutionSkill : Protocol::HeroEvolutionSkill {
  bool IsMatchAppearType(Protocol::AppearType type) const { return IsMember(AppearType, type); }
  RowPtr<Models::HeroEvolution> HeroEvolution() const;
  RowPtr<Models::Skill> Skill() const;
};
struct HeroEvolutionSkills : Table<HeroEvolutionSkill> {
  using HeroEvolutionSkill = Models::HeroEvolutionSkill;
  using AppearType = Protocol::AppearType;
};

// Adds nothing to its base, but gives the table a row type in Models like the others.
struct HeroGrowupCost : Protocol::HeroGrowupCost {};
struct HeroGrowupCosts : Table<HeroGrowupCost> {
  using HeroGrowupCost = Models::HeroGrowupCost;
};

struct HeroLevelupExp : Protocol::HeroLevelupExp {
  RowList<HeroEvolution> HeroEvolutions() const;
};
struct HeroLevelupExps : Table<HeroLevelupExp> {
  using HeroLevelupExp = Models::HeroLevelupExp;
};

}  // namespace Radez::QV::Models
