/*
 * Turns rows of a time and several values into one curve for each column. ReadCurveRows checks the
 * rows and gives each curve its keys, all at the same times; SetSlopes then needs the complete
 * keys, because a slope depends on both neighbours.
 */
#include "engine/data/content/CurveRows.h"

#include <limits>

#include "engine/data/content/ContentValues.h"

namespace Engine {
namespace {

// Two keys at one time give 0 instead of a division by zero.
float SlopeBetween(const CurveKey& left, const CurveKey& right) {
  return right.time > left.time ? (right.value - left.value) / (right.time - left.time) : 0;
}

void SetSlopes(std::vector<CurveKey>& keys, std::string_view manner) {
  for (std::size_t index = 0; index < keys.size(); ++index) {
    CurveKey& key = keys[index];
    const float before = index > 0 ? SlopeBetween(keys[index - 1], key) : 0;
    const float after = index + 1 < keys.size() ? SlopeBetween(key, keys[index + 1]) : 0;
    // An infinite slope on the way out marks a key whose value holds until the next.
    if (manner == "steps") {
      key.outSlope = std::numeric_limits<float>::infinity();
    } else if (manner == "straight") {
      key.inSlope = before;
      key.outSlope = after;
    } else if (before * after > 0) {
      key.inSlope = key.outSlope = 2 * before * after / (before + after);
    }
  }
}

}  // namespace

void ReadCurveRows(std::vector<Curve>& curves, const ContentNode& node) {
  const std::string_view manner = node.keys.size() == 1 ? std::string_view(node.keys[0]) : "";
  if (manner != "smooth" && manner != "straight" && manner != "steps") node.Expected("rows that are smooth, straight or steps");
  const std::vector<ContentNode>& rows = node.items[0].items;
  if (rows.empty() || rows[0].items.size() < 2) node.Expected("rows of a time and its values");

  curves.assign(rows[0].items.size() - 1, Curve{.keys = {}});
  for (const ContentNode& row : rows) {
    if (row.items.size() != curves.size() + 1) row.Expected("as many values as in the first row");
    const auto time = ReadPlainValue<float>(row.items[0]);
    // The first curve can speak for all, since they share their times. Equal times pass, as a cut
    // needs them.
    if (!curves[0].keys.empty() && time < curves[0].keys.back().time) row.Refuse("rows stand in order of time");
    for (std::size_t index = 0; index < curves.size(); ++index)
      curves[index].keys.push_back({time, ReadPlainValue<float>(row.items[index + 1])});
  }
  for (Curve& curve : curves) SetSlopes(curve.keys, manner);
}

}  // namespace Engine
