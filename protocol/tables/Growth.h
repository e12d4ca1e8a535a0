#pragma once
// What heroes and equipment grow by. Game and servers come to the same numbers, to the bit: in single precision, one operation a line.
#include "protocol/tables/Kinds.h"
#include "protocol/tables/Table.h"

namespace Radez::QV::Protocol {

struct GrowupCalculationUtility {
  static constexpr float AwakeningCalcParameterA = 1;
  static constexpr float AwakeningCalcParameterB = 100;

  // A stat between its first and its last level: a straight line over the level to the power of the coefficient, also beyond both ends.
  static std::int32_t CalculateEnhanceParameter(std::uint32_t paramMax, std::uint32_t paramMin, std::uint32_t maxLevel,
                                                std::uint32_t minLevel, std::int32_t currentLevel, float coefficient);
  // What awakening adds: nothing at level 0, all at the last.
  static std::int32_t CalculateAwakeningParameter(std::uint32_t maxValue, std::int32_t maxLevel, std::int32_t currentLevel,
                                                  float parameterC, std::uint16_t parameterN);
  static float CalculateAwakeningGrowingConfficient(std::int32_t level, float parameterC, std::uint16_t parameterN, float parameterD);
};

// A stage of a hero or a piece of equipment.
struct GrowthStage {
  FIELDS(GrowthStage, (std::string, Name), (std::uint8_t, EvolutionLevel), (std::uint32_t, MinHp), (std::uint32_t, MaxHp),
         (std::uint32_t, MinAttack), (std::uint32_t, MaxAttack), (std::uint32_t, MinDefense), (std::uint32_t, MaxDefense),
         (std::uint32_t, MinBlast), (std::uint32_t, MaxBlast), (std::uint32_t, MinSmash), (std::uint32_t, MaxSmash),
         (float, MinCriticalRate), (float, MaxCriticalRate), (float, MinCriticalDamage), (float, MaxCriticalDamage),
         (std::uint32_t, GoldCost), (std::uint16_t, MaxAwakeningLevel), (std::uint32_t, AwakeHp), (std::uint32_t, AwakeAttack),
         (std::uint32_t, AwakeDefense), (std::uint32_t, AwakeBlast), (std::uint32_t, AwakeSmash), (std::uint8_t, EnhanceType),
         (std::uint8_t, AwakeningType), (float, EnhanceCurveCoefficient), (float, AwakeningCalcParameterC), (float, AwakeCriticalRate),
         (float, AwakeCriticalDamage), (float, AwakeCooltimeReduction), (float, MaxBlastDurability), (float, MinBlastDurability),
         (float, AwakeBlastDurability), (float, MaxBlastResist), (float, MinBlastResist), (float, AwakeBlastResist),
         (float, MaxSmashResist), (float, MinSmashResist), (float, AwakeSmashResist), (float, RotateSpeed), (float, AttackSpeed),
         (float, DamageFactor), (float, BlastFactor), (float, SmashFactor), (float, MaxCooltimeOnAttack), (float, MinCooltimeOnAttack),
         (float, AwakeCooltimeOnAttack), (std::uint16_t, AwakeningCalcParameterN))

  // The last level is that of the stage's curve.
  std::int32_t OnLevel(Stat stat, std::int32_t level, std::uint16_t maxLevel) const;
  std::int32_t OnAwakening(Stat stat, std::int32_t awakening) const;
};

struct LevelAndExp {
  std::int32_t Level, Exp;
  friend bool operator==(LevelAndExp, LevelAndExp) = default;
};

// The experience that levels take.
struct LevelCurve {
  FIELDS(LevelCurve, (std::uint16_t, Id), (std::uint16_t, MaxLevel), (std::uint32_t, TotalExp), (float, CurveCoefficient))

  std::int32_t StackExpOnLevel(std::int32_t level) const;  // from level 1 to the start of this one
  std::int32_t RequiredExpToNextLevel(std::int32_t level) const;
  // Where experience leads that is counted from the start of a level. What would go beyond the last level is lost.
  LevelAndExp Reached(std::int32_t level, std::int32_t exp) const;
};

// The gold that enhancing takes.
struct GrowthCost {
  FIELDS(GrowthCost, (std::uint8_t, Id), (std::uint8_t, Rarity), (std::uint32_t, LevelCostPerMaterial), (std::uint32_t, RarityCost),
         (float, MaterialAmountExponent))

  std::int64_t GoldFor(std::uint16_t level, std::int64_t materials) const;
};

// What one unit of a material gives to those that it suits.
std::uint32_t ExpWithBonus(std::uint32_t exp, float percent);

}  // namespace Radez::QV::Protocol
