/*
 * Supplies what a hero's stage has beyond the growth it shares with equipment: the name to show,
 * skill lists that mix types or look ahead to the last stage, and the ways to related tables.
 * First follows an id that the stage holds, Every collects the rows that point back to the stage's
 * Id.
 */
#include "game/data/heroes/HeroEvolutions.h"

#include "game/data/battle/Skills.h"
#include "game/data/heroes/HeroGrowth.h"
#include "game/data/heroes/Heroes.h"
#include "game/data/heroes/UserHeroes.h"

namespace Radez::QV::Models {

REGISTER_TABLE(HeroEvolution)

namespace {

// Shared by both passive lists below, so that they agree on what counts as passive.
bool IsPassive(const Skill& skill) {
  return skill.IsMatchSkillType(Skills::SkillType::Passive) || skill.IsMatchSkillType(Skills::SkillType::Party);
}

}  // namespace

std::string HeroEvolution::DisplayName() const { return Heroes::DisplayName(HeroId, Name); }

// GetSkills takes a single type; one pass with IsPassive keeps passive and party skills in the
// order of their rows.
RowList<Skill> HeroEvolution::GetPassiveSkills() const {
  RowList<Skill> skills;
  for (const auto row : HeroEvolutionSkills())
    if (const RowPtr<Skill> skill = row->Skill(); IsPassive(*skill)) skills.Add(skill);
  return skills;
}
// Each stage of a hero gives the same list, since the last stage is asked. The linking rows are
// returned, not the skills, so their AppearType stays at hand.
RowList<HeroEvolutionSkill> HeroEvolution::GetMaxActiveSkills() const {
  return MaxHeroEvolution()->HeroEvolutionSkills().Where(
      [](const HeroEvolutionSkill& row) { return row.Skill()->IsMatchSkillType(Skills::SkillType::Active); });
}
RowList<HeroEvolutionSkill> HeroEvolution::GetMaxPassiveSkills() const {
  return MaxHeroEvolution()->HeroEvolutionSkills().Where([](const HeroEvolutionSkill& row) { return IsPassive(*row.Skill()); });
}

RowPtr<Hero> HeroEvolution::Hero() const { return Heroes::First<&Hero::Id>(HeroId); }
RowPtr<HeroSkin> HeroEvolution::HeroSkin() const { return HeroSkins::First<&HeroSkin::Id>(DefaultHeroSkinId); }
RowPtr<HeroLevelupExp> HeroEvolution::HeroLevelupExp() const { return HeroLevelupExps::First<&HeroLevelupExp::Id>(HeroLevelupExpId); }
RowList<HeroEvolutionSkill> HeroEvolution::HeroEvolutionSkills() const {
  return HeroEvolutionSkills::Every<&HeroEvolutionSkill::HeroEvolutionId>(Id);
}
RowList<HeroEvolutionItem> HeroEvolution::HeroEvolutionItems() const {
  return HeroEvolutionItems::Every<&HeroEvolutionItem::HeroEvolutionId>(Id);
}
// Only heroes that stand in this very stage; Hero::UserHeroes finds them whatever their stage.
RowList<UserHero> HeroEvolution::UserHeroes() const { return UserHeroes::Every<&UserHero::HeroEvolutionId>(Id); }

}  // namespace Radez::QV::Models
