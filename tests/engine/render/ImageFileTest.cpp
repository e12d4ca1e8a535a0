#include "engine/render/ImageFile.h"

#include <gtest/gtest.h>

namespace Engine {
namespace {

Bytes FromHex(std::string_view hex) {
  Bytes bytes;
  for (std::size_t i = 0; i + 1 < hex.size(); i += 2) bytes.push_back(std::byte(std::stoi(std::string(hex.substr(i, 2)), nullptr, 16)));
  return bytes;
}

TEST(ImageFile, GivesBackThePixelsOfAPng) {
  const Pixels pixels{2, 1, {255, 0, 0, 255, 1, 2, 3, 0}};
  const Bytes file = EncodePng(pixels);
  EXPECT_EQ(ImageSize(file), glm::ivec2(2, 1));
  const std::optional<Pixels> read = DecodeImage(file);
  ASSERT_TRUE(read);
  EXPECT_EQ(read->bytes, pixels.bytes);
}

TEST(ImageFile, ReadsJpeg) {
  const Bytes file = FromHex(
      "ffd8ffe000104a46494600010100000100010000ffdb0043000302020302020303030304030304050805050404050a070706080c0a0c0c0b0a0b0b0d0e12100d"
      "0e110e0b0b1016101113141515150c0f171816141812141514ffdb00430103040405040509050509140d0b0d1414141414141414141414141414141414141414"
      "141414141414141414141414141414141414141414141414141414141414ffc00011080004000803011100021101031101ffc400140001000000000000000000"
      "00000000000004ffc40014100100000000000000000000000000000000ffc4001501010100000000000000000000000000000708ffc400141101000000000000"
      "00000000000000000000ffda000c03010002110311003f00203d483fffd9");
  EXPECT_EQ(ImageSize(file), glm::ivec2(8, 4));
  const std::optional<Pixels> read = DecodeImage(file);
  ASSERT_TRUE(read);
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
  EXPECT_EQ(ImageSize(wide), glm::ivec2(MostPixelsASide + 1, 1));
  EXPECT_FALSE(DecodeImage(wide));
}

}  // namespace
}  // namespace Engine
