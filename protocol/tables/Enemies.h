/*
 * Describes enemies, the skills they use, and ailments with the resistance to them. An Enemy
 * points to sets and not to single rows: EnemySkillSetId gathers EnemySkill rows,
 * AilmentResistSetId gathers AilmentResist rows. A StatusAilment gets its effects from the
 * StatusAilmentEffect rows that carry its Id.
 */
#pragma once
// Enemies, their skills, and ailments.
#include "protocol/tables/Kinds.h"
#include "protocol/tables/Table.h"

namespace Radez::QV::Protocol {

// Many stats come as a start value and a Grow value, without the last level and coefficient that
// GrowthStage works with, so its curves do not apply. The Grow values differ in type: whole for
// Hp, Attack, Defense and the two resists, float for gold, mana, Blast, Smash and the critical
// stats.
struct Enemy {
  TABLE(Enemies, "en", Master)
  FIELDS(Enemy, (std::uint32_t, Id), (std::string, Name), (std::uint8_t, EnemyNo), (std::uint16_t, SkinCode), (std::uint16_t, RaceNo),
         (std::uint8_t, ElementType), (std::uint8_t, MoveType), (std::uint8_t, EnemyRank), (std::uint8_t, EnemySize), (float, EnemySizeX),
         (float, EnemySizeY), (float, EnemySizeZ), (float, KnockbackCutRate), (float, RunSpeed), (float, WalkSpeed), (float, RotateSpeed),
         (float, BlastFactor), (float, SmashFactor), (float, DamageFactor), (float, CriticalRateResist), (float, CriticalDamageResist),
         (std::uint32_t, BaseHp), (std::uint32_t, GrowHp), (std::uint32_t, BaseAttack), (std::uint32_t, GrowAttack),
         (std::uint32_t, BaseDefense), (std::uint32_t, GrowDefense), (std::uint32_t, BaseBlastResist), (std::uint32_t, GrowBlastResist),
         (std::uint32_t, BaseSmashResist), (std::uint32_t, GrowSmashResist), (std::uint32_t, EnemySkillSetId),
         (std::uint32_t, AilmentResistSetId), (std::uint8_t, HasSuperArmor), (float, DamageGravityScale), (float, DeathGravityScale),
         (std::uint32_t, BaseMinGold), (std::uint32_t, BaseMaxGold), (float, GrowMinGold), (float, GrowMaxGold),
         (std::uint32_t, BaseMinMana), (std::uint32_t, BaseMaxMana), (float, GrowMinMana), (float, GrowMaxMana), (float, AttackSpeed),
         (float, BlastDurability), (float, GrowBlastDurability), (float, Blast), (float, GrowBlast), (float, Smash), (float, GrowSmash),
         (float, CriticalRate), (float, GrowCriticalRate), (float, CriticalDamage), (float, GrowCriticalDamage),
         (float, BaseCooltimeOnAttack), (float, GrowCooltimeOnAttack), (std::uint8_t, InfoType))
};

// Index numbers the skills within their set; several enemies may name the same set.
struct EnemySkill {
  TABLE(EnemySkills, "esk", Master)
  FIELDS(EnemySkill, (std::uint32_t, Id), (std::string, Name), (std::uint32_t, EnemySkillSetId), (std::uint8_t, Index), (float, CoolTime),
         (std::uint8_t, AnimationType), (float, LoopDuration), (float, MinSkillRange), (float, MaxSkillRange), (float, MaxSkillAngle),
         (std::uint8_t, ToastType))
};

struct StatusAilment {
  TABLE(StatusAilments, "sa", Master)
  FIELDS(StatusAilment, (std::uint32_t, Id), (std::string, Name), (std::uint8_t, EffectType), (float, Duration))
};

// An ailment can have several of these rows, each with its own Role and Effect.
struct StatusAilmentEffect {
  TABLE(StatusAilmentEffects, "sae", Master)
  FIELDS(StatusAilmentEffect, (std::uint32_t, Id), (std::uint32_t, StatusAilmentId), (std::uint8_t, Role), (std::uint8_t, Effect),
         (float, EffectValue1), (float, EffectValue2), (float, EffectValue3))
};

// StatusAilmentId has only 8 bits here, against 32 for the Id of StatusAilment: an ailment
// numbered above 255 cannot be named in this table.
struct AilmentResist {
  TABLE(AilmentResists, "ail", Master)
  FIELDS(AilmentResist, (std::uint32_t, Id), (std::uint32_t, AilmentResistSetId), (std::uint8_t, Index), (std::uint8_t, StatusAilmentId),
         (float, MinResistValue), (float, MaxResistValue), (float, ExtendResistValue))
};

}  // namespace Radez::QV::Protocol
