/*
 * Builds HitData from the rows of the hit tables. HitOfColumns copies the columns that the tables
 * share; HitData::Of then adds what depends on the table: the action, the target and the skill's
 * id. AttackMove gathers such hits into two lists, normal and fever.
 */
#include "game/battle/hits/HitData.h"

#include "game/data/battle/Attacks.h"
#include "game/data/battle/Enemies.h"
#include "game/data/battle/Skills.h"

namespace Radez::QV::Battle {
namespace {

// The action that the hits of each table belong to. Those of enemies belong to none: fever does not strengthen them.
// clang-format off
template <class Row> constexpr HitData::AttackType attackTypeOf = HitData::AttackType::None;
// Chosen by the row's type at compile time. A table without a line here, as that of
// EnemySkillCollider, falls back to None.
template <> constexpr auto attackTypeOf<Models::Attack> = HitData::AttackType::Combination;
template <> constexpr auto attackTypeOf<Models::FeverAttack> = HitData::AttackType::Combination;
template <> constexpr auto attackTypeOf<Models::AttackMoveCollider> = HitData::AttackType::AttackMove;
template <> constexpr auto attackTypeOf<Models::FeverAttackMoveCollider> = HitData::AttackType::AttackMove;
template <> constexpr auto attackTypeOf<Models::FlickAttack> = HitData::AttackType::FlickAttack;
template <> constexpr auto attackTypeOf<Models::FeverFlickAttack> = HitData::AttackType::FlickAttack;
template <> constexpr auto attackTypeOf<Models::SkillCollider> = HitData::AttackType::ActiveSkill;
// clang-format on

HitData HitOfColumns(const Protocol::HitColumns& row) {
  // Flags are set only by a column of exactly 1. A hit of type Pull pulls even where its Pull
  // column is 0.
  const HitType type{row.HitType};
  return {
      .HitType = type,
      .Power = row.Power,
      .Blast = row.Blast,
      .Smash = row.Smash,
      .MultiHitNum = row.MultiHitNum,
      .MultiHitInterval = row.MultiHitInterval,
      .HasIgnoreSmash = row.IgnoreSmash == 1,
      .KnockbackType = KnockbackType{row.KnockbackType},
      .HasPull = row.Pull == 1 || type == HitType::Pull,
      .PullOffsetOnPlane = {row.PullOffsetX, row.PullOffsetY},
      .KnockbackDistance = row.KnockbackDistance,
      .StatusModifier = {.Type = StatusModifierType{row.SmType},
                         .Probability = row.SmProbability,
                         .Stack = row.SmStack,
                         .Duration = row.SmDuration,
                         .IsMultiply = row.SmMultiply == 1,
                         .EffectValue1 = row.SmEffectValue1,
                         .EffectValue2 = row.SmEffectValue2,
                         .EffectValue3 = row.SmEffectValue3},
  };
}

}  // namespace

// Takes the common columns first, then overwrites what the table decides. The row is only read,
// and the result holds no reference to it.
template <class Row>
HitData HitData::Of(const Row& row) {
  HitData hit = HitOfColumns(row);
  hit.HitAttackType = attackTypeOf<Row>;
  // This must be `if constexpr`: the branch not taken is dropped for that row type, so it may name
  // columns that the row lacks. Enemy skills call theirs Target and EnemySkillId.
  if constexpr (std::is_same_v<Row, Models::EnemySkillCollider>) {
    hit.HitTarget = Battle::HitTarget{row.Target};
    hit.ActiveSkillId = static_cast<std::int32_t>(row.EnemySkillId);
  } else {
    hit.HitTarget = Battle::HitTarget{row.HitTarget};
  }
  // The id comes from the skill that owns the collider, not from the collider's own row, so the
  // row must have its skill.
  if constexpr (std::is_same_v<Row, Models::SkillCollider>) hit.ActiveSkillId = static_cast<std::int32_t>(row.ActiveSkill()->SkillId);
  return hit;
}
// The template's body is visible only in this source file, so each table needs its instantiation
// here. Without one, a caller elsewhere compiles but does not link.
template HitData HitData::Of(const Models::Attack&);
template HitData HitData::Of(const Models::FeverAttack&);
template HitData HitData::Of(const Models::AttackMoveCollider&);
template HitData HitData::Of(const Models::FeverAttackMoveCollider&);
template HitData HitData::Of(const Models::FlickAttack&);
template HitData HitData::Of(const Models::FeverFlickAttack&);
template HitData HitData::Of(const Models::SkillCollider&);
template HitData HitData::Of(const Models::EnemySkillCollider&);

// Converts both lists at once, so a change to fever needs no further look at the rows.
AttackMove::AttackMove(const Models::AttackMove& row)
    : Range(row.Range),
      IsInnerRange(row.IsInnerRange == 1),
      HitData(Battle::HitData::AllOf(row.AttackMoveColliders())),
      FeverHitData(Battle::HitData::AllOf(row.FeverAttackMoveColliders())) {}

}  // namespace Radez::QV::Battle
