#include "game/battle/hits/BattleCalculator.h"

#include "engine/maths/Random.h"
#include "engine/maths/Rounding.h"
#include "game/battle/actors/Actor.h"
#include "game/battle/actors/HitMessages.h"
#include "game/battle/hits/MechanicsTuning.h"
#include "game/battle/runtime/BattleAdjusters.h"
#include "game/battle/skills/ActorSkill.h"
#include "game/battle/status/ActorExtentions.h"
#include "game/battle/status/ActorStatus.h"

namespace Radez::QV::Battle {

using ActorControllers::Hit;
using ActorControllers::HitResult;

namespace {

// No hit is for nothing: what falls below a few points is drawn among those.
std::int32_t Guaranteed(float value) {
  const Adjusters::BattleCalculatorAdjuster& tuning = *BattleAdjusters::Instance()->BattleCalculatorAdjuster;
  if (value < static_cast<float>(tuning.MinimumDamageRandomRange))
    return Engine::Random::Range(tuning.MinimumDamage, tuning.MinimumDamageRandomRange + 1);
  return Engine::Floor<std::int32_t>(value);
}

std::int32_t TickOf(float percent, float maxHP) {
  const float product = percent * maxHP;
  return Guaranteed(product * BattleCalculator::Reducer);
}

// Works one strike out, step by step; each step reads what the earlier ones wrote.
class Strike {
public:
  explicit Strike(HitResult& result)
      : result(result),
        hit(result.Hit),
        data(*hit.HitData()),
        attacker(*hit.Attacker()->Status()),
        target(*result.HitActor->Status()),
        isByAlly(ActorExtentions::IsAlly(hit.Attacker())),
        isOnAlly(ActorExtentions::IsAlly(result.HitActor)),
        tuning(*BattleAdjusters::Instance()) {}

  void Calculate() {
    // Heroes have no guard to break, and how they reel is decided by the damage that heaps up on them.
    if (data.HitType == HitType::Attack) {
      if (!isOnAlly) CalculateBlast();
      CalculateDamage();
      if (!isOnAlly && data.IsSmashAttack() && IsGuardBroken()) CalculateSmash();
    }
    if (!isOnAlly) result.SmashScale = EnemySmashScale();
    CalculateForce();
    result.ElementAffinity = ElementMatrix::GetElementAffinity(isByAlly, attacker.Element(), target.Element());
    result.HitEffectType = EffectType();
  }

private:
  bool IsGuardBroken() const { return result.ExpectedRemainBlastDurability < 1; }

  // The attacker's stat by this strike's share of the power, by the elements, by what the target takes of that kind.
  float Scaled(float stat, float power, float feverRate, float elementFactor, float targetFactor) const {
    const bool isFeverSkill = data.HitAttackType == HitData::AttackType::ActiveSkill && attacker.OnFever();
    float value = power * (isFeverSkill ? feverRate : 1);
    value /= static_cast<float>(std::max<int>(data.MultiHitNum, 1));
    value *= stat;
    value *= elementFactor;
    return value * targetFactor;
  }

  std::int32_t WithEffects(float base, float add, float multiply, float reduce = 0, float multiplyReduce = 0) const {
    base = std::max(base, 0.0f);
    float value = base + multiply * base;
    value -= multiplyReduce * base;
    value *= Noise();
    value += add;
    return Guaranteed(value - reduce);
  }

  float Noise() const {
    const Adjusters::BattleCalculatorAdjuster& noise = *tuning.BattleCalculatorAdjuster;
    return isByAlly ? Engine::Random::Range(noise.PlayerMinNoiseFluctuation, noise.PlayerMaxNoiseFluctuation)
                    : Engine::Random::Range(noise.EnemyMinNoiseFluctuation, noise.EnemyMaxNoiseFluctuation);
  }

  void CalculateBlast() {
    const float element = ElementMatrix::GetElementBlast(attacker.Element(), target.Element());
    const float scaled = Scaled(attacker.Blast(), data.Blast, tuning.FeverSettings->ActiveSkillBlastRate, element, target.BlastFactor());
    result.Blast = WithEffects(scaled - target.BlastResist(), result.AttackerEffect.AddBlast, result.AttackerEffect.MultiplyBlast);
    result.ExpectedRemainBlastDurability = std::max(target.RemainBlastDurability() - result.Blast, 0);
  }

