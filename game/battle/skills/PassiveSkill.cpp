/*
 * Builds passive effects from table rows or running buffs, tells whom a passive skill serves and
 * under what condition, and sums single effects into the points and shares of one hit. Building
 * copies what is needed out of the rows, so the questions asked later read only the skill and the
 * characters handed in. The tests and the sum are separate: Apply asks neither target nor
 * condition, so a caller has to settle those before it adds an effect.
 */
#include "game/battle/skills/PassiveSkill.h"

#include "engine/maths/Rounding.h"
#include "game/battle/hits/BattleCalculator.h"
#include "game/battle/skills/CharacterSpec.h"
#include "game/battle/status/StatusModifierSpec.h"
#include "game/data/battle/Skills.h"

namespace Radez::QV::Battle {

// A row with value 30 and maximum 20 gives 20; the cap is applied before any multiplying.
PassiveSkillEffect::PassiveSkillEffect(const Models::PassiveSkillEffect& row)
    : EffectType(StatusModifierType{row.Effect}), EffectValue(std::min(row.EffectValue, row.MaxEffectValue)), IsMultiply(row.IsMultiply) {}

PassiveSkillEffect::PassiveSkillEffect(const StatusModifiers::StatusModifierBaseSpec& spec)
    : EffectType(spec.Type),
      EffectValue(spec.EffectValue1),
      IsMultiply(spec.IsMultiply),
      SlayerTarget(Engine::Truncate<std::int32_t>(spec.EffectValue3)) {}

// Goes by the order of the enum: a type placed between these two bounds would hold only while
// casting, one outside them holds always.
bool PassiveSkillEffect::IsSpecialEffectActive(bool isCasting) const {
  const bool isForSkills =
      EffectType >= StatusModifierType::ActionSkillDamageIncreases && EffectType <= StatusModifierType::ActionSkillSmashIncreases;
  return !isForSkills || isCasting;
}

// For AilmentReduction the value is the number of an ailment, not an amount, so the type is tested
// before the value is read as one.
bool PassiveSkillEffect::IgnoresAilment(StatusModifierType ailmentType) const {
  return EffectType == StatusModifierType::AilmentReduction &&
         StatusModifiers::AilmentOfNumber(Engine::Truncate<std::int32_t>(EffectValue)) == ailmentType;
}

PassiveSkill::PassiveSkill(const Models::Skill& skill) : SkillId(static_cast<std::int32_t>(skill.Id)), SkillName(skill.Name) {
  const auto row = skill.PassiveSkills().First();
  // Without a row the target stays None, so IsTarget is false for everyone.
  if (!row) return;
  EffectTarget = EffectTargetType{row->EffectTarget};
  EffectTargetValue = row->EffectTargetValue;
  SlayerTarget = SlayerTargetType{row->SlayerTarget};
  SlayerTargetValue = row->SlayerTargetValue;
  LimitConditionType = Battle::LimitConditionType{row->LimitConditionType};
  LimitConditionValue1 = row->LimitConditionValue1;
  // Anything but Auto becomes Limit, even a condition of None.
  PassiveType = LimitConditionType == LimitConditionType::Auto ? PassiveType::Auto : PassiveType::Limit;
  for (const auto effect : row->PassiveSkillEffects()) Effects.emplace_back(*effect);
}

bool PassiveSkill::IsTarget(const CharacterSpec& self) const {
  switch (EffectTarget) {
    case EffectTargetType::Myself:
    case EffectTargetType::Party: return true;
    case EffectTargetType::Job: return Models::IsMember(EffectTargetValue, self.Job);
    case EffectTargetType::Element: return Models::IsMember(EffectTargetValue, self.Element);
    default: return false;
  }
}

bool PassiveSkill::IsTarget(const CharacterSpec& from, const CharacterSpec& to) const {
  if (!IsTarget(from)) return false;
  if (SlayerTarget == SlayerTargetType::Race) return to.RaceNo == SlayerTargetValue;
  if (SlayerTarget == SlayerTargetType::Element) return Models::IsMember(SlayerTargetValue, to.Element);
  return SlayerTarget == SlayerTargetType::None;
}

// Both bounds count: HpUnder with 0.3 holds at exactly 0.3. Types without a bound hold at any
// rate.
bool PassiveSkill::IsLimitConditionActive(float hpRate) const {
  if (LimitConditionType == LimitConditionType::HpOver) return hpRate >= LimitConditionValue1;
  if (LimitConditionType == LimitConditionType::HpUnder) return hpRate <= LimitConditionValue1;
  return true;
}

// Shares add up and do not compound: 10 and 20 come to 30 times Reducer.
void SpecialEffectParameter::Apply(const PassiveSkillEffect& effect) {
  const auto add = [&effect](float& points, float& share) {
    if (effect.IsMultiply)
      share += effect.EffectValue * BattleCalculator::Reducer;
    else
      points += effect.EffectValue;
  };
  switch (effect.EffectType) {
    case StatusModifierType::DamageIncreases:
    case StatusModifierType::ActionSkillDamageIncreases: return add(AddDamage, MultiplyDamage);
    case StatusModifierType::DamageReduction: return add(ReduceDamage, MultiplyReduceDamage);
    case StatusModifierType::BlastIncreases:
    case StatusModifierType::ActionSkillBlastIncreases: return add(AddBlast, MultiplyBlast);
    case StatusModifierType::SmashIncreases:
    case StatusModifierType::ActionSkillSmashIncreases: return add(AddSmash, MultiplySmash);
    default: return;
  }
}

}  // namespace Radez::QV::Battle
