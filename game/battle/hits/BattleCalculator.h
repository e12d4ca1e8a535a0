#pragma once
// The formulas of battle. Each knows nothing but its arguments: numbers, the tuning, and the dice. `ActorControllers::Hit::ResultOn`
// collects the numbers of two actors. What enemies drop must be the same for everybody: see Models::Enemy::DrawGold.
#include "engine/maths/Random.h"
#include "game/battle/hits/ElementMatrix.h"
#include "game/battle/hits/HitData.h"
#include "game/battle/skills/PassiveSkill.h"
#include "game/battle/status/StatusParameter.h"

namespace Radez::QV::Battle {

// How often a strike throws them depends on what comes of it. By itself, this device's own luck.
struct Dice {
  float (*Between)(float a, float b) = Engine::Random::Range;  // both ends possible
  int (*Among)(int first, int end) = Engine::Random::Range;    // `end` is left out
};

// What a battle goes by: `BattleAdjusters::Instance()->Rules()`.
struct BattleRules {
  const Adjusters::BattleCalculatorAdjuster& Calculator;
  const Adjusters::DamageReaction& Reaction;
  const Adjusters::ElementAffinity& Elements;
  const Adjusters::FeverSettings& Fever;
  const Adjusters::StatusModifiers& Ailments;
  Battle::Dice Dice{};
};

// One side of a strike, at that moment.
struct Combatant {
  bool IsAlly = false;
  Protocol::ElementType Element = Protocol::ElementType::ElementNone;
  StatusParameter Stats;  // the effective ones
  std::int32_t RemainHP = 0, RemainBlastDurability = 0;
  float KnockbackCutRate = 0;  // percent
  bool SuperArmor = false, OnFever = false;
  SpecialEffectParameter Effect;  // its own, against the other side
  vec3 Position{0}, Forward{0, 0, 1};
};

struct Strike {
  const Battle::HitData& HitData;
  Combatant Attacker, HitActor;
  bool IsCriticalHit = false;
  vec3 PullPosition{0};
  std::optional<vec3> BulletPosition{};  // the later strikes of a multi-hit may come when the bullet is gone
};

struct StrikeResult {
  std::int32_t Damage = 0, Blast = 0, Smash = 0;
  std::int32_t ExpectedRemainHP = 0, ExpectedRemainBlastDurability = 0;
  ElementMatrix::AffinityType ElementAffinity{};
  Battle::SmashScale SmashScale{};
  Battle::HitEffectType HitEffectType{};
  vec3 Force{0};
  float KnockbackDuration = 0;
  float PullDestination = 0;  // how far at most

  std::int32_t TotalDamage() const { return Damage + Smash; }
};

// Where the special effects of one side come from.
struct EffectSources {
  const CharacterSpec& Spec;
  std::span<const PassiveSkillPtr> AutoSkills, LimitSkills;
  const SpecialEffectsByType &BuffEffects, &DebuffEffects;
  float HPRate;
  bool IsCasting;  // a hero, an active skill
};

struct BattleCalculator {
  static constexpr float Reducer = 0.01f;  // from percent to shares

  // --- One strike. A hit is reckoned on one client, whose dice count for all ---
  static StrikeResult CalculateHitResult(const Strike& strike, const BattleRules& rules);
  static StrikeResult CalculateHitResultOnGimmick(const HitData& hitData);  // only the smash scale
  // What the passive skills and the running buffs and debuffs of one come to against the other.
  static SpecialEffectParameter GetSpecialEffectParameter(const EffectSources& from, const CharacterSpec& to);

  // --- Rolls, in percent: 100 always succeeds, what is below 1 never ---
  static bool IsSucceed(float probability, const Dice& dice) { return probability >= dice.Between(1, 100); }
  static bool IsCriticalHit(float criticalRate, const Dice& dice) { return IsSucceed(criticalRate, dice); }
  static bool CanTakeStatusModifier(float probability, const Dice& dice) { return IsSucceed(probability, dice); }

  // --- A tick ---
  static std::int32_t CalculatePoison(float maxHP, const BattleRules& rules);
  static std::int32_t CalculateBlaze(float maxHP, const BattleRules& rules);

  static float GetCooltime(float baseCooltime, float cooltimeReduction);
  // The longer the combo, the more.
  static float CalculateFeverChargeAmount(float chargeAmount, std::int32_t comboHits, const Adjusters::FeverSettings& fever);
};

}  // namespace Radez::QV::Battle
