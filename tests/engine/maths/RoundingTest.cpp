#include "engine/maths/Rounding.h"

#include <gtest/gtest.h>

namespace Engine {
namespace {

TEST(Rounding, FollowsTheRuleInTheName) {
  const struct {
    float x;
    int even, floor, ceil, truncated;
  } cases[] = {
      {2.5f, 2, 2, 3, 2},      {3.5f, 4, 3, 4, 3},        {-2.5f, -2, -3, -2, -2},
      {-1.5f, -2, -2, -1, -1}, {0.49999997f, 0, 0, 1, 0}, {-7, -7, -7, -7, -7},
  };
  for (const auto& [x, even, floor, ceil, truncated] : cases) {
    EXPECT_EQ(RoundEven<int>(x), even) << x;
    EXPECT_EQ(Floor<int>(x), floor) << x;
    EXPECT_EQ(Ceil<int>(x), ceil) << x;
    EXPECT_EQ(Truncate<int>(x), truncated) << x;
  }
  EXPECT_EQ(RoundAway(0.125, 2), 0.13);
  EXPECT_EQ(RoundAway(-2.5), -3);
  EXPECT_EQ(RoundAway(1e300, 15), 1e300);
}

TEST(Rounding, StopsAtTheEndsOfTheRange) {
  constexpr float endless = std::numeric_limits<float>::infinity();
  EXPECT_EQ(RoundEven<int>(2147483648.0f), 2147483647);
  EXPECT_EQ(Floor<int>(-endless), std::numeric_limits<int>::min());
  EXPECT_EQ(Truncate<std::int64_t>(9223372036854775807.0), std::numeric_limits<std::int64_t>::max());
  EXPECT_EQ(Truncate<std::uint8_t>(-3.0), 0);
  EXPECT_EQ(Ceil<std::uint8_t>(254.5), 255);
  EXPECT_EQ(RoundEven<int>(std::nanf("")), 0);
  EXPECT_EQ(RoundAway(std::nan("")), 0);

  EXPECT_EQ(Narrow<std::uint16_t>(65535), 65535);
  EXPECT_THROW(Narrow<std::uint16_t>(70000), std::range_error);
  EXPECT_THROW(Narrow<std::uint64_t>(-1), std::range_error);
}

}  // namespace
}  // namespace Engine
