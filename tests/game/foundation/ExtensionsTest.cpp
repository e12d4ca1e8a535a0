/*
 * Checks the small helpers for lists, numbers and texts, mostly at their edges: ties, empty lists,
 * swapped limits and a size or divisor of zero.
 */
#include "game/foundation/Extensions.h"

#include <gtest/gtest.h>

namespace Radez::QV::ExtensionMethods {
namespace {

TEST(Lists, GiveTheirLargestAndSmallestElement) {
  using Entry = std::pair<int, char>;
  const std::vector<Entry> list = {{3, 'a'}, {7, 'b'}, {7, 'c'}, {1, 'd'}, {1, 'e'}};
  // Of equal keys the first one wins: 'b' and 'c' share 7, 'd' and 'e' share 1.
  EXPECT_EQ(MaxBy(list, &Entry::first).second, 'b');
  EXPECT_EQ(MinBy(list, &Entry::first).second, 'd');
  EXPECT_THROW(MaxBy(std::vector<int>(), std::identity()), std::invalid_argument);
  EXPECT_EQ(IndexOf(list, [](const Entry& each) { return each.first == 7; }), 1);
  EXPECT_EQ(IndexOf(list, [](const Entry&) { return false; }), -1);
  EXPECT_EQ(IndexesOf(list, [](const Entry& each) { return each.first == 7; }), (std::vector{1, 2}));
}

TEST(Lists, AreCutIntoRows) {
  const auto lengths = [](std::size_t count) {
    const std::vector<int> list(count);
    std::string text;
    // Each digit is the length of one row, so 5 elements in rows of 2 read "221".
    for (const auto& slice : BufferSlice(list, 2)) text += std::to_string(slice.size());
    return text;
  };
  EXPECT_EQ(lengths(5), "221");
  EXPECT_EQ(lengths(4), "22");
  // An empty list still gives one row, which is empty.
  EXPECT_EQ(lengths(0), "0");
  EXPECT_THROW(BufferSlice(std::vector{1}, 0), std::invalid_argument);
}

TEST(Numbers, KeepTheirLimits) {
  EXPECT_TRUE(Between(5, 1, 5));
  EXPECT_FALSE(Between(0, 1, 5));
  EXPECT_EQ(Clamp(-3, 0, 5), 0);
  // The limits may come in either order.
  EXPECT_EQ(Clamp(3, 5, 0), 0);
  EXPECT_EQ(PercentOf(1, 3), 33.333332f);
  EXPECT_THROW(RateOf(0, 0), std::invalid_argument);
}

TEST(Texts, BeginOrEndWithOneAnother) {
  // Only the shorter length is compared, so either text may be the beginning of the other.
  EXPECT_TRUE(FastStartsWith("ab", "abc"));
  EXPECT_TRUE(FastStartsWith("abc", "ab"));
  EXPECT_FALSE(FastStartsWith("abd", "abc"));
  EXPECT_TRUE(FastEndsWith("bc", "abc"));
}

}  // namespace
}  // namespace Radez::QV::ExtensionMethods
