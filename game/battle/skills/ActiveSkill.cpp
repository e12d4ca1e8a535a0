/*
 * Builds a castable skill from the table rows of either a hero's or an enemy's skill. Both
 * constructors take the id and name from the skill itself and share SetCasting for the common
 * columns, then add what only their side has.
 */
#include "game/battle/skills/ActiveSkill.h"

#include "game/data/battle/Enemies.h"
#include "game/data/battle/Skills.h"

namespace Radez::QV::Battle {
namespace {

// The skills of heroes and of enemies have these columns alike.
void SetCasting(ActiveSkill& skill, const auto& row) {
  skill.CoolTime = row.CoolTime;
  // The number in the table is taken as the enum's value, so 2 means StartLoopEnd.
  skill.AnimationType = ActiveSkillAnimationType{row.AnimationType};
  skill.LoopDuration = row.LoopDuration;
  skill.MinSkillRange = row.MinSkillRange;
  skill.MaxSkillRange = row.MaxSkillRange;
  skill.MaxSkillAngle = row.MaxSkillAngle;
}

}  // namespace

ActiveSkill::ActiveSkill(const Models::Skill& skill) : SkillId(static_cast<std::int32_t>(skill.Id)), SkillName(skill.Name) {
  const auto row = skill.ActiveSkills().First();
  // Without a row for casting only the id and the name are set.
  if (!row) return;
  SetCasting(*this, *row);
  Icon = row->Icon;
  IconBg = row->IconBg;
  IconFrame = row->IconFrame;
  MotionId = static_cast<std::int32_t>(row->SkillMotionId);
  // The namespace is needed, as the member HitData hides the type of that name inside the struct.
  HitData = Battle::HitData::AllOf(row->SkillColliders());
}

ActiveSkill::ActiveSkill(const Models::EnemySkill& skill) : SkillId(static_cast<std::int32_t>(skill.Id)), SkillName(skill.Name) {
  SetCasting(*this, skill);
  SkillSetId = static_cast<std::int32_t>(skill.EnemySkillSetId);
  ToastType = skill.ToastType;
  HitData = Battle::HitData::AllOf(skill.EnemySkillColliders());
}

}  // namespace Radez::QV::Battle
