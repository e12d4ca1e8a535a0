/*
 * Checks curves through keys and easing functions at chosen points. A curve is evaluated between
 * its neighbouring keys by their slopes and holds the end values outside. The easing tests run
 * over all named forms for the common rules, then compare single values by stored number.
 */
#include "engine/maths/Curve.h"

#include <gtest/gtest.h>

#include "engine/maths/Ease.h"

namespace Engine {
namespace {

TEST(Curve, RunsThroughItsKeys) {
  constexpr float endless = std::numeric_limits<float>::infinity();
  // A key is time, value, slope before and slope after. Half-way between the last two keys the
  // values average 3 and the slopes add 2 * (4 + 4) / 8 = 2, which gives 5.
  const Curve hill{{{0, 1, 0, 0}, {2, 3, 0, 4}, {4, 3, -4, 0}}};
  // An endless slope holds the earlier value until the next key, whose own value counts from
  // exactly its time.
  const Curve steps{{{0, 5, 0, endless}, {1, 7, endless, 0}, {2, 9, endless, 0}}};
  const struct {
    const char* what;
    Curve curve;
    float time, value;
  } cases[] = {
      {"the straight line", {}, 0.3f, 0.3f},
      {"before", hill, -1, 1},
      {"flat at both ends: half-way in the middle", hill, 1, 2},
      {"at a key", hill, 2, 3},
      {"up and down again by its slopes", hill, 3, 5},
      {"behind", hill, 9, 3},
      {"before a step", steps, 0.99f, 5},
      {"on a step", steps, 1, 7},
      {"no keys", Curve{{}}, 1, 0},
  };
  for (const auto& [what, curve, time, value] : cases) EXPECT_NEAR(curve.Evaluate(time), value, 1e-5f) << what;
}

TEST(Ease, BeginsAtZeroAndEndsAtOneInEveryForm) {
  for (const EnumName& ease : EnumNamesOf(Ease{})) {
    const auto kind = static_cast<Ease>(ease.Value);
    EXPECT_EQ(Evaluate(kind, 0, 3), 0) << ease.Name;
    EXPECT_EQ(Evaluate(kind, 3, 3), 1) << ease.Name;
    // A duration of zero counts as finished rather than dividing by zero.
    EXPECT_EQ(Evaluate(kind, 0, 0), 1) << ease.Name;
    EXPECT_NEAR(Evaluate(kind, 0.003, 3), 0, 0.05) << ease.Name;
    EXPECT_NEAR(Evaluate(kind, 2.997, 3), 1, 0.05) << ease.Name;
  }
}

// The numbers are fixed because they are stored. An unknown one such as 99 gives the same value as
// 0, here 1 - 0.75 * 0.75 = 0.4375, and number 1 runs on past the end: 1.5 at 1.5.
TEST(Ease, FollowsTheUsualEquationsByItsStoredNumber) {
  const struct {
    int number;
    double time, value;
  } cases[] = {
      {0, 0.25, 0.4375},    {1, 0.25, 0.25},        {1, 1.5, 1.5},        {2, 0.5, 0.292893},   {5, 0.25, 0.0625},
      {6, 0.25, 0.4375},    {7, 0.25, 0.125},       {9, 0.5, 0.875},      {11, 0.5, 0.0625},    {16, 0.25, 0.5 / 32},
      {17, 0.5, 0.03125},   {21, 0.5, 0.866025},    {23, 0.5, -0.015625}, {24, 0.15, 1.353553}, {26, 0.5, -0.0876975},
      {27, 0.5, 1.0876975}, {28, 0.25, -0.0996818}, {30, 0.5, 0.765625},  {99, 0.25, 0.4375},
  };
  for (const auto& [number, time, value] : cases) EXPECT_NEAR(Evaluate(static_cast<Ease>(number), time, 1), value, 1e-5) << number;
}

}  // namespace
}  // namespace Engine