  void CalculateDamage() {
    const float element = ElementMatrix::GetElementDamage(isByAlly, attacker.Element(), target.Element());
    float scaled = Scaled(attacker.Attack(), data.Power, tuning.FeverSettings->ActiveSkillDamageRate, element, target.DamageFactor());
    if (hit.IsCriticalHit) scaled *= attacker.CriticalDamage();
    const float parried = target.Defence() * tuning.BattleCalculatorAdjuster->DamageCorrectValue;
    result.Damage = WithEffects(scaled - parried, result.AttackerEffect.AddDamage, result.AttackerEffect.MultiplyDamage,
                                result.HitActorEffect.ReduceDamage, result.HitActorEffect.MultiplyReduceDamage);
    result.ExpectedRemainHP = std::max(target.RemainHP() - result.Damage, 0);
  }

  // The smash is taken in place of the damage, although the player is shown their sum.
  void CalculateSmash() {
    const float element = ElementMatrix::GetElementSmash(attacker.Element(), target.Element());
    const float scaled = Scaled(attacker.Smash(), data.Smash, tuning.FeverSettings->ActiveSkillSmashRate, element, target.SmashFactor());
    result.Smash = WithEffects(scaled - target.SmashResist(), result.AttackerEffect.AddSmash, result.AttackerEffect.MultiplySmash);
    result.ExpectedRemainHP = std::max(target.RemainHP() - result.Smash, 0);
  }

  SmashScale EnemySmashScale() const {
    if (data.HitType == HitType::Pull) return SmashScale::Knockback;
    if (data.HitType != HitType::Attack) return SmashScale::None;
    if (result.ExpectedRemainHP <= 0) return data.HasIgnoreSmash && !data.IsSmashAttack() ? SmashScale::Knockback : SmashScale::Smash3;
    if (data.IsSmashAttack() && IsGuardBroken()) {
      const float rate = static_cast<float>(result.ExpectedRemainHP) / static_cast<float>(target.HP());
      return rate > tuning.DamageReaction->OccurSmash2Rate ? SmashScale::Smash1 : SmashScale::Smash2;
    }
    return target.SuperArmor() && !attacker.OnFever() ? SmashScale::None : SmashScale::Knockback;
  }

  void CalculateForce() {
    if (result.SmashScale == SmashScale::None) return;
    const Adjusters::DamageReaction& reaction = *tuning.DamageReaction;
    const auto* smash = reaction.GetSmashRegulation(result.SmashScale);
    const bool pulls = data.HasPull && !smash;
    if (!pulls && data.KnockbackType == KnockbackType::None) return;

    const vec3 position = result.HitActor->Transform()->Position();
    const vec3 way = pulls ? hit.PullPosition - position : WayOfPush(position);
    const vec3 direction = Engine::Normalized(way);
    if (smash) {
      result.Force = smash->CalculateForce({direction.x, 1, direction.z});
      return;
    }
    if (pulls) result.PullDestination = std::min(glm::length(way), data.KnockbackDistance);
    result.KnockbackDuration = reaction.GetKnockbackDuration(isOnAlly);
    const float uncut = 1 - target.KnockbackCutRate() * BattleCalculator::Reducer;
    result.Force = vec3(direction.x, 0, direction.z) * data.KnockbackDistance * reaction.GetKnockbackDistance(isOnAlly) * uncut;
  }

  vec3 WayOfPush(vec3 targetPosition) const {
    const Engine::Transform& from = *hit.Attacker()->Transform();
    if (data.KnockbackType == KnockbackType::RotationBased) return from.Forward();
    // The later strikes of a multi-hit may come when the bullet is gone.
    const bool isFromBullet = data.KnockbackType == KnockbackType::Explosion && hit.BulletTransform();
    return targetPosition - (isFromBullet ? hit.BulletTransform()->Position() : from.Position());
  }

