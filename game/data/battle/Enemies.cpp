/*
 * Works out what an enemy drops at a level, and finds the rows tied to enemies, their skills and
 * status ailments by matching id columns between tables. For a drop, both ends of a range are
 * grown to the level first, then one shared helper picks an amount with the generator that the
 * caller hands in. Enemies reach their skills and resistances through a set id, so several enemies
 * can share one set.
 */
#include "game/data/battle/Enemies.h"

#include <algorithm>

#include "engine/maths/Rounding.h"
#include "game/data/quests/Quests.h"
#include "game/foundation/maths/MersenneTwister.h"
#include "protocol/AssetNamingConventions.h"

namespace Radez::QV::Models {

REGISTER_TABLE(Enemy)
REGISTER_TABLE(EnemySkill)
REGISTER_TABLE(EnemySkillCollider)
REGISTER_TABLE(StatusAilment)
REGISTER_TABLE(StatusAilmentEffect)
REGISTER_TABLE(AilmentResist)

using Names = AssetManagements::AssetNamingConventions;

std::string Enemy::ModelAssetBundleName() const { return Names::EnemyModel(RaceNo, EnemyNo, SkinCode); }
std::string Enemy::AnimationControllerBundleName() const { return Names::EnemyAnimationController(RaceNo, EnemyNo); }
std::string Enemy::IconAssetBundleName() const { return Names::EnemyIconTexture(RaceNo, EnemyNo, SkinCode); }

namespace {

// Adds growth for the levels above the first and rounds down: base 100 with growth 2.5 at level 4
// is 100 + 3 * 2.5 = 107.5, so 107. Level 1 and anything below it give the base.
std::int32_t OnLevel(std::uint32_t base, float growth, std::int32_t level) {
  const auto levels = static_cast<float>(std::max(level, 1) - 1);
  const float grown = levels * growth;
  const float value = static_cast<float>(base) + grown;
  return Engine::Floor<std::int32_t>(value);
}

std::uint32_t Draw(std::int32_t low, std::int32_t high, MersenneTwister& generator) {
  // Kept one below the largest value, so that high + 1 on the next line cannot overflow.
  high = std::min(high, INT32_MAX - 1);
  // With high below low the generator is left alone and high is the amount: 12 to 9 gives 9.
  const std::int32_t amount = high >= low ? generator.Range(low, high + 1) : high;
  // Negative growth can bring an end below zero, which the cast would turn into a huge amount.
  return static_cast<std::uint32_t>(std::max(amount, 0));
}

}  // namespace

std::uint32_t Enemy::DrawGold(std::int32_t level, MersenneTwister& generator) const {
  return Draw(OnLevel(BaseMinGold, GrowMinGold, level), OnLevel(BaseMaxGold, GrowMaxGold, level), generator);
}
std::uint32_t Enemy::DrawMana(std::int32_t level, MersenneTwister& generator) const {
  return Draw(OnLevel(BaseMinMana, GrowMinMana, level), OnLevel(BaseMaxMana, GrowMaxMana, level), generator);
}

RowList<QuestEnemy> Enemy::QuestEnemies() const { return QuestEnemies::Every<&QuestEnemy::EnemyId>(Id); }
RowList<EnemySkill> Enemy::EnemySkills() const { return EnemySkills::Every<&EnemySkill::EnemySkillSetId>(EnemySkillSetId); }
RowList<AilmentResist> Enemy::AilmentResists() const {
  return AilmentResists::Every<&AilmentResist::AilmentResistSetId>(AilmentResistSetId);
}

RowList<EnemySkillCollider> EnemySkill::EnemySkillColliders() const {
  return EnemySkillColliders::Every<&EnemySkillCollider::EnemySkillId>(Id);
}
// Goes by the shared set, not by this skill's own Id.
RowList<Enemy> EnemySkill::Enemies() const { return Enemies::Every<&Enemy::EnemySkillSetId>(EnemySkillSetId); }
RowPtr<EnemySkill> EnemySkillCollider::EnemySkill() const { return EnemySkills::First<&EnemySkill::Id>(EnemySkillId); }

RowList<StatusAilmentEffect> StatusAilment::StatusAilmentEffects() const {
  return StatusAilmentEffects::Every<&StatusAilmentEffect::StatusAilmentId>(Id);
}
RowList<AilmentResist> StatusAilment::AilmentResists() const { return AilmentResists::Every<&AilmentResist::StatusAilmentId>(Id); }
RowPtr<StatusAilment> StatusAilmentEffect::StatusAilment() const { return StatusAilments::First<&StatusAilment::Id>(StatusAilmentId); }
RowPtr<StatusAilment> AilmentResist::StatusAilment() const { return StatusAilments::First<&StatusAilment::Id>(StatusAilmentId); }
RowList<Enemy> AilmentResist::Enemies() const { return Enemies::Every<&Enemy::AilmentResistSetId>(AilmentResistSetId); }

}  // namespace Radez::QV::Models
