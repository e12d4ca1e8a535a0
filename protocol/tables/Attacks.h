/*
 * Defines the master rows for whatever can hit. HitColumns holds the effect of one hit and is the
 * base of all tables of hits: AttackStep adds the place in a job's chain for the four attack
 * tables, while the collider tables add the move or skill that they belong to. AttackMove carries
 * no hit itself; its colliders refer to it by AttackMoveId.
 */
#pragma once
// What hits: the steps of normal attacks, attack moves, and the colliders of skills.
#include "protocol/tables/Kinds.h"
#include "protocol/tables/Table.h"

namespace Radez::QV::Protocol {

// What one hit does; eight tables carry these columns. Flags are set by the number 1 alone.
struct HitColumns {
  // The target cannot simply move in here: EnemySkillCollider calls that column Target, the other
  // tables HitTarget.
  FIELDS(HitColumns, (std::uint8_t, HitIndex), (float, Power), (float, Blast), (float, Smash), (std::uint8_t, MultiHitNum),
         (float, MultiHitInterval), (std::uint8_t, KnockbackType), (std::uint8_t, Pull), (float, PullOffsetX), (float, PullOffsetY),
         (float, KnockbackDistance), (std::uint8_t, HitType), (std::uint8_t, SmType), (float, SmProbability), (float, SmStack),
         (float, SmDuration), (float, SmEffectValue1), (float, SmEffectValue2), (float, SmEffectValue3), (float, SmEffectValue4),
         (float, SmEffectValue5), (std::uint8_t, SmMultiply), (std::uint8_t, IgnoreSmash))
};

// A hit of one step of a job's chain of attacks.
struct AttackStep : HitColumns {
  // CombinationIndex gives the step in the job's chain and the inherited HitIndex the hit within
  // it, so several rows can share one step.
  FIELDS(AttackStep, (std::uint8_t, JobType), (std::uint8_t, CombinationIndex), (std::uint8_t, HitTarget))
};

struct Attack : AttackStep {
  TABLE(Attacks, "at", Master)
  FIELDS(Attack, (std::uint32_t, Id))
};

struct FeverAttack : AttackStep {
  TABLE(FeverAttacks, "fa", Master)
  FIELDS(FeverAttack, (std::uint32_t, Id))
};

struct FlickAttack : AttackStep {
  TABLE(FlickAttacks, "fl", Master)
  FIELDS(FlickAttack, (std::uint32_t, Id))
};

struct FeverFlickAttack : AttackStep {
  TABLE(FeverFlickAttacks, "ffa", Master)
  FIELDS(FeverFlickAttack, (std::uint32_t, Id))
};

// Id has 8 bits, as has AttackMoveId in both collider tables; widen all three together.
struct AttackMove {
  TABLE(AttackMoves, "atm", Master)
  FIELDS(AttackMove, (std::uint8_t, Id), (std::uint8_t, JobType), (std::uint8_t, IsInnerRange), (float, Range))
};

struct AttackMoveCollider : HitColumns {
  TABLE(AttackMoveColliders, "amc", Master)
  FIELDS(AttackMoveCollider, (std::uint32_t, Id), (std::uint8_t, AttackMoveId), (std::uint8_t, HitTarget))
};

struct FeverAttackMoveCollider : HitColumns {
  TABLE(FeverAttackMoveColliders, "fac", Master)
  FIELDS(FeverAttackMoveCollider, (std::uint32_t, Id), (std::uint8_t, AttackMoveId), (std::uint8_t, HitTarget))
};

struct SkillCollider : HitColumns {
  TABLE(SkillColliders, "scl", Master)
  FIELDS(SkillCollider, (std::uint32_t, Id), (std::uint32_t, ActiveSkillId), (std::uint8_t, HitTarget))
};

// Name may be absent, so test it before reading.
struct EnemySkillCollider : HitColumns {
  TABLE(EnemySkillColliders, "esc", Master)
  FIELDS(EnemySkillCollider, (std::uint32_t, Id), (std::uint32_t, EnemySkillId), (std::uint8_t, Target), (std::optional<std::string>, Name))
};

}  // namespace Radez::QV::Protocol
