#pragma once
#include "engine/core/Fields.h"
#include "game/battle/status/Fwd.h"

namespace Radez::QV::Battle::StatusModifiers {

// What a buff, a debuff, an ailment or a passive effect changes. Tables and remote calls carry the number; its range tells the family.
enum class StatusModifierType : std::uint8_t {
  None,
  HP,
  BlastDurability,
  Attack,
  Blast,
  Smash,
  CriticalRate,
  CriticalDamage,
  Defence,
  MoveSpeed,
  AttackSpeed,
  BlastResist,
  SmashResist,
  DamageFactor,
  BlastFactor,
  SmashFactor,
  CooltimeReduction,
  CooltimeOnAttack,

  DamageIncreases = 70,
  DamageReduction,
  BlastIncreases,
  SmashIncreases,
  AilmentReduction = 82,
  ActionSkillDamageIncreases,
  ActionSkillBlastIncreases,
  ActionSkillSmashIncreases,

  Poison = 200,
  Blaze,
  Paralysis,
  Freeze,
};
ENUM_NAMES(StatusModifierType, None, HP, BlastDurability, Attack, Blast, Smash, CriticalRate, CriticalDamage, Defence, MoveSpeed,
           AttackSpeed, BlastResist, SmashResist, DamageFactor, BlastFactor, SmashFactor, CooltimeReduction, CooltimeOnAttack,
           DamageIncreases, DamageReduction, BlastIncreases, SmashIncreases, AilmentReduction, ActionSkillDamageIncreases,
           ActionSkillBlastIncreases, ActionSkillSmashIncreases, Poison, Blaze, Paralysis, Freeze)

constexpr bool IsParameterModifier(StatusModifierType type) { return type < StatusModifierType::DamageIncreases; }
constexpr bool IsStatusAilment(StatusModifierType type) { return type >= StatusModifierType::Poison; }
constexpr bool IsSpecialEffect(StatusModifierType type) { return !IsParameterModifier(type) && !IsStatusAilment(type); }
constexpr bool IsDoTAilment(StatusModifierType type) { return type == StatusModifierType::Poison || type == StatusModifierType::Blaze; }

// Tables and immunities count the ailments from 1: poison, blaze, paralysis, freeze.
constexpr StatusModifierType AilmentOfNumber(std::int32_t number) {
  return static_cast<StatusModifierType>(static_cast<std::uint32_t>(number) + 199);
}

// Empty for a number in one of the gaps.
inline std::string_view NameOf(StatusModifierType type) {
  for (const Engine::EnumName& name : EnumNamesOf(type))
    if (name.Value == static_cast<std::int64_t>(type)) return name.Name;
  return {};
}

}  // namespace Radez::QV::Battle::StatusModifiers
