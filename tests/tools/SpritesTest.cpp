/*
 * Makes sprite sheets from small YAML drawings and checks both the pictures and the decision which
 * of them to draw again. The fixture writes a theme, a set of marks, a package and a text sheet;
 * its Pack plans the sprites, makes them and finishes the folder, and the tests load the results
 * as resources or compare their bytes. The last test needs none of this and draws straight on a
 * tiny canvas.
 */
#include "tools/Sprites.h"

#include <gtest/gtest.h>

#include "engine/core/NameId.h"
#include "engine/data/content/BuiltIn.h"
#include "engine/data/content/Content.h"
#include "engine/ui/Sprite.h"
#include "tests/support/TemporaryFolders.h"
#include "tools/drawing/Drawing.h"

namespace Radez::QV::Tools {
namespace {

class SpritesTest : public testing::Test {
protected:
  SpritesTest() {
    Engine::WriteFile(content / "theme.yaml", "colours: {moon: '#f6f1ff'}");
    // The marks have the numbers 1 and 7, with a gap between them, so a search by position instead
    // of by number would be noticed.
    Engine::WriteFile(content / "sprites/Marks.yaml",
                      "type: MarkSets\nsets:\n  - {name: Two, marks: [{no: 1, colour: '#ff0000'}, {no: 7, colour: '#0000ff'}]}");
    Engine::WriteFile(content / "sprites/Frames.yaml",
                      "type: SpriteDrawings\nsize: [8, 8]\nmarks: Two\nlayers: [{fill: [mark], margin: 0, round: 0}]");
    Engine::WriteFile(content / "sprites/TextSheet.yaml",
                      "type: TextSheetDrawings\nsize: [8, 8]\nrows: [{name: star_, marks: Two, layers: [{fill: [moon]}]}]");
    Open();
  }
  void Open() const { Engine::Content::Open({content, packed}); }
  // Builds a new output folder object on each call, so whatever it knows of an earlier packing
  // must come from the disk. Planning comes before Make, and the count is read after Finish.
  std::size_t Pack(const std::string& version = "1") const {
    OutputFolder output(packed, version);
    BundleBuild bundles(output, content);
    PlanSprites(output, bundles, content);
    output.Make();
    output.Finish();
    return output.MadeCount();
  }

  Engine::TemporaryFolders folders;
  const Path content = Engine::Folders::Data() / "content", packed = Engine::Folders::Data() / "packed";
};

TEST_F(SpritesTest, PackagesAndTextSheetAreResources) {
  Pack();
  const auto package = Engine::BuiltIn::Load<Engine::SpritePackage>("SpritePackages/Frames");
  ASSERT_TRUE(package);
  EXPECT_EQ(package->PackageHash(), Engine::NameId("Frames"));
  EXPECT_FALSE(package->Find(2));
  const Engine::Ref<Engine::Sprite> sprite = package->Find(7);
  ASSERT_TRUE(sprite);
  EXPECT_EQ(sprite->Size(), Engine::vec2(8));

  // Its area shows the picture of that very number.
  const auto pixels = Engine::DecodeImage(sprite->Texture()->EncodePng());
  const Engine::vec2 middle = sprite->Area().Centre();
  // Areas count y from the bottom, while the decoded rows run from the top, hence height minus y;
  // each pixel takes 4 bytes. In a sheet of 16 by 8, a middle at (12, 4) gives 4 * (4 * 16 + 12) =
  // 304.
  const auto at =
      std::size_t{4} * (static_cast<std::size_t>(pixels->height - middle.y) * pixels->width + static_cast<std::size_t>(middle.x));
  EXPECT_EQ(std::vector(pixels->bytes.begin() + at, pixels->bytes.begin() + at + 4), (std::vector<std::uint8_t>{0, 0, 255, 255}));

  EXPECT_TRUE(Engine::TextSheet::Main()->Find("star_7"));
}

TEST_F(SpritesTest, OnlyWhatChangedIsMadeAgain) {
  const auto read = [&] { return Engine::ReadFile(packed / "resources/SpritePackages/Frames.png"); };
  // Two are made: the package and the text sheet. Another version makes both again below, although
  // the bytes come out the same.
  EXPECT_EQ(Pack(), 2u);
  const Bytes first = read();
  EXPECT_EQ(Pack(), 0u);
  EXPECT_EQ(Pack("another program"), 2u);
  EXPECT_EQ(read(), first);

  Engine::WriteFile(content / "sprites/Frames.yaml", "type: SpriteDrawings\nsize: [8, 8]\nmarks: Two\nlayers: [{fill: [moon]}]");
  // The text sheet's drawing is untouched, so one picture is made and not two.
  EXPECT_EQ(Pack("another program"), 1u);
  EXPECT_NE(read(), first);
  Engine::DeleteIfThere(packed / "resources/SpritePackages/Frames.png");
  EXPECT_EQ(Pack("another program"), 1u) << "somebody deleted it";
  Engine::DeleteIfThere(content / "sprites/Frames.yaml");
  // With its drawing gone there is nothing to make, but the picture of the earlier packing must be
  // cleared away.
  EXPECT_EQ(Pack("another program"), 0u);
  EXPECT_FALSE(std::filesystem::exists(packed / "resources/SpritePackages/Frames.png"));

  Engine::WriteFile(content / "sprites/Bad.yaml", "type: SpriteDrawings\nmarks: Two\nlayers: [{shape: nothing}]");
  EXPECT_THROW(Pack(), Engine::DataError);
}

TEST(Drawing, APictureWhoseLowerEdgeMeetsAPixelGivesItsLastRow) {
  Drawing drawing(2, 2);
  drawing.Place({1, 1, {10, 20, 30, 255}}, {0, 0}, {1, 1});
  const Engine::Pixels drawn = drawing.Finish();
  // The picture stands at height 0, which is the canvas's last row. With 2 pixels of 4 bytes to a
  // row, that row starts at byte 8.
  EXPECT_THAT(std::vector(drawn.bytes.begin() + 8, drawn.bytes.begin() + 12), testing::ElementsAre(10, 20, 30, 255));
}

}  // namespace
}  // namespace Radez::QV::Tools
