/*
 * Finds the rows around a skill: its text, its active, passive and party parts, and the rows that
 * tie it to heroes and equipment. Links are looked up in the tables when asked, downwards by the
 * parent's Id and back up by the id that the child holds. An active skill leads on to its
 * colliders, passive and party skills to their effects. Element bonuses of a party are a pair of
 * tables of their own, with no link to a skill here.
 */
#include "game/data/battle/Skills.h"

#include "game/data/equipment/EquipGrowth.h"
#include "game/data/heroes/HeroGrowth.h"
#include "protocol/AssetNamingConventions.h"

namespace Radez::QV::Models {

REGISTER_TABLE(Skill)
REGISTER_TABLE(SkillText)
REGISTER_TABLE(ActiveSkill)
REGISTER_TABLE(SkillCollider)
REGISTER_TABLE(PassiveSkill)
REGISTER_TABLE(PassiveSkillEffect)
REGISTER_TABLE(PartySkill)
REGISTER_TABLE(PartySkillEffect)
REGISTER_TABLE(PartyElementBonus)
REGISTER_TABLE(PartyElementBonusEffect)

using Names = AssetManagements::AssetNamingConventions;

RowPtr<SkillText> Skill::SkillText() const { return SkillTexts::First<&SkillText::SkillId>(Id); }
RowList<ActiveSkill> Skill::ActiveSkills() const { return ActiveSkills::Every<&ActiveSkill::SkillId>(Id); }
RowList<ActiveSkill> Skill::PreviewActiveSkills() const {
  // Asks whether there is a code, not what it is, so a code of 0 counts as a film too.
  return ActiveSkills().Where([](const ActiveSkill& skill) { return skill.MovieCode.has_value(); });
}
RowList<PassiveSkill> Skill::PassiveSkills() const { return PassiveSkills::Every<&PassiveSkill::SkillId>(Id); }
RowList<PartySkill> Skill::PartySkills() const { return PartySkills::Every<&PartySkill::SkillId>(Id); }
RowList<HeroEvolutionSkill> Skill::HeroEvolutionSkills() const { return HeroEvolutionSkills::Every<&HeroEvolutionSkill::SkillId>(Id); }
// Gives the joining rows, not the equipment: EquipEvolutionSkill::EquipEvolution leads on to the
// stage.
RowList<EquipEvolutionSkill> Skill::EquipEvolutionSkills() const { return EquipEvolutionSkills::Every<&EquipEvolutionSkill::SkillId>(Id); }

RowPtr<Skill> SkillText::Skill() const { return Skills::First<&Skill::Id>(SkillId); }

// Named after the motion, so active skills with the same SkillMotionId share one package.
std::string ActiveSkill::ActiveSkillCueSheetPackageName() const { return Names::ActiveSkillCueSheetPackage(SkillMotionId); }
std::string ActiveSkill::ActiveSkillThumbnailPath() const { return Names::ActiveSkillThumbnail(ThumbnailCode); }
RowPtr<Skill> ActiveSkill::Skill() const { return Skills::First<&Skill::Id>(SkillId); }
RowList<SkillCollider> ActiveSkill::SkillColliders() const { return SkillColliders::Every<&SkillCollider::ActiveSkillId>(Id); }
RowList<ActiveSkill> ActiveSkills::ActiveSkillHitData(std::uint32_t skillId) {
  // Sorted here so that the order does not hang on how the table is laid out: rows 12, 10 and 11
  // come back as 10, 11, 12. Skill::ActiveSkills matches the same column but does not sort.
  return Every<&ActiveSkill::SkillId>(skillId).OrderBy([](const ActiveSkill& skill) { return skill.Id; });
}
RowPtr<ActiveSkill> SkillCollider::ActiveSkill() const { return ActiveSkills::First<&ActiveSkill::Id>(ActiveSkillId); }

RowPtr<Skill> PassiveSkill::Skill() const { return Skills::First<&Skill::Id>(SkillId); }
RowList<PassiveSkillEffect> PassiveSkill::PassiveSkillEffects() const {
  return PassiveSkillEffects::Every<&PassiveSkillEffect::PassiveSkillId>(Id);
}
RowPtr<PassiveSkill> PassiveSkillEffect::PassiveSkill() const { return PassiveSkills::First<&PassiveSkill::Id>(PassiveSkillId); }

RowPtr<Skill> PartySkill::Skill() const { return Skills::First<&Skill::Id>(SkillId); }
RowList<PartySkillEffect> PartySkill::PartySkillEffects() const { return PartySkillEffects::Every<&PartySkillEffect::PartySkillId>(Id); }
RowPtr<PartySkill> PartySkillEffect::PartySkill() const { return PartySkills::First<&PartySkill::Id>(PartySkillId); }

RowList<PartyElementBonusEffect> PartyElementBonus::PartyElementBonusEffects() const {
  return PartyElementBonusEffects::Every<&PartyElementBonusEffect::PartyElementBonusId>(Id);
}
RowPtr<PartyElementBonus> PartyElementBonusEffect::PartyElementBonus() const {
  return PartyElementBonuses::First<&PartyElementBonus::Id>(PartyElementBonusId);
}

}  // namespace Radez::QV::Models
