#pragma once
#include "game/battle/hits/Fwd.h"
#include "game/battle/skills/Fwd.h"
#include "game/battle/status/Fwd.h"
#include "game/foundation/EngineNames.h"

namespace Radez::QV::Battle {

// The formulas of battle, with the tuning of the running one. A hit is reckoned on one client, whose dice count for all.
// What enemies drop must be the same for everybody: see Models::Enemy::DrawGold.
struct BattleCalculator {
  static constexpr float Reducer = 0.01f;  // from percent to shares

  // --- One strike. Nothing is changed yet ---
  static ActorControllers::HitResult CalculateHitResult(const ActorControllers::Hit& hit, const Ref<Actor>& hitActor);
  static ActorControllers::HitResult CalculateHitResultOnGimmick(const ActorControllers::Hit& hit);  // only the smash scale
  // What the passive skills and the running buffs and debuffs of one come to against the other.
  static SpecialEffectParameter GetSpecialEffectParameter(const Ref<Actor>& from, const Ref<Actor>& to);

  // --- Rolls, in percent: 100 always succeeds, what is below 1 never ---
  static bool IsSucceed(float probability);
  static bool IsCriticalHit(float criticalRate) { return IsSucceed(criticalRate); }
  static bool CanTakeStatusModifier(float probability) { return IsSucceed(probability); }

  // --- A tick ---
  static std::int32_t CalculatePoison(float maxHP);
  static std::int32_t CalculateBlaze(float maxHP);

  static float GetCooltime(float baseCooltime, float cooltimeReduction);
  static float CalculateFeverChargeAmount(float chargeAmount, std::int32_t comboHits);  // the longer the combo, the more
};

}  // namespace Radez::QV::Battle
