/*
 * Checks how a short YAML description of edges, sizes and offsets becomes anchors, pivot and size
 * of a rectangle. In400x200 works the stored values out to corners in a fixed parent, so the tests
 * compare visible places as well as anchors. The second test applies its changes one after another
 * to the same place, so each row there builds on the rows before it.
 */
#include "engine/data/content/RectPlace.h"

#include <gtest/gtest.h>

#include "engine/data/content/ContentNode.h"
#include "engine/maths/Rect.h"

namespace Engine {
namespace {

// Where the rectangle lies in a parent of 400 x 200, from its lower left corner.
Rect In400x200(const RectPlace& place) {
  // With both anchors at 0.5, sizeDelta (100, 50), pivot 0.5 and no offset, low is (200, 100) and
  // the result runs from (150, 75) to (250, 125).
  const vec2 parent(400, 200), low = place.anchorMin * parent, size = place.anchorMax * parent - low + place.sizeDelta;
  return Rect::Sized(low + place.pivot * (place.anchorMax * parent - low) + place.anchoredPosition - place.pivot * size, size);
}

TEST(RectPlace, IsWrittenByEdgesAndSizes) {
  struct Case {
    const char* yaml;
    Rect rect;
    vec2 anchorMin, anchorMax;
  };
  // Edges count inwards from their anchors: top 24 and height 96 give y from 200 - 24 - 96 = 80 to
  // 176. An axis that is not mentioned fills the parent. The offset y goes from centre to centre
  // whatever the pivot: -10 with height 20 gives 80 to 100.
  const Case cases[] = {
      {"fill", {{0, 0}, {400, 200}}, {0, 0}, {1, 1}},
      {"{top: 24, height: 96}", {{0, 80}, {400, 176}}, {0, 1}, {1, 1}},
      {"{left: 16, right: 8, bottom: 4}", {{16, 4}, {392, 200}}, {0, 0}, {1, 1}},
      {"{left: 16, width: 100, y: -10, height: 20, pivot: [0, 1]}", {{16, 80}, {116, 100}}, {0, 0.5f}, {0, 0.5f}},
      {"{size: [100, 50]}", {{150, 75}, {250, 125}}, {0.5f, 0.5f}, {0.5f, 0.5f}},
      {"{right: 10, bottom: 10, size: 40}", {{350, 10}, {390, 50}}, {1, 0}, {1, 0}},
      {"{anchorMin: [0.5, 0], left: 8}", {{208, 0}, {400, 200}}, {0.5f, 0}, {1, 1}},
      {"{anchorMin: 0.25, anchorMax: 0.25, size: 20}", {{90, 40}, {110, 60}}, {0.25f, 0.25f}, {0.25f, 0.25f}},
  };
  for (const Case& each : cases) {
    RectPlace place;
    place.Change(ParseContent(each.yaml, ""));
    EXPECT_EQ(In400x200(place), each.rect) << each.yaml << ToText(In400x200(place).min) << ToText(In400x200(place).max);
    EXPECT_EQ(place.anchorMin, each.anchorMin) << each.yaml;
    EXPECT_EQ(place.anchorMax, each.anchorMax) << each.yaml;
  }
}

TEST(RectPlace, AChangeLeavesTheRest) {
  RectPlace place;
  place.Change(ParseContent("{left: 10, width: 100, top: 20, height: 30}", ""));
  // A new edge replaces the opposite one when a size is set: right 0 keeps the width of 50 and
  // gives 350 to 400. Without a size both edges hold, so the last row moves only the left one.
  const std::pair<const char*, Rect> changes[] = {
      {"{width: 50}", {{10, 150}, {60, 180}}},  {"{pivot: [1, 0]}", {{10, 150}, {60, 180}}},
      {"{right: 0}", {{350, 150}, {400, 180}}}, {"{height: 40}", {{350, 140}, {400, 180}}},
      {"{y: 0}", {{350, 80}, {400, 120}}},      {"{left: 0, right: 0}", {{0, 80}, {400, 120}}},
      {"{left: 5}", {{5, 80}, {400, 120}}},
  };
  for (const auto& [yaml, rect] : changes) {
    place.Change(ParseContent(yaml, ""));
    EXPECT_EQ(In400x200(place), rect) << yaml << ToText(In400x200(place).min) << ToText(In400x200(place).max);
  }
  // The place is now stretched between left and right and has no width, so x alone is refused,
  // whereas y was accepted above while a height was set.
  for (const char* yaml : {"middle", "{left: 1, right: 1, width: 3}", "{x: 1, left: 1}", "{x: 0}", "{colour: 1}"})
    EXPECT_THROW(place.Change(ParseContent(yaml, "")), ContentMistake) << yaml;
}

}  // namespace
}  // namespace Engine
