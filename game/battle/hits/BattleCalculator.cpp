/*
 * Works out the numbers of battle from values handed in: strikes, sums of special effects, ticks
 * of poison and blaze, cooltimes and fever charge. A strike passes through StrikeReckoning, which
 * fills one result in a fixed order: blast, damage, smash, scale, force, affinity and effect type.
 * The combatants are only read, so the remaining HP and guard in the result are forecasts for the
 * caller to apply. Chance enters through the dice in the rules, so equal input can give different
 * damage.
 */
#include "game/battle/hits/BattleCalculator.h"

#include "engine/maths/Rounding.h"
#include "game/battle/hits/MechanicsTuning.h"

namespace Radez::QV::Battle {

namespace {

// No hit is for nothing: what falls below a few points is drawn among those.
std::int32_t Guaranteed(float value, const BattleRules& rules) {
  const Adjusters::BattleCalculatorAdjuster& tuning = rules.Calculator;
  // Negative values are drawn too. With a minimum of 1 and a range of 3, a value of 2.9 becomes a
  // draw from Among(1, 4), while 3.7 is floored to 3.
  if (value < static_cast<float>(tuning.MinimumDamageRandomRange))
    return rules.Dice.Among(tuning.MinimumDamage, tuning.MinimumDamageRandomRange + 1);
  return Engine::Floor<std::int32_t>(value);
}

std::int32_t TickOf(float percent, float maxHP, const BattleRules& rules) {
  const float product = percent * maxHP;
  return Guaranteed(product * BattleCalculator::Reducer, rules);
}

// Works one strike out, step by step; each step reads what the earlier ones wrote.
class StrikeReckoning {
public:
  // Keeps references to the strike and the rules, so both must outlive it.
  StrikeReckoning(const Strike& strike, const BattleRules& rules)
      : strike(strike), rules(rules), data(strike.HitData), attacker(strike.Attacker), target(strike.HitActor) {}

  StrikeResult Calculate() {
    // Heroes have no guard to break, and how they reel is decided by the damage that heaps up on them.
    if (data.HitType == HitType::Attack) {
      // Blast comes first because IsGuardBroken reads the durability it leaves. Smash comes after
      // damage because it overwrites the expected HP.
      if (!target.IsAlly) CalculateBlast();
      CalculateDamage();
      if (!target.IsAlly && data.IsSmashAttack() && IsGuardBroken()) CalculateSmash();
    }
    // Needs the final HP and guard. A hero keeps the scale that the result starts with.
    if (!target.IsAlly) result.SmashScale = EnemySmashScale();
    CalculateForce();
    result.ElementAffinity = ElementMatrix::GetElementAffinity(rules.Elements, attacker.IsAlly, attacker.Element, target.Element);
    result.HitEffectType = EffectType();
    return result;
  }

private:
  bool IsGuardBroken() const { return result.ExpectedRemainBlastDurability < 1; }

  // The attacker's stat by this strike's share of the power, by the elements, by what the target takes of that kind.
  float Scaled(float stat, float power, float feverRate, float elementFactor, float targetFactor) const {
    const bool isFeverSkill = data.HitAttackType == HitData::AttackType::ActiveSkill && attacker.OnFever;
    float value = power * (isFeverSkill ? feverRate : 1);
    // The power is shared among the hits of a multi-hit, and a count of zero is taken as one.
    // Power 3 over 2 hits, with stat 100, element factor 1.5 and target factor 1, gives 225 a hit.
    value /= static_cast<float>(std::max<int>(data.MultiHitNum, 1));
    value *= stat;
    value *= elementFactor;
    return value * targetFactor;
  }

  // Both multipliers work on the bare base, not on each other, and the flat parts escape the
  // noise. Base 100, multiply 0.2, multiplyReduce 0.1, noise 1, add 5 and reduce 15 give 120 - 10
  // + 5 - 15 = 100. A base that resistance has pushed below zero counts as 0, so only the flat
  // parts are left.
  std::int32_t WithEffects(float base, float add, float multiply, float reduce = 0, float multiplyReduce = 0) const {
    base = std::max(base, 0.0f);
    float value = base + multiply * base;
    value -= multiplyReduce * base;
    value *= Noise();
    value += add;
    return Guaranteed(value - reduce, rules);
  }

  float Noise() const {
    const Adjusters::BattleCalculatorAdjuster& noise = rules.Calculator;
    return attacker.IsAlly ? rules.Dice.Between(noise.PlayerMinNoiseFluctuation, noise.PlayerMaxNoiseFluctuation)
                           : rules.Dice.Between(noise.EnemyMinNoiseFluctuation, noise.EnemyMaxNoiseFluctuation);
  }

