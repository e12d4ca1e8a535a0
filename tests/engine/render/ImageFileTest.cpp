/*
 * Checks that pictures come through encoding and decoding unharmed, and that unusable bytes give
 * an empty result instead of a picture.
 */
#include "engine/render/ImageFile.h"

#include <gtest/gtest.h>

#include "tests/support/SmallJpeg.h"

namespace Engine {
namespace {

TEST(ImageFile, GivesBackThePixelsOfAPng) {
  // The second pixel is fully clear but has a colour. It must come back as 1, 2, 3 and not be
  // blackened by its alpha.
  const Pixels pixels{2, 1, {255, 0, 0, 255, 1, 2, 3, 0}};
  const Bytes file = EncodePng(pixels);
  EXPECT_EQ(ImageSize(file), glm::ivec2(2, 1));
  const std::optional<Pixels> read = DecodeImage(file);
  ASSERT_TRUE(read);
  EXPECT_EQ(read->bytes, pixels.bytes);
}

TEST(ImageFile, ReadsJpeg) {
  const Bytes file = SmallJpeg();
  EXPECT_EQ(ImageSize(file), glm::ivec2(8, 4));
  const std::optional<Pixels> read = DecodeImage(file);
  ASSERT_TRUE(read);
  // JPEG loses a little, so the colours may be off by 4. It has no alpha, so that is filled with
  // 255.
  EXPECT_NEAR(read->bytes[0], 200, 4);
  EXPECT_NEAR(read->bytes[1], 100, 4);
  EXPECT_NEAR(read->bytes[2], 50, 4);
  EXPECT_EQ(read->bytes[3], 255);
}

// Pictures come from the web too.
TEST(ImageFile, RefusesBrokenAndHugePictures) {
  const Bytes whole = EncodePng({64, 64, std::vector<std::uint8_t>(64 * 64 * 4, 7)});
  EXPECT_FALSE(DecodeImage({}));
  EXPECT_FALSE(DecodeImage(AsBytes("<html>not found</html>")));
  EXPECT_FALSE(DecodeImage(std::span(whole).first(whole.size() / 2)));

  // One pixel too wide; only the header is looked at.
  Bytes wide = EncodePng({MostPixelsASide + 1, 1, std::vector<std::uint8_t>((MostPixelsASide + 1) * 4)});
  // The size can still be asked for; only decoding keeps to the limit.
  EXPECT_EQ(ImageSize(wide), glm::ivec2(MostPixelsASide + 1, 1));
  EXPECT_FALSE(DecodeImage(wide));
}

}  // namespace
}  // namespace Engine
