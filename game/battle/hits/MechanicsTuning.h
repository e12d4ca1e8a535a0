#pragma once
// The numbers that shape hits, reactions and fever. Each battle loads its own set: ask BattleAdjusters whenever you need one, and keep
// nothing. Times are seconds, rates percent unless they say otherwise.
#include "engine/core/Asset.h"
#include "engine/maths/Colour.h"
#include "engine/maths/Ease.h"
#include "game/battle/hits/Fwd.h"
#include "game/battle/skills/Fwd.h"
#include "game/foundation/EngineNames.h"
#include "protocol/tables/Kinds.h"

namespace Radez::QV::Battle::Adjusters {

// What the finger does. `HitTimer`: a combo ends so long after its last hit. `HitStopOnce`: a collider stops time for its first target
// only.
class ActionSettings : public Engine::Asset {
public:
  FIELDS(ActionSettings, (bool, FlickAttack), (bool, FlickAttackMoveOnZeroState), (bool, AnyTimeFlickAttack), (bool, FlickDodge),
         (float, HitTimer), (std::vector<Colour>, FlickAttackStateColors), (bool, RangeJobReverseFlickDirection),
         (float, SaberAttackMoveCooltime), (float, MageAttackMoveCooltime), (float, GunnerAttackMoveCooltime),
         (float, FighterAttackMoveCooltime), (float, WarriorAttackMoveCooltime), (float, ArcherAttackMoveCooltime),
         (float, HeavyGunnerAttackMoveCooltime), (bool, SmoothMove, true), (float, SmoothMoveJoystickRate, 1), (bool, HitStopOnce, true))

  float GetAttackMoveCooltime(Protocol::JobType job) const;  // 0 for the jobs that have no field
};

// `DamageCorrectValue` is the share of the defence that is taken off the damage. Whatever falls below `MinimumDamageRandomRange` is
// drawn between `MinimumDamage` and that.
class BattleCalculatorAdjuster : public Engine::Asset {
public:
  FIELDS(BattleCalculatorAdjuster, (float, DamageCorrectValue, 0.5f), (std::int32_t, MinimumDamage, 1),
         (std::int32_t, MinimumDamageRandomRange, 5), (float, PlayerMinNoiseFluctuation, 0.95f), (float, PlayerMaxNoiseFluctuation, 1.05f),
         (float, EnemyMinNoiseFluctuation, 0.95f), (float, EnemyMaxNoiseFluctuation, 1.05f))
};

// How those who are hit stagger, fall and fly.
class DamageReaction : public Engine::Asset {
public:
  // Damage heaps up while hits follow each other within the stack's duration; at the rate, of the full hit points, the reaction comes.
  struct Adjusts {
    FIELDS(Adjusts, (Engine::Ease, KnockbackEasing, Engine::Ease::Linear), (Engine::Ease, PullEasing, Engine::Ease::Linear),
           (float, KnockbackDistance, 1), (float, KnockbackDuration, 0.3f), (float, DownLoopDuration, 2),
           (float, KnockbackStackDuration, 0.5f), (float, KnockbackDamageRate, 5))
  };
  struct AllyAdjusts : Adjusts {
    FIELDS(AllyAdjusts, (float, DownStackDuration, 1), (float, DownDamageRate, 15), (float, GetupDelay))
  };
  struct Regulation {
    FIELDS(Regulation, (float, magnitude), (float, heightMagnitude))
    vec3 CalculateForce(vec3 direction) const { return direction * vec3(magnitude, heightMagnitude, magnitude); }
  };

  // `OccurSmash2Rate` and `FinalSmashForceRate` are shares, 0 to 1; `AutoBlastRecoveryRatio` is percent a frame.
  FIELDS(DamageReaction, (AllyAdjusts, allyDamageReaction), (Adjusts, enemyDamageReaction), (float, FinalSmashForceRate, 0.75f),
         (Engine::Ease, DeclineEasing, Engine::Ease::OutCirc), (float, DeclineDuration, 2), (float, OccurSmash2Rate, 0.3f),
         (float, SmashToExitDuration, 5), (float, AutoBlastRecoveryStartTime, 10), (float, AutoBlastRecoveryRatio, 1),
         (Regulation, largeSmashRegulation), (Regulation, mediumSmashRegulation), (Regulation, smallSmashRegulation),
         (float, MinionBrokenExitDuration), (float, MinionExitDuration), (float, KeyExitDuration), (float, BossExitDuration))

