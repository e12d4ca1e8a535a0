/*
 * Computes how stats, experience and gold costs grow with the level. GrowthStage picks its columns
 * for a Stat and hands them to EnhanceCurve for levels or to a cubic for awakening, while
 * LevelCurve turns experience into levels. Most steps are rounded to float one by one and the
 * result depends on each rounding, so they must not be joined or reordered.
 */
#include "protocol/tables/Growth.h"

#include <cmath>

#include "engine/maths/Rounding.h"
#include "protocol/tables/EnhanceCurve.h"

namespace Radez::QV::Protocol {
namespace {

struct StatColumns {
  std::uint32_t GrowthStage::*min;
  std::uint32_t GrowthStage::*max;
  std::uint32_t GrowthStage::*awake;
};
// Indexed by the number of Stat, so the rows must follow that enum from 0 on; a Stat without a row
// would make ColumnsOf read past the end.
constexpr StatColumns statColumns[] = {
    {&GrowthStage::MinAttack, &GrowthStage::MaxAttack, &GrowthStage::AwakeAttack},
    {&GrowthStage::MinDefense, &GrowthStage::MaxDefense, &GrowthStage::AwakeDefense},
    {&GrowthStage::MinBlast, &GrowthStage::MaxBlast, &GrowthStage::AwakeBlast},
    {&GrowthStage::MinSmash, &GrowthStage::MaxSmash, &GrowthStage::AwakeSmash},
    {&GrowthStage::MinHp, &GrowthStage::MaxHp, &GrowthStage::AwakeHp},
};
const StatColumns& ColumnsOf(Stat stat) { return statColumns[static_cast<std::size_t>(stat)]; }

std::int32_t Whole(float value) { return Engine::RoundEven<std::int32_t>(static_cast<double>(value)); }

}  // namespace

// Lays a line, power * slope + base, through both ends. With 100 at level 1, 200 at level 11 and
// coefficient 1, span and slope are 10 and base is 200 - 110 = 90, so level 6 gives 150.
EnhanceCurve::EnhanceCurve(std::uint32_t paramMax, std::uint32_t paramMin, std::uint32_t maxLevel, std::uint32_t minLevel,
                           float coefficient)
    : paramMax(paramMax), paramMin(paramMin), minLevel(minLevel), coefficient(coefficient) {
  const float last = std::pow(static_cast<float>(maxLevel), coefficient);
  const float first = std::pow(static_cast<float>(minLevel), coefficient);
  const float span = last - first;
  // Equal levels or a coefficient of 0 leave no span to divide by; OnLevel then picks one of the
  // two ends.
  isStep = span == 0;
  if (isStep) return;

  // Widened before subtracting, since a maximum below the minimum would wrap around in unsigned
  // arithmetic.
  const auto growth = static_cast<float>(std::int64_t{paramMax} - std::int64_t{paramMin});
  slope = growth / span;
  const float whole = last * slope;
  base = static_cast<float>(paramMax) - whole;
}

EnhanceCurve EnhanceCurve::Of(const GrowthStage& stage, Stat stat, std::uint16_t maxLevel) {
  const StatColumns& columns = ColumnsOf(stat);
  return {stage.*columns.max, stage.*columns.min, maxLevel, 1, stage.EnhanceCurveCoefficient};
}

float EnhanceCurve::PowerOf(std::int32_t level, float coefficient) { return std::pow(static_cast<float>(level), coefficient); }

// The power must come from PowerOf with this level and this curve's coefficient: a step looks at
// the level alone, a sloped curve at the power alone.
std::int32_t EnhanceCurve::OnLevel(std::int32_t level, float power) const {
  if (isStep) return Whole(static_cast<float>(level <= static_cast<std::int64_t>(minLevel) ? paramMin : paramMax));
  const float grown = power * slope;
  return Whole(grown + base);
}

std::int32_t GrowupCalculationUtility::CalculateEnhanceParameter(std::uint32_t paramMax, std::uint32_t paramMin, std::uint32_t maxLevel,
                                                                 std::uint32_t minLevel, std::int32_t currentLevel, float coefficient) {
  return EnhanceCurve(paramMax, paramMin, maxLevel, minLevel, coefficient).OnLevel(currentLevel);
}

// With t = level - parameterN this is t^3 + 100 t^2 + 10000 parameterC t + parameterD; t is
// negative below parameterN.
float GrowupCalculationUtility::CalculateAwakeningGrowingConfficient(std::int32_t level, float parameterC, std::uint16_t parameterN,
                                                                     float parameterD) {
  const double t = static_cast<double>(level) - parameterN;  // whole, and so are its powers
  const float c = parameterC * 10000.0f;
  const float linear = c * static_cast<float>(t);
  const float cube = static_cast<float>(t * t * t) * AwakeningCalcParameterA;
  const float square = static_cast<float>(t * t) * AwakeningCalcParameterB;
  const float bent = cube + square;
  const float sum = linear + bent;
  return sum + parameterD;
}

// Scales maxValue by the share of the cubic's rise that is reached. Subtracting its value at level
// 0 lets the share start at 0. With parameterC and parameterN 0, maxValue 100 and maxLevel 10,
// level 5 gives 2625 / 11000, about 0.239, hence 24.
std::int32_t GrowupCalculationUtility::CalculateAwakeningParameter(std::uint32_t maxValue, std::int32_t maxLevel, std::int32_t currentLevel,
                                                                   float parameterC, std::uint16_t parameterN) {
  if (currentLevel == 0) return 0;
  const float start = CalculateAwakeningGrowingConfficient(0, parameterC, parameterN, 0);
  const float current = CalculateAwakeningGrowingConfficient(currentLevel, parameterC, parameterN, 0) - start;
  const float last = CalculateAwakeningGrowingConfficient(maxLevel, parameterC, parameterN, 0) - start;
  // A maxLevel of 0 ends here, as last is then start minus itself.
  if (last == 0) return 0;
  const float ratio = current / last;
  return Whole(static_cast<float>(maxValue) * ratio);
}

std::int32_t GrowthStage::OnLevel(Stat stat, std::int32_t level, std::uint16_t maxLevel) const {
  return EnhanceCurve::Of(*this, stat, maxLevel).OnLevel(level);
}
std::int32_t GrowthStage::OnAwakening(Stat stat, std::int32_t awakening) const {
  return GrowupCalculationUtility::CalculateAwakeningParameter(this->*ColumnsOf(stat).awake, MaxAwakeningLevel, awakening,
                                                               AwakeningCalcParameterC, AwakeningCalcParameterN);
}

std::int32_t LevelCurve::StackExpOnLevel(std::int32_t level) const {
  // What passes this test and the next has a MaxLevel of at least 3, so the division by all - 1
  // below never meets 0.
  if (level >= MaxLevel) return static_cast<std::int32_t>(std::min<std::uint32_t>(TotalExp, INT32_MAX));
  if (level < 2) return 0;
  // A straight line, above which the early levels are lifted.
  const float all = MaxLevel;
  // With MaxLevel 8, TotalExp 700 and CurveCoefficient 0.5, level 4 gets a lift of 1.25 over 300
  // on the line and so starts at 375.
  float lift = static_cast<float>(MaxLevel - level) / all;
  lift = CurveCoefficient * lift;
  lift = lift + 1.0f;
  float line = static_cast<float>(TotalExp) / (all - 1.0f);
  line = static_cast<float>(level - 1) * line;
  return Engine::Floor<std::int32_t>(lift * line);
}

std::int32_t LevelCurve::RequiredExpToNextLevel(std::int32_t level) const { return StackExpOnLevel(level + 1) - StackExpOnLevel(level); }

// Climbs one threshold at a time; meeting one exactly already gives the new level. With MaxLevel
// 8, TotalExp 700 and CurveCoefficient 0.5, level 4 and 150 make 525 in total, past the 475 of
// level 5 but short of the 562 of level 6: level 5 with 50 left.
LevelAndExp LevelCurve::Reached(std::int32_t level, std::int32_t exp) const {
  std::int32_t start = StackExpOnLevel(level);
  const std::int64_t total = std::int64_t{start} + exp;
  for (;;) {
    const std::int32_t next = StackExpOnLevel(level + 1);
    if (next > total) return {level, static_cast<std::int32_t>(total - start)};
    start = next;
    if (++level >= MaxLevel) return {MaxLevel, 0};
  }
}

// Level 10, 4 materials, exponent 0.5, LevelCostPerMaterial 100 and RarityCost 500 give 100 * (10
// * 2) + 500 = 2500. Without materials nothing is due, not even RarityCost.
std::int64_t GrowthCost::GoldFor(std::uint16_t level, std::int64_t materials) const {
  if (materials <= 0) return 0;
  const float weight = std::pow(static_cast<float>(materials), MaterialAmountExponent);
  const float levels = static_cast<float>(level) * weight;
  const float gold = static_cast<float>(LevelCostPerMaterial) * levels;
  // The cap leaves room for RarityCost, so the addition cannot overflow.
  return std::min(Engine::Floor<std::int64_t>(gold), INT64_MAX - RarityCost) + RarityCost;
}

// Rounds down after adding: 25 with 50 percent is 37.5 and gives 37.
std::uint32_t ExpWithBonus(std::uint32_t exp, float percent) {
  const auto plain = static_cast<float>(exp);
  float bonus = plain * percent;
  bonus = bonus / 100.0f;
  return Engine::Floor<std::uint32_t>(plain + bonus);
}

}  // namespace Radez::QV::Protocol
