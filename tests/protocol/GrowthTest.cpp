#include "protocol/tables/Growth.h"

#include <gtest/gtest.h>

#include "protocol/tables/Heroes.h"

namespace Radez::QV::Protocol {
namespace {

using Numbers = std::vector<std::int64_t>;

// The value of a function at each of some levels.
template <class F>
Numbers At(std::initializer_list<std::int32_t> levels, F function) {
  Numbers values;
  for (const std::int32_t level : levels) values.push_back(function(level));
  return values;
}

// Worked by hand. They also catch a compiler that merges operations or keeps them in a higher precision.
TEST(Growth, StatsFollowTheCurveOfTheirLevels) {
  struct Case {
    std::uint32_t min, max, last;
    float coefficient;
    std::initializer_list<std::int32_t> levels;
    Numbers stats;
  };
  const Case cases[] = {
      {100, 1000, 50, 1.0f, {1, 2, 25, 49, 50}, {100, 118, 541, 982, 1000}},
      {100, 1000, 50, 2.0f, {1, 2, 25, 49, 50}, {100, 101, 325, 964, 1000}},
      {100, 1000, 50, 0.5f, {1, 2, 25, 49, 50}, {100, 161, 693, 989, 1000}},
      {100, 1000, 50, 1.0f, {0, 60}, {82, 1184}},  // beyond both ends
      {1000, 5000, 80, 1.2f, {1, 40, 80}, {1000, 2729, 5000}},
      {2, 3, 3, 1.0f, {2}, {2}},  // halves go to the even neighbour
      {3, 4, 3, 1.0f, {2}, {4}},
      {100, 10, 10, 1.0f, {1, 2, 10}, {100, 90, 10}},  // some stats fall
      {7, 9, 1, 1.0f, {0, 1, 2}, {7, 7, 9}},           // a curve of one level
      {7, 9, 50, 0.0f, {1, 25}, {7, 9}},
      {0, 4'000'000'000, 2, 1.0f, {2}, {INT32_MAX}},
  };
  for (const Case& one : cases) {
    const auto stat = [&](std::int32_t level) {
      return GrowupCalculationUtility::CalculateEnhanceParameter(one.max, one.min, one.last, 1, level, one.coefficient);
    };
    EXPECT_EQ(At(one.levels, stat), one.stats) << one.min << " to " << one.max << ", coefficient " << one.coefficient;
  }
}

TEST(Growth, AwakeningAddsMoreWithEachLevel) {
  struct Case {
    std::uint32_t all;
    std::int32_t last;
    float c;
    std::uint16_t n;
    std::initializer_list<std::int32_t> levels;
    Numbers bonuses;
  };
  const Case cases[] = {
      {500, 5, 0.0f, 0, {0, 1, 2, 3, 4, 5, 6}, {0, 19, 78, 177, 317, 500, 727}},
      {500, 5, 0.01f, 1, {0, 1, 2, 3, 4, 5}, {0, 0, 49, 147, 297, 500}},
      {300, 10, 0.05f, 0, {0, 1, 2, 3, 4, 5, 6, 7, 8, 9, 10}, {0, 11, 26, 46, 69, 96, 128, 164, 205, 250, 300}},
      {500, 0, 0.0f, 0, {0, 1}, {0, 0}},
  };
  for (const Case& one : cases) {
    const auto bonus = [&](std::int32_t level) {
      return GrowupCalculationUtility::CalculateAwakeningParameter(one.all, one.last, level, one.c, one.n);
    };
    EXPECT_EQ(At(one.levels, bonus), one.bonuses) << one.all << " at " << one.last;
  }
  EXPECT_EQ(GrowupCalculationUtility::CalculateAwakeningGrowingConfficient(3, 0.01f, 1, 0), 608.0f);
  EXPECT_EQ(GrowupCalculationUtility::CalculateAwakeningGrowingConfficient(0, 0.01f, 1, 0), -1.0f);
  EXPECT_EQ(GrowupCalculationUtility::CalculateAwakeningGrowingConfficient(5, 0, 0, 7.5f), 2632.5f);
}

TEST(Growth, LevelsTakeTheExperienceOfTheirCurve) {
  const LevelCurve curve{.MaxLevel = 10, .TotalExp = 900, .CurveCoefficient = 0.5f};
  const auto stacked = [](std::initializer_list<std::int32_t> levels, const LevelCurve& curve) {
    return At(levels, [&](std::int32_t level) { return curve.StackExpOnLevel(level); });
  };
  EXPECT_EQ(stacked({-3, 0, 1, 2, 3, 4, 5, 6, 7, 8, 9, 10, 11}, curve),
            (Numbers{0, 0, 0, 140, 270, 390, 500, 600, 690, 770, 839, 900, 900}));
  EXPECT_EQ(At({1, 8, 9, 10}, [&](std::int32_t level) { return curve.RequiredExpToNextLevel(level); }), (Numbers{140, 69, 61, 0}));
  EXPECT_EQ(stacked({1, 2, 3}, {.MaxLevel = 3, .TotalExp = 100, .CurveCoefficient = 1}), (Numbers{0, 66, 100}));
  EXPECT_EQ(stacked({0, 1, 2}, {.MaxLevel = 1, .TotalExp = 50}), (Numbers{0, 50, 50}));

  EXPECT_EQ(curve.Reached(3, 250), (LevelAndExp{5, 20}));
  EXPECT_EQ(curve.Reached(3, 0), (LevelAndExp{3, 0}));
  EXPECT_EQ(curve.Reached(9, 60), (LevelAndExp{9, 60}));
  EXPECT_EQ(curve.Reached(9, 61), (LevelAndExp{10, 0}));
  EXPECT_EQ(curve.Reached(1, INT32_MAX), (LevelAndExp{10, 0}));
  EXPECT_EQ(curve.Reached(12, 5), (LevelAndExp{10, 0}));
}

TEST(Growth, EnhancingCostsGoldByLevelAndMaterials) {
  struct Case {
    std::uint32_t perMaterial, fixed;
    float exponent;
    std::uint16_t level;
    std::int64_t materials, gold;
  };
  for (const Case& one : {Case{10, 500, 1.0f, 20, 3, 1100}, Case{7, 0, 0.5f, 10, 4, 140}, Case{10, 100, 1.5f, 3, 2, 184},
                          Case{10, 500, 1.0f, 20, 0, 0}, Case{100, 500, 0.5f, 10, 4, 2500}, Case{100, 500, 1.5f, 10, 3, 5696},
                          Case{1024, 1, 1.0f, 16, 1 << 20, (1ll << 34) + 1}, Case{10, 500, 9.0f, 20, 1 << 20, INT64_MAX}}) {
    const GrowthCost cost{.LevelCostPerMaterial = one.perMaterial, .RarityCost = one.fixed, .MaterialAmountExponent = one.exponent};
    EXPECT_EQ(cost.GoldFor(one.level, one.materials), one.gold);
  }
}

TEST(Growth, MaterialsGiveMoreToTheHeroesThatTheySuit) {
  const Hero red{.ElementType = 1}, plain{.ElementType = 6};
  const HeroEnhancementItem forRed{.ElementType = 1, .Exp = 15}, forAll{.ElementType = 6, .Exp = 100};
  EXPECT_EQ(forRed.ExpFor(red), 22u);
  EXPECT_EQ(forRed.ExpFor(plain), 15u);
  EXPECT_EQ(forAll.ExpFor(red), 150u);
  EXPECT_EQ(forAll.ExpFor(plain), 150u);
}

}  // namespace
}  // namespace Radez::QV::Protocol
