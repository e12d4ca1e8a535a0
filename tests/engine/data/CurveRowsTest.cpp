/*
 * Checks how rows of a time and its values become curves, one curve for each value column, and how
 * the manner named before the rows decides what lies between them.
 */
#include "engine/data/content/CurveRows.h"

#include <gtest/gtest.h>

namespace Engine {
namespace {

std::vector<Curve> CurvesOfRows(const std::string& yaml) {
  std::vector<Curve> curves;
  ReadCurveRows(curves, ParseContent(yaml, "clip"));
  return curves;
}

TEST(CurveRows, EachMannerLeadsThroughItsRows) {
  const std::string rows = ": [[0, 0, 7], [1, 4, 7], [2, 4, 7], [2, -1, 7], [4, 1, 7]]";
  struct Case {
    const char* manner;
    // Traced at 0.25 between 0 and 4: straight gives 1, steps holds 0, smooth gives 4 * (3 *
    // 0.0625 - 2 * 0.015625) = 0.625. Two rows at time 2 make a cut from 4 to -1, so 1.9 still
    // sees 4 and 2.5 starts from -1.
    float early, held, afterCut;
  } const cases[] = {{"straight", 1, 4, -0.5f}, {"steps", 0, 4, -1}, {"smooth", 0.625f, 4, -0.6875f}};
  for (const Case& each : cases) {
    const std::vector<Curve> curves = CurvesOfRows(each.manner + rows);
    EXPECT_FLOAT_EQ(curves.at(0).Evaluate(0.25f), each.early) << each.manner;
    EXPECT_FLOAT_EQ(curves[0].Evaluate(1.9f), each.held) << each.manner;
    EXPECT_FLOAT_EQ(curves[0].Evaluate(2.5f), each.afterCut) << each.manner;
    EXPECT_FLOAT_EQ(curves.at(1).Evaluate(3), 7) << each.manner;
  }
  // An unknown manner, no rows, rows of unequal length and times that run backwards are refused.
  for (const char* wrong : {"wavy: [[0, 1]]", "steps: []", "steps: [[0, 1], [1, 1, 2]]", "steps: [[1, 0], [0, 1]]"})
    EXPECT_THROW(CurvesOfRows(wrong), ContentMistake) << wrong;
}

}  // namespace
}  // namespace Engine