  Engine::Ease GetKnockbackEasing(bool isAlly) const { return Of(isAlly).KnockbackEasing; }
  Engine::Ease GetPullEasing(bool isAlly) const { return Of(isAlly).PullEasing; }
  float GetKnockbackDistance(bool isAlly) const { return Of(isAlly).KnockbackDistance; }
  float GetKnockbackDuration(bool isAlly) const { return Of(isAlly).KnockbackDuration; }
  float GetKnockbackStackDuration(bool isAlly) const { return Of(isAlly).KnockbackStackDuration; }
  float GetKnockbackDamageRate(bool isAlly) const { return Of(isAlly).KnockbackDamageRate; }
  float GetDownStackDuration() const { return allyDamageReaction.DownStackDuration; }
  float GetDownDamageRate() const { return allyDamageReaction.DownDamageRate; }
  float GetDownLoopDuration(bool isAlly, bool isAvailable) const;  // a hero who can go on lies only for the delay
  const Regulation* GetSmashRegulation(SmashScale scale) const;    // none for what is no smash
  float GetExitDuration(EnemyRank rank) const;                     // how long a beaten enemy lies before it goes

private:
  const Adjusts& Of(bool isAlly) const { return isAlly ? allyDamageReaction : enemyDamageReaction; }
};

class ElementAffinity : public Engine::Asset {
public:
  struct AffinityValues {
    FIELDS(AffinityValues, (float, Advantage), (float, Disadvantage), (float, Opposition))
  };
  FIELDS(ElementAffinity, (AffinityValues, PlayerAttack), (AffinityValues, EnemyAttack), (AffinityValues, Blast), (AffinityValues, Smash))
};

// What is shown over an enemy of each rank.
class EnemyRankConfig : public Engine::Asset {
public:
  struct Adjusts {
    FIELDS(Adjusts, (bool, IsVisibleStatusUI), (bool, IsVisibleBlastGauge))
  };
  FIELDS(EnemyRankConfig, (Adjusts, Boss), (Adjusts, Key), (Adjusts, Minion), (Adjusts, MinionBroken),
         (Adjusts, defaultAdjusts, true, false))

  const Adjusts& GetAdjusts(EnemyRank rank) const;
  bool IsVisibleStatusUI(EnemyRank rank) const { return GetAdjusts(rank).IsVisibleStatusUI; }
  bool IsVisibleBlastGauge(EnemyRank rank) const { return GetAdjusts(rank).IsVisibleBlastGauge; }
};

// A charge is multiplied by a factor that climbs from `MinIncreaseAmount` to `MaxIncreaseAmount` between the two combo limits, along
// hits to the power of `ChargeAmountN`, and by that of the enemy's rank. `FeverTimer`: so long after a hit the gauge does not decline.
// `MovementSpeedRate` is percent on top; the other rates are factors.
class FeverSettings : public Engine::Asset {
public:
  FIELDS(FeverSettings, (float, Duration), (float, GaugeAmount), (std::int32_t, MinComboLimit), (std::int32_t, MaxComboLimit),
         (float, MinIncreaseAmount), (float, MaxIncreaseAmount), (float, ChargeAmountN), (float, AttackChargeAmount),
         (float, SmashChargeAmount1), (float, SmashChargeAmount2), (float, SmashChargeAmount3), (float, MinionBrokenAttackChargeAmount, 1),
         (float, MinionAttackChargeAmount, 1), (float, KeyAttackChargeAmount, 1), (float, BossAttackChargeAmount, 1),
         (float, MinionBrokenSmashChargeAmount), (float, MinionSmashChargeAmount), (float, KeySmashChargeAmount),
         (float, BossSmashChargeAmount), (float, FeverTimer), (float, DeclineAmountPerSecond), (float, MovementSpeedRate),
         (float, MotionSpeedRate, 1), (float, ActiveSkillDamageRate, 1), (float, ActiveSkillBlastRate, 1), (float, ActiveSkillSmashRate, 1),
         (float, SkillCooldownRate, 1))

  // What landing on an enemy of that rank charges, before the combo's factor.
  float GetAttackCharge(EnemyRank rank) const;
  float GetSmashCharge(EnemyRank rank, SmashScale scale) const;  // 0 for what is no smash
};

// Ailments. The damage of a tick is percent of the full hit points.
class StatusModifiers : public Engine::Asset {
public:
  FIELDS(StatusModifiers, (float, PoisonDamage, 5), (float, PoisonDuration, 10), (float, PoisonReflectPerSeconds, 1),
         (float, BlazeDamage, 5), (float, BlazeDuration, 10), (float, BlazeReflectPerSeconds, 1), (std::int32_t, BlazeReleaseRequires, 3),
         (float, ParalysisDuration, 3), (float, FreezeDuration, 3), (std::int32_t, FreezeReleaseRequires, 1))
};

// Several buffs take turns in being shown, each for so long.
class StatusModifierEffectAdjuster : public Engine::Asset {
  FIELDS(StatusModifierEffectAdjuster, (float, changeEffectDuration))

public:
  float ChangeEffectDuration() const { return changeEffectDuration; }
};

}  // namespace Radez::QV::Battle::Adjusters
