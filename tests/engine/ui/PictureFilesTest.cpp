/*
 * Checks that a picture in the resources folder loads by its path without an ending, both as a
 * texture and as a sprite, and that a YAML file can describe a sprite with a border over the same
 * texture.
 */
#include <gtest/gtest.h>

#include "engine/data/content/BuiltIn.h"
#include "engine/render/ImageFile.h"
#include "engine/ui/Sprite.h"
#include "tests/support/ContentFolder.h"

namespace Engine {
namespace {

TEST(PictureFiles, AreTexturesAndSprites) {
  ContentFolder folder;
  const Bytes png = EncodePng({2, 1, {255, 0, 0, 255, 0, 0, 0, 0}});
  folder.Write("resources/Icons/gold.png", AsText(png));
  folder.Write("resources/Icons/framed.yaml", "type: Sprite\ntexture: Icons/gold\nborder: [1, 0, 0, 0]");
  folder.Write("resources/Icons/broken.png", "no picture");
  const Ref<Sprite> sprite = BuiltIn::Load<Sprite>("Icons/gold"), framed = BuiltIn::Load<Sprite>("Icons/framed");
  EXPECT_EQ(sprite->Size(), vec2(2, 1));
  EXPECT_EQ(framed->Border(), vec4(1, 0, 0, 0));
  // Both ways must lead to the same texture object, not to two equal ones.
  EXPECT_EQ(framed->Texture(), BuiltIn::Load<Texture>("Icons/gold"));
  EXPECT_EQ(framed->Texture()->EncodePng(), png);
  EXPECT_THROW(BuiltIn::Load<Sprite>("Icons/broken"), FormatError);
}

}  // namespace
}  // namespace Engine
