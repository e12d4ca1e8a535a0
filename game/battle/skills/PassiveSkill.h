#pragma once
// Lasting effects that a hero or his equipment grants, and what they come to in one hit.
#include <map>

#include "game/battle/skills/Fwd.h"
#include "game/battle/status/StatusModifierType.h"
#include "game/data/Fwd.h"
#include "game/foundation/EngineNames.h"

namespace Radez::QV::Battle {

enum class PassiveType : std::uint8_t { None, Leader, Auto, Limit };
enum class EffectTargetType : std::uint8_t { None, Myself, Party, Element, Job, Sex, CharacterSize, ParameterType };
enum class SlayerTargetType : std::uint8_t { None, Element, Race };
enum class LimitConditionType : std::uint8_t { None, Auto, HpOver, HpUnder };

// One effect of a passive skill, or that of a running buff.
struct PassiveSkillEffect {
  explicit PassiveSkillEffect(const Models::PassiveSkillEffect& row);
  explicit PassiveSkillEffect(const StatusModifiers::StatusModifierBaseSpec& spec);

  bool IsSpecialEffectActive(bool isCasting) const;  // what strengthens skills holds while a hero casts one
  bool IgnoresAilment(StatusModifierType ailmentType) const;

  StatusModifierType EffectType;
  float EffectValue;  // within the row's maximum
  bool IsMultiply;
  std::int32_t SlayerTarget = 0;  // buffs of one type count side by side when this differs
};

using SpecialEffectsByType = std::map<StatusModifierType, std::vector<const PassiveSkillEffect*>>;

// An automatic one gives its stats and its special effects always; a limit one only special effects, and only under its condition.
struct PassiveSkill {
  explicit PassiveSkill(const Models::Skill& skill);

  bool IsTarget(const CharacterSpec& self) const;
  bool IsTarget(const CharacterSpec& from, const CharacterSpec& to) const;  // also asks whom it is strong against
  bool IsLimitConditionActive(float hpRate) const;

  std::int32_t SkillId;
  std::string SkillName;
  Battle::PassiveType PassiveType = PassiveType::None;  // stays so without a row
  EffectTargetType EffectTarget = EffectTargetType::None;
  std::uint8_t EffectTargetValue = 0;
  SlayerTargetType SlayerTarget = SlayerTargetType::None;
  std::uint8_t SlayerTargetValue = 0;
  Battle::LimitConditionType LimitConditionType = LimitConditionType::None;
  float LimitConditionValue1 = 0;  // a share of the hit points, 0 to 1
  std::vector<PassiveSkillEffect> Effects;
};

// The special effects of one side of a hit against the other, summed. `Add` and `Reduce` are points, `Multiply` shares of the base value.
struct SpecialEffectParameter {
  void Apply(const PassiveSkillEffect& effect);

  float AddDamage = 0, MultiplyDamage = 0;
  float ReduceDamage = 0, MultiplyReduceDamage = 0;
  float AddBlast = 0, MultiplyBlast = 0;
  float AddSmash = 0, MultiplySmash = 0;
};

}  // namespace Radez::QV::Battle