  void CalculateBlast() {
    const float element = ElementMatrix::GetElementBlast(rules.Elements, attacker.Element, target.Element);
    const float scaled = Scaled(attacker.Stats.Blast, data.Blast, rules.Fever.ActiveSkillBlastRate, element, target.Stats.BlastFactor);
    result.Blast = WithEffects(scaled - target.Stats.BlastResist, attacker.Effect.AddBlast, attacker.Effect.MultiplyBlast);
    result.ExpectedRemainBlastDurability = std::max(target.RemainBlastDurability - result.Blast, 0);
  }

  void CalculateDamage() {
    const float element = ElementMatrix::GetElementDamage(rules.Elements, attacker.IsAlly, attacker.Element, target.Element);
    float scaled = Scaled(attacker.Stats.Attack, data.Power, rules.Fever.ActiveSkillDamageRate, element, target.Stats.DamageFactor);
    // The critical factor applies before defence is taken off: 200 at 1.5 less 50 gives 250, where
    // the other order would give 225.
    if (strike.IsCriticalHit) scaled *= attacker.Stats.CriticalDamage;
    const float parried = target.Stats.Defence * rules.Calculator.DamageCorrectValue;
    result.Damage = WithEffects(scaled - parried, attacker.Effect.AddDamage, attacker.Effect.MultiplyDamage, target.Effect.ReduceDamage,
                                target.Effect.MultiplyReduceDamage);
    result.ExpectedRemainHP = std::max(target.RemainHP - result.Damage, 0);
  }

  // The smash is taken in place of the damage, although the player is shown their sum.
  void CalculateSmash() {
    const float element = ElementMatrix::GetElementSmash(rules.Elements, attacker.Element, target.Element);
    const float scaled = Scaled(attacker.Stats.Smash, data.Smash, rules.Fever.ActiveSkillSmashRate, element, target.Stats.SmashFactor);
    result.Smash = WithEffects(scaled - target.Stats.SmashResist, attacker.Effect.AddSmash, attacker.Effect.MultiplySmash);
    // Starts again from the target's present HP: with 500 HP, damage 80 and smash 300, 200 remain
    // and not 120.
    result.ExpectedRemainHP = std::max(target.RemainHP - result.Smash, 0);
  }

  SmashScale EnemySmashScale() const {
    if (data.HitType == HitType::Pull) return SmashScale::Knockback;
    if (data.HitType != HitType::Attack) return SmashScale::None;
    // Death is tested before guard and armour, so a killing attack gets the largest smash even
    // with the guard intact. Only a hit with HasIgnoreSmash that is no smash attack merely knocks
    // back.
    if (result.ExpectedRemainHP <= 0) return data.HasIgnoreSmash && !data.IsSmashAttack() ? SmashScale::Knockback : SmashScale::Smash3;
    if (data.IsSmashAttack() && IsGuardBroken()) {
      // The less HP is left, the stronger the smash. With OccurSmash2Rate at 0.5, 600 of 1000 HP
      // gives Smash1 and 400 gives Smash2. The casts avoid an integer division, which would give 0
      // for both.
      const float rate = static_cast<float>(result.ExpectedRemainHP) / static_cast<float>(target.Stats.HP);
      return rate > rules.Reaction.OccurSmash2Rate ? SmashScale::Smash1 : SmashScale::Smash2;
    }
    // Super armour holds only against an attacker who is not on fever.
    return target.SuperArmor && !attacker.OnFever ? SmashScale::None : SmashScale::Knockback;
  }

  void CalculateForce() {
    if (result.SmashScale == SmashScale::None) return;
    const Adjusters::DamageReaction& reaction = rules.Reaction;
    const auto* smash = reaction.GetSmashRegulation(result.SmashScale);
    // A scale with a smash regulation overrides the pull. A pull works without a knockback type,
    // while every other force needs one.
    const bool pulls = data.HasPull && !smash;
    if (!pulls && data.KnockbackType == KnockbackType::None) return;

    const vec3 way = pulls ? strike.PullPosition - target.Position : WayOfPush();
    const vec3 direction = Engine::Normalized(way);
    if (smash) {
      // The vertical part is replaced by a fixed 1, so a smash lifts its target even from level
      // ground.
      result.Force = smash->CalculateForce({direction.x, 1, direction.z});
      return;
    }
    // Stops the pull at its centre: a target 2 away with a distance of 5 is drawn only 2. This
    // needs the length of the way before it was normalised.
    if (pulls) result.PullDestination = std::min(glm::length(way), data.KnockbackDistance);
    result.KnockbackDuration = reaction.GetKnockbackDuration(target.IsAlly);
    const float uncut = 1 - target.KnockbackCutRate * BattleCalculator::Reducer;
    result.Force = vec3(direction.x, 0, direction.z) * data.KnockbackDistance * reaction.GetKnockbackDistance(target.IsAlly) * uncut;
  }

  vec3 WayOfPush() const {
    if (data.KnockbackType == KnockbackType::RotationBased) return attacker.Forward;
    // An explosion without a bullet position pushes away from the attacker instead.
    const bool isFromBullet = data.KnockbackType == KnockbackType::Explosion && strike.BulletPosition;
    return target.Position - (isFromBullet ? *strike.BulletPosition : attacker.Position);
  }

