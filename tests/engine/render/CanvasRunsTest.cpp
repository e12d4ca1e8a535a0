/*
 * Checks how CanvasRuns sorts the quads of a canvas into as few runs of one texture as it can
 * without changing what lies over what. The fixture adds quads one by one to a Picture::Quads, and
 * Build hands them to CanvasRuns and spells the result: one letter for each quad, a space between
 * runs.
 */
#include "engine/render/window/CanvasRuns.h"

#include <gtest/gtest.h>

namespace Engine {
namespace {

// Each letter is a picture in a texture of its own; the runs come back as words.
struct CanvasRunsTest : testing::Test {
  void Add(char texture, const Rect& area) {
    // Add hands out the four corners of the new quad to be filled in here. The running number goes
    // into the colour, so a quad can be recognised after sorting.
    const std::span<Picture::Vertex> quad = canvas.Add({.texture = static_cast<TextureId>(texture)}, 1);
    const std::array corners{area.min, vec2(area.min.x, area.max.y), area.max, vec2(area.max.x, area.min.y)};
    for (int i = 0; i < 4; ++i) quad[i] = {.position = vec3(corners[i], 0), .colour = added};
    ++added;
  }
  std::string Build() {
    runs.Build(canvas);
    std::string text;
    for (const Picture::Batch& run : runs.Runs())
      text += std::string(text.empty() ? 0 : 1, ' ') + std::string(run.count, static_cast<char>(run.texture));
    return text;
  }

  Picture::Quads canvas;
  CanvasRuns runs;
  PackedColour added = 0;
};

// The cells are 100 apart and 90 high, so none touches the next and like quads may be drawn
// together. Within a cell plate, icon and text overlap, so the runs must keep that order.
TEST_F(CanvasRunsTest, PutsTheCellsOfAListTogether) {
  for (int i = 0; i < 4; ++i) {
    const float y = i * 100 - 200;
    Add('p', {{-300, y}, {300, y + 90}});
    Add('i', {{-290, y + 10}, {-220, y + 80}});
    Add('t', {{-200, y + 10}, {200, y + 80}});
  }
  EXPECT_EQ(Build(), "pppp iiii tttt");
  std::vector<PackedColour> order;
  // Four corners make a quad, so one colour of each four names it. Plates had the numbers 0, 3, 6
  // and 9: within a run the order of adding stays.
  for (std::size_t i = 0; i < runs.Vertices().size(); i += 4) order.push_back(runs.Vertices()[i].colour);
  EXPECT_EQ(order, (std::vector<PackedColour>{0, 3, 6, 9, 1, 4, 7, 10, 2, 5, 8, 11}));
}

TEST_F(CanvasRunsTest, KeepsTheOrderOfWhatOverlaps) {
  struct Case {
    std::string_view what, runs;
    std::vector<std::pair<char, Rect>> areas;
  };
  // "partly" overlaps "here" between 40 and 50 but ends at 90, short of "away" at 100. That is why
  // the second a may pass b in one case and not in the other.
  const Rect here{{0, 0}, {50, 50}}, partly{{40, 40}, {90, 90}}, away{{100, 0}, {150, 50}};
  // The two outer areas do not meet each other, yet beyond the screen the order is expected to
  // stay as it was added.
  const Rect outside{{5000, 0}, {5050, 50}}, fartherOutside{{6000, 0}, {6050, 50}}, everywhere{{-360, -640}, {360, 640}};
  for (const Case& c :
       {Case{"over each other", "a b a", {{'a', here}, {'b', here}, {'a', partly}}},
        {"beside each other", "aa b", {{'a', here}, {'b', away}, {'a', partly}}},
        {"room in an earlier run", "aa bb a c", {{'a', here}, {'b', here}, {'a', partly}, {'c', here}, {'a', away}, {'b', away}}},
        {"a veil between", "a v a", {{'a', here}, {'v', everywhere}, {'a', away}}},
        {"beyond the screen", "a b a", {{'a', here}, {'b', outside}, {'a', fartherOutside}}}}) {
    canvas.Clear();
    for (const auto& [texture, area] : c.areas) Add(texture, area);
    EXPECT_EQ(Build(), c.runs) << c.what;
  }
}

}  // namespace
}  // namespace Engine
