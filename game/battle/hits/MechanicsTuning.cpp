/*
 * Answers questions to the tuned settings of battle by job, enemy rank or smash scale. Nearly all
 * go through Pick, which turns an enumeration into an index into a list written out on the spot.
 * Each list must therefore keep the order of its enumeration, and each caller names what a key
 * outside the list gets.
 */
#include "game/battle/hits/MechanicsTuning.h"

#include "game/battle/hits/HitData.h"
#include "game/battle/skills/CharacterSpec.h"

namespace Radez::QV::Battle::Adjusters {

REGISTER(ActionSettings)
REGISTER(BattleCalculatorAdjuster)
REGISTER(DamageReaction)
REGISTER(ElementAffinity)
REGISTER(EnemyRankConfig)
REGISTER(FeverSettings)
REGISTER(StatusModifiers)
REGISTER(StatusModifierEffectAdjuster)

namespace {

// Picks by an enumeration whose members count from `first`.
template <class Key, class Value>
Value Pick(Key key, Key first, std::initializer_list<Value> values, Value otherwise) {
  // Unsigned on purpose: a key before `first` wraps round to a huge index, so the single check
  // below catches both ends. Knockback counted from Smash1 is 1 - 2 and ends as `otherwise`.
  const auto index = static_cast<std::size_t>(key) - static_cast<std::size_t>(first);
  return index < values.size() ? std::data(values)[index] : otherwise;
}

}  // namespace

float ActionSettings::GetAttackMoveCooltime(Protocol::JobType job) const {
  // The two zeros hold the seventh and eighth places, so that the heavy gunner's value lands on
  // the ninth.
  return Pick(job, Protocol::JobType::Saber,
              {SaberAttackMoveCooltime, MageAttackMoveCooltime, GunnerAttackMoveCooltime, FighterAttackMoveCooltime,
               WarriorAttackMoveCooltime, ArcherAttackMoveCooltime, 0.0f, 0.0f, HeavyGunnerAttackMoveCooltime},
              0.0f);
}

float DamageReaction::GetDownLoopDuration(bool isAlly, bool isAvailable) const {
  return isAlly && isAvailable ? allyDamageReaction.GetupDelay : Of(isAlly).DownLoopDuration;
}

// Null for None and Knockback. Otherwise it points into this asset, so it must not outlive it.
const DamageReaction::Regulation* DamageReaction::GetSmashRegulation(SmashScale scale) const {
  return Pick<SmashScale, const Regulation*>(scale, SmashScale::Smash1,
                                             {&smallSmashRegulation, &mediumSmashRegulation, &largeSmashRegulation}, nullptr);
}

float DamageReaction::GetExitDuration(EnemyRank rank) const {
  return Pick(rank, EnemyRank::MinionBroken, {MinionBrokenExitDuration, MinionExitDuration, KeyExitDuration, BossExitDuration}, 0.0f);
}

const EnemyRankConfig::Adjusts& EnemyRankConfig::GetAdjusts(EnemyRank rank) const {
  // Picks among addresses, so that the reference returned is to a member and not to a temporary
  // copy.
  return *Pick(rank, EnemyRank::MinionBroken, {&MinionBroken, &Minion, &Key, &Boss}, &defaultAdjusts);
}

float FeverSettings::GetAttackCharge(EnemyRank rank) const {
  const auto factors = {MinionBrokenAttackChargeAmount, MinionAttackChargeAmount, KeyAttackChargeAmount, BossAttackChargeAmount};
  return AttackChargeAmount * Pick(rank, EnemyRank::MinionBroken, factors, 1.0f);
}

float FeverSettings::GetSmashCharge(EnemyRank rank, SmashScale scale) const {
  const auto charges = {SmashChargeAmount1, SmashChargeAmount2, SmashChargeAmount3};
  const auto factors = {MinionBrokenSmashChargeAmount, MinionSmashChargeAmount, KeySmashChargeAmount, BossSmashChargeAmount};
  // Smash2 on a boss charges SmashChargeAmount2 * BossSmashChargeAmount. A hit that does not smash
  // charges 0 for any rank; an unlisted rank leaves the charge as it is.
  return Pick(scale, SmashScale::Smash1, charges, 0.0f) * Pick(rank, EnemyRank::MinionBroken, factors, 1.0f);
}

}  // namespace Radez::QV::Battle::Adjusters
