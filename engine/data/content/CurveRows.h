#pragma once
// Curves that run side by side, like the three of a position, may be written as rows: a time, and a value for each of them.
//
//   curves: {smooth: [[0, 0, 1, -7], [1.2, 0, 1, -3]]}     # sets out and arrives gently, and never overshoots a row
//   curves: {straight: [[0, 0], [0.5, 1]]}
//   curves: {steps: [[0, 0], [0.8, 1]]}                    # a value holds until the next
//
// Two rows at one time are a cut.
#include "engine/data/content/ContentNode.h"
#include "engine/maths/Curve.h"

namespace Engine {

// Raises a ContentMistake.
void ReadCurveRows(std::vector<Curve>& curves, const ContentNode& node);

}  // namespace Engine
