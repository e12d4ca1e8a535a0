/*
 * Checks that colours are read from six or eight hex digits with an optional #, and that anything
 * else gives nothing.
 */
#include "engine/maths/Colour.h"

#include <gtest/gtest.h>

namespace Engine {
namespace {

TEST(Colour, ReadsHexText) {
  EXPECT_EQ(Colour::FromHex("#ff0000"), Colour::Red);
  // The alpha 33 is 51 of 255, which is 0.2.
  EXPECT_EQ(Colour::FromHex("00FF0033"), Colour::Green.WithAlpha(0.2f));
  EXPECT_EQ(Colour::FromHex("#a079d0")->ToHex(), "A079D0FF");
  for (const char* bad : {"", "#", "#fff", "#ff00000", "#ff00zz", "-ff0000", "##ff0000", "#ff0000 "})
    EXPECT_FALSE(Colour::FromHex(bad)) << bad;
}

}  // namespace
}  // namespace Engine