  HitEffectType EffectType() const {
    if (result.SmashScale == SmashScale::Smash1) return HitEffectType::SmashS;
    if (result.SmashScale == SmashScale::Smash2) return HitEffectType::SmashM;
    if (result.SmashScale == SmashScale::Smash3) return HitEffectType::SmashL;
    if (result.ElementAffinity == ElementMatrix::AffinityType::Normal) return HitEffectType::HitM;
    return result.ElementAffinity == ElementMatrix::AffinityType::Disadvantage ? HitEffectType::HitS : HitEffectType::HitL;
  }

  HitResult& result;
  const Hit& hit;
  const HitData& data;
  const ActorStatus &attacker, &target;
  bool isByAlly, isOnAlly;
  const BattleAdjusters& tuning;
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

HitResult BattleCalculator::CalculateHitResult(const Hit& hit, const Ref<Actor>& hitActor) {
  HitResult result{.Hit = hit,
                   .HitActor = hitActor,
                   .AttackerEffect = GetSpecialEffectParameter(hit.Attacker(), hitActor),
                   .HitActorEffect = GetSpecialEffectParameter(hitActor, hit.Attacker())};
  Strike(result).Calculate();
  return result;
}

HitResult BattleCalculator::CalculateHitResultOnGimmick(const Hit& hit) {
  return {.Hit = hit, .SmashScale = hit.HitData()->IsSmashAttack() ? SmashScale::Smash3 : SmashScale::Knockback};
}

SpecialEffectParameter BattleCalculator::GetSpecialEffectParameter(const Ref<Actor>& from, const Ref<Actor>& to) {
  SpecialEffectParameter sums;
  const auto apply = [&](const PassiveSkillEffect& effect) {
    if (effect.IsSpecialEffectActive(from)) sums.Apply(effect);
  };
  ActorStatus& status = *from->Status();
  for (const auto* skills : {&from->Skill()->AutoSkills(), &from->Skill()->LimitSkills()})
    for (const PassiveSkillPtr& skill : *skills)
      if (skill->IsTarget(*status.Spec(), *to->Status()->Spec()) && skill->IsLimitConditionActive(status.HPRate()))
        std::ranges::for_each(skill->Effects, apply);
  for (const auto* side : {&status.BuffEffects(), &status.DebuffEffects()})
    for (const auto& [type, effects] : *side)
      for (const PassiveSkillEffect* effect : effects)
        if (IsStrongest(effects, effect)) apply(*effect);
  return sums;
}

bool BattleCalculator::IsSucceed(float probability) { return probability >= Engine::Random::Range(1.0f, 100.0f); }

std::int32_t BattleCalculator::CalculatePoison(float maxHP) {
  return TickOf(BattleAdjusters::Instance()->StatusModifiers->PoisonDamage, maxHP);
}
std::int32_t BattleCalculator::CalculateBlaze(float maxHP) {
  return TickOf(BattleAdjusters::Instance()->StatusModifiers->BlazeDamage, maxHP);
}

float BattleCalculator::GetCooltime(float baseCooltime, float cooltimeReduction) {
  const float product = baseCooltime * cooltimeReduction;
  return std::max(baseCooltime - product * Reducer, 0.0f);
}

float BattleCalculator::CalculateFeverChargeAmount(float chargeAmount, std::int32_t comboHits) {
  const Adjusters::FeverSettings& fever = *BattleAdjusters::Instance()->FeverSettings;
  const auto curve = [&fever](std::int32_t hits) { return std::pow(static_cast<float>(hits), fever.ChargeAmountN); };
  const float top = curve(fever.MaxComboLimit);
  const float span = top - curve(fever.MinComboLimit);
  if (span == 0) return fever.MaxIncreaseAmount * chargeAmount;

  const float slope = (fever.MaxIncreaseAmount - fever.MinIncreaseAmount) / span;
  const float offset = fever.MaxIncreaseAmount - slope * top;
  const float factor = slope * curve(std::min(std::max(comboHits, fever.MinComboLimit), fever.MaxComboLimit)) + offset;
  return factor * chargeAmount;
}

}  // namespace Radez::QV::Battle
