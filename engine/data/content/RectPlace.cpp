/*
 * Changes anchors, position and size of a rectangle to fit the edges and lengths that content
 * gives. Change checks the keys, then applies anchors and pivot, and lets ChangeAxis work out each
 * axis from them, so that order must stay. An axis for which nothing is written is left alone.
 */
#include "engine/data/content/RectPlace.h"

#include "engine/data/content/ContentNode.h"
#include "engine/data/content/ContentValues.h"

namespace Engine {
namespace {

struct AxisKeys {
  const char *low, *high, *length, *middle;
};
constexpr AxisKeys axes[] = {{"left", "right", "width", "x"}, {"bottom", "top", "height", "y"}};
constexpr std::string_view otherKeys[] = {"size", "pivot", "anchorMin", "anchorMax"};

bool IsKnown(const std::string& key) {
  const auto isOfAxis = [&](const AxisKeys& axis) {
    return key == axis.low || key == axis.high || key == axis.length || key == axis.middle;
  };
  return std::ranges::any_of(axes, isOfAxis) || std::ranges::find(otherKeys, key) != std::end(otherKeys);
}

void ChangeAxis(RectPlace& place, int axis, std::optional<float> length, const ContentNode& written) {
  const AxisKeys& keys = axes[axis];
  const auto number = [&](const char* key) {
    const ContentNode* node = written.Find(key);
    return node ? std::optional(ReadPlainValue<float>(*node)) : std::nullopt;
  };
  const std::optional<float> low = number(keys.low), high = number(keys.high), middle = number(keys.middle);
  // The axis's own length wins over its share of \"size\".
  if (const auto own = number(keys.length)) length = own;
  if (!low && !high && !middle && !length) return;
  if ((low && high && length) || (middle && (low || high)))
    written.Refuse("a rectangle has too many of " + std::string(keys.low) + ", " + keys.high + ", " + keys.length + " and " + keys.middle);

  float &min = place.anchorMin[axis], &max = place.anchorMax[axis], &position = place.anchoredPosition[axis], &size = place.sizeDelta[axis];
  const float pivot = place.pivot[axis];
  // Must be taken before the anchors change, since min and max are references into the place.
  const bool wasStretched = min != max;
  if (!length && !middle && (wasStretched || (low && high))) {
    // A gap that is not written is worked out from the present place, so one edge can move alone.
    // With left and right at 16 and the pivot at 0.5, the size becomes -32 and the position 0.
    const float lowGap = low.value_or(position - pivot * size), highGap = high.value_or(-position - (1 - pivot) * size);
    if (!wasStretched) min = 0, max = 1;
    size = -lowGap - highGap;
    position = lowGap + pivot * size;
    return;
  }
  // Between stretched anchors the size is a difference from the parent's, so it can't serve as a
  // length.
  if (!length && wasStretched) written.Refuse("a rectangle lacks its " + std::string(keys.length));
  const float newSize = length.value_or(size);
  const bool isAnchored = !wasStretched && (written.Find("anchorMin") || written.Find("anchorMax"));
  if (low) {
    min = max = 0;
    // The position leads to the pivot, not the edge: left 10 and width 100 with the pivot at 0.5
    // give 60.
    position = *low + pivot * newSize;
  } else if (high) {
    min = max = 1;
    position = -*high - (1 - pivot) * newSize;
  } else if (middle || wasStretched || isAnchored) {
    // Anchors written along with it stay, and the middle is then measured from them instead of
    // from the parent's centre.
    if (!isAnchored) min = max = 0.5f;
    position = middle.value_or(0) + (pivot - 0.5f) * newSize;
  } else {
    // With the anchor at 0, the pivot at 0.5 and a width going from 100 to 200, the position moves
    // by 50 and the left edge stays.
    position += (pivot - min) * (newSize - size);  // grows away from the edge that it keeps to
  }
  size = newSize;
}

}  // namespace

void RectPlace::Change(const ContentNode& written) {
  // All but the pivot goes back to the defaults, with anchors from 0 to 1.
  if (written.Says("fill")) {
    *this = RectPlace{.pivot = pivot};
    return;
  }
  if (!written.IsMap()) written.Expected("fill, or edges and sizes of a rectangle");
  for (std::size_t index = 0; index < written.keys.size(); ++index)
    if (!IsKnown(written.keys[index])) written.items[index].Refuse("a rectangle has no " + written.keys[index]);

  if (const ContentNode* node = written.Find("anchorMin")) anchorMin = ReadPlainValue<vec2>(*node);
  if (const ContentNode* node = written.Find("anchorMax")) anchorMax = ReadPlainValue<vec2>(*node);
  if (const ContentNode* node = written.Find("pivot")) {
    // The rectangle stays where it is.
    const vec2 newPivot = ReadPlainValue<vec2>(*node);
    // Needs the old pivot, so it comes before the assignment. From 0.5 to 0 at a width of 100, the
    // position moves by -50.
    anchoredPosition += (newPivot - pivot) * sizeDelta;
    pivot = newPivot;
  }
  std::optional<vec2> both;
  if (const ContentNode* node = written.Find("size")) both = ReadPlainValue<vec2>(*node);
  for (int axis = 0; axis < 2; ++axis) ChangeAxis(*this, axis, both ? std::optional((*both)[axis]) : std::nullopt, written);
}

}  // namespace Engine
