/*
 * Pins the generator to exact numbers, both the raw sequence and the ranges made from it, so that
 * any change in how draws are used up shows here.
 */
#include "game/foundation/maths/MersenneTwister.h"

#include <gtest/gtest.h>

namespace Radez::QV {
namespace {

TEST(MersenneTwister, GivesThePublishedNumbers) {
  MersenneTwister random(5489);
  EXPECT_EQ(random.Random(), 3499211612u);
  EXPECT_EQ(random.Random(), 581869302u);
  random.seed_mt(1);
  EXPECT_EQ(random.Random(), 1791095845u);
  // Only the lower 32 bits of the seed count, so this equals seed 1.
  MersenneTwister sameLowerHalf(0xABCD'0000'0000'0001);
  EXPECT_EQ(sameLowerHalf.Random(), 1791095845u);
}

// Stored results: other versions of the game draw beside this one.
TEST(MersenneTwister, DrawsTheSameInEveryVersionOfTheGame) {
  MersenneTwister random(1);  // 1791095845, 4282876139, 3093770124, 4005303368
  // Equal limits use up no number: the next call still gets 1791095845, whose last digit 5 makes
  // 105.
  EXPECT_EQ(random.Range(5, 5), 5);
  EXPECT_EQ(random.Range(100, 110), 105);
  EXPECT_EQ(random.Range(10, 0), 10 - 9);
  EXPECT_EQ(random.Next(7), 3093770124 % 7);
  EXPECT_EQ(random.Random01(), static_cast<float>(4005303368 % 8388608) * 1.1920930376e-07f);
  for (int i = 0; i < 100; ++i) {
    // The first limit can be drawn and the second cannot, in either direction.
    EXPECT_EQ(random.Range(3, 4), 3);
    EXPECT_EQ(random.Range(4, 3), 4);
  }
}

}  // namespace
}  // namespace Radez::QV