  // A smash outranks the elements; the affinity chooses the effect only for knockbacks and for
  // hits without a reaction.
  HitEffectType EffectType() const {
    if (result.SmashScale == SmashScale::Smash1) return HitEffectType::SmashS;
    if (result.SmashScale == SmashScale::Smash2) return HitEffectType::SmashM;
    if (result.SmashScale == SmashScale::Smash3) return HitEffectType::SmashL;
    if (result.ElementAffinity == ElementMatrix::AffinityType::Normal) return HitEffectType::HitM;
    return result.ElementAffinity == ElementMatrix::AffinityType::Disadvantage ? HitEffectType::HitS : HitEffectType::HitL;
  }

  const Strike& strike;
  const BattleRules& rules;
  const HitData& data;
  const Combatant &attacker, &target;
  StrikeResult result;
};

// Running effects of one type against the same target do not add up: the first of the strongest counts.
bool IsStrongest(const std::vector<const PassiveSkillEffect*>& effects, const PassiveSkillEffect* candidate) {
  const PassiveSkillEffect* strongest = nullptr;
  for (const PassiveSkillEffect* effect : effects) {
    if (effect->SlayerTarget != candidate->SlayerTarget) continue;
    if (!strongest || std::abs(effect->EffectValue) > std::abs(strongest->EffectValue)) strongest = effect;
  }
  return strongest == candidate;
}

}  // namespace

StrikeResult BattleCalculator::CalculateHitResult(const Strike& strike, const BattleRules& rules) {
  return StrikeReckoning(strike, rules).Calculate();
}

// A gimmick gets a scale and nothing else; damage and force keep their initial values.
StrikeResult BattleCalculator::CalculateHitResultOnGimmick(const HitData& hitData) {
  return {.SmashScale = hitData.IsSmashAttack() ? SmashScale::Smash3 : SmashScale::Knockback};
}

SpecialEffectParameter BattleCalculator::GetSpecialEffectParameter(const EffectSources& from, const CharacterSpec& to) {
  SpecialEffectParameter sums;
  const auto apply = [&](const PassiveSkillEffect& effect) {
    if (effect.IsSpecialEffectActive(from.IsCasting)) sums.Apply(effect);
  };
  // Skill effects all add up once their conditions on target and HP hold; the contest for the
  // strongest is only for buffs and debuffs.
  for (const auto skills : {from.AutoSkills, from.LimitSkills})
    for (const PassiveSkillPtr& skill : skills)
      if (skill->IsTarget(from.Spec, to) && skill->IsLimitConditionActive(from.HPRate)) std::ranges::for_each(skill->Effects, apply);
  // The two sides are searched apart, so a buff never displaces a debuff of the same type.
  for (const auto* side : {&from.BuffEffects, &from.DebuffEffects})
    for (const auto& [type, effects] : *side)
      for (const PassiveSkillEffect* effect : effects)
        if (IsStrongest(effects, effect)) apply(*effect);
  return sums;
}

std::int32_t BattleCalculator::CalculatePoison(float maxHP, const BattleRules& rules) {
  return TickOf(rules.Ailments.PoisonDamage, maxHP, rules);
}
std::int32_t BattleCalculator::CalculateBlaze(float maxHP, const BattleRules& rules) {
  return TickOf(rules.Ailments.BlazeDamage, maxHP, rules);
}

float BattleCalculator::GetCooltime(float baseCooltime, float cooltimeReduction) {
  const float product = baseCooltime * cooltimeReduction;
  // A reduction beyond the whole cooltime ends at 0, not below.
  return std::max(baseCooltime - product * Reducer, 0.0f);
}

float BattleCalculator::CalculateFeverChargeAmount(float chargeAmount, std::int32_t comboHits, const Adjusters::FeverSettings& fever) {
  const auto curve = [&fever](std::int32_t hits) { return std::pow(static_cast<float>(hits), fever.ChargeAmountN); };
  const float top = curve(fever.MaxComboLimit);
  const float span = top - curve(fever.MinComboLimit);
  // Equal limits, or an exponent of 0, leave no curve to follow and would divide by zero below.
  if (span == 0) return fever.MaxIncreaseAmount * chargeAmount;

  // Fits the curve so that the lower combo limit gives the minimum increase and the upper one the
  // maximum. With exponent 1, limits 1 and 11 and increases 1 and 2, the slope is 0.1 and the
  // offset 0.9, so 6 hits give 1.5 and a charge of 10 becomes 15. Combos outside the limits count
  // as the nearer limit.
  const float slope = (fever.MaxIncreaseAmount - fever.MinIncreaseAmount) / span;
  const float offset = fever.MaxIncreaseAmount - slope * top;
  const float factor = slope * curve(std::min(std::max(comboHits, fever.MinComboLimit), fever.MaxComboLimit)) + offset;
  return factor * chargeAmount;
}

}  // namespace Radez::QV::Battle
