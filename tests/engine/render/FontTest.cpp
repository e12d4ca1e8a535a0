/*
 * Checks the letters a Font finds and the sheet it paints them on, and then the distance picture
 * that a GlyphShape makes of overlapping strokes. Find returns a letter's measures and place on
 * the sheet, painting it first if it is new. The sheet is a texture in DrawResources, read back
 * through its own read function.
 */
#include "engine/render/Font.h"

#include <gtest/gtest.h>

#include "engine/data/Errors.h"
#include "engine/render/GlyphShape.h"

namespace Engine {
namespace {

TEST(Font, KnowsWhatItCanDrawAndShowsABoxForTheRest) {
  DrawResources resources;
  Font font(resources);
  struct Case {
    char32_t character;
    bool has;
    bool isEmpty;
  };
  // A space can be drawn but leaves nothing to see, so it is empty and still advances. A line
  // break and a character of the private use area have no picture of their own: Has denies them,
  // but Find returns a visible box.
  for (const Case& c : {Case{U'あ', true, false},
                        {U'勇', true, false},
                        {U'A', true, false},
                        {U' ', true, true},
                        {U'　', true, true},
                        {U'\n', false, false},
                        {U'\uE123', false, false}}) {
    EXPECT_EQ(font.Has(c.character), c.has) << static_cast<unsigned>(c.character);
    const Font::Glyph& glyph = font.Find(c.character);
    EXPECT_EQ(glyph.isEmpty, c.isEmpty) << static_cast<unsigned>(c.character);
    EXPECT_GT(glyph.advance, 0) << static_cast<unsigned>(c.character);
  }
  // All unknown characters share one box on the sheet instead of taking a place each.
  EXPECT_EQ(font.Find(U'\uE123').uvOrigin, font.Find(U'\uE124').uvOrigin);
  // Measures are in units of the letter size: a full-width letter advances by 1 and reaches a
  // little below the line at 0.
  EXPECT_FLOAT_EQ(font.Find(U'勇').advance, 1);
  EXPECT_GT(font.Find(U'勇').max.y, 0.7f);
  EXPECT_LT(font.Find(U'勇').min.y, 0);
  EXPECT_NEAR(font.LineHeight(), 1.1f, 0.05f);
}

TEST(Font, PaintsOnlyWhatIsNew) {
  DrawResources resources;
  Font font(resources);
  const TextureSource& sheet = *resources.Texture(font.Sheet());
  font.Find(U'勇');
  // read(true) gives the whole sheet from row 0, read(false) only the rows painted since the last
  // reading. So right after it there is nothing to give.
  const TextureSource::Rows all = sheet.read(true);
  EXPECT_EQ(all.first, 0);
  EXPECT_TRUE(sheet.read(false).pixels.empty());

  // The version must change when the sheet does, and must stand still when a known letter is
  // looked up again.
  const std::uint32_t version = resources.Version();
  font.Find(U'勇');
  EXPECT_EQ(resources.Version(), version);
  font.Find(U'者');
  EXPECT_NE(resources.Version(), version);
  const TextureSource::Rows more = sheet.read(false);
  EXPECT_FALSE(more.pixels.empty());
  // One new letter costs a strip of rows, far from the whole sheet.
  EXPECT_LT(more.pixels.size(), std::size_t(sheet.width) * 100);
}

TEST(Font, RefusesWhatIsNoFont) {
  DrawResources resources;
  EXPECT_THROW(Font(resources, "nowhere.ttf"), FileError);
  EXPECT_THROW(Font(resources, HOUSE_ROOT "/README.md"), FileError);
}

// Strokes of a letter may overlap; the lines inside are no edges, or they would show as seams.
TEST(GlyphShape, HasNoSeamWhereStrokesOverlap) {
  // A wide bar crossed by a tall one. With a reach of 4, a texel holds 128 on the edge and 127 / 4
  // more for each unit inside. The texel at (7, 10) has its middle 3.5 below the bar's upper edge,
  // which gives about 239; were the line at x = 8 an edge, it would be only 0.5 away and give
  // about 143.
  GlyphShape shape;
  shape.AddBox({{2, 6}, {18, 14}}, false);
  shape.AddBox({{8, 2}, {12, 18}}, false);
  std::vector<std::uint8_t> texels(20 * 20);
  shape.WriteDistances(texels.data(), 20, {0, 0}, {20, 20}, 4);
  // The shape counts y upwards, the texels are stored from the top row down.
  const auto at = [&](int x, int y) { return texels[(19 - y) * 20 + x]; };

  for (const auto& [x, y] : {std::pair(7, 10), {8, 10}, {10, 10}, {12, 10}}) EXPECT_GT(at(x, y), 220) << x << "," << y;
  for (const auto& [x, y] : {std::pair(2, 10), {17, 10}, {10, 2}})
    EXPECT_NEAR(at(x, y), 128 + 127 / 8, 2) << x << "," << y;  // half a texel inside
  for (const auto& [x, y] : {std::pair(1, 10), {18, 10}, {10, 1}}) EXPECT_NEAR(at(x, y), 128 - 127 / 8, 2) << x << "," << y;
  EXPECT_LE(at(2, 18), 1);  // far from all
}

}  // namespace
}  // namespace Engine
