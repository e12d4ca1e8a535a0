#pragma once
// Enemies, their skills, and what ails in battle. Their stats grow in a straight line from those of level 1.
#include "game/data/Fwd.h"
#include "game/data/Table.h"
#include "protocol/tables/Attacks.h"
#include "protocol/tables/Enemies.h"

namespace Radez::QV {
class MersenneTwister;
}

namespace Radez::QV::Models {

struct Enemy : Protocol::Enemy {
  // What only heroes have: the battle asks both alike.
  static constexpr std::uint8_t JobType = 0, Rarity = 0;

  std::int32_t RaceNumber() const { return RaceNo; }
  std::int32_t EnemyNumber() const { return EnemyNo; }
  std::int32_t SkinNumber() const { return SkinCode; }
  std::string ModelAssetBundleName() const;
  std::string AnimationControllerBundleName() const;  // the same for every skin
  std::string IconAssetBundleName() const;
  bool IsMatchEnemyRank(Protocol::EnemyRank rank) const { return IsMember(EnemyRank, rank); }
  bool IsMatchInfoType(Protocol::InfoType type) const { return IsMember(InfoType, type); }

  // What one of them drops. Players of one battle must draw the same: one draw each, or none where the range is empty.
  std::uint32_t DrawGold(std::int32_t level, MersenneTwister& generator) const;
  std::uint32_t DrawMana(std::int32_t level, MersenneTwister& generator) const;

  RowList<QuestEnemy> QuestEnemies() const;
  RowList<EnemySkill> EnemySkills() const;  // numbered from 1 in this order
  RowList<AilmentResist> AilmentResists() const;
};
struct Enemies : Table<Enemy> {
  using Enemy = Models::Enemy;
  using EnemyRank = Protocol::EnemyRank;
  using InfoType = Protocol::InfoType;
};

struct EnemySkill : Protocol::EnemySkill {
  RowList<EnemySkillCollider> EnemySkillColliders() const;
  RowList<Enemy> Enemies() const;
};
struct EnemySkills : Table<EnemySkill> {
  using EnemySkill = Models::EnemySkill;
};
struct EnemySkillCollider : Protocol::EnemySkillCollider {
  RowPtr<Models::EnemySkill> EnemySkill() const;
};
struct EnemySkillColliders : Table<EnemySkillCollider> {
  using EnemySkillCollider = Models::EnemySkillCollider;
};

struct StatusAilment : Protocol::StatusAilment {
  RowList<StatusAilmentEffect> StatusAilmentEffects() const;
  RowList<AilmentResist> AilmentResists() const;
};
struct StatusAilments : Table<StatusAilment> {
  using StatusAilment = Models::StatusAilment;
};
struct StatusAilmentEffect : Protocol::StatusAilmentEffect {
  RowPtr<Models::StatusAilment> StatusAilment() const;
};
struct StatusAilmentEffects : Table<StatusAilmentEffect> {
  using StatusAilmentEffect = Models::StatusAilmentEffect;
};
struct AilmentResist : Protocol::AilmentResist {
  RowPtr<Models::StatusAilment> StatusAilment() const;
  RowList<Enemy> Enemies() const;
};
struct AilmentResists : Table<AilmentResist> {
  using AilmentResist = Models::AilmentResist;
};

}  // namespace Radez::QV::Models
