/*
 * Checks that NameId is the CRC-32 of a name read as a signed number, 3136068276 - 2^32 =
 * -1158899020, and that sumOfZero, whose checksum is 0, gets 1.
 */
#include "engine/core/NameId.h"

#include <gtest/gtest.h>

namespace Engine {
namespace {

TEST(NameId, IsTheChecksumOfTheName) {
  static_assert(Crc32("ToastFrames") == 3136068276u);
  static_assert(NameId("ToastFrames") == -1158899020);
  static_assert(NameId("") == 0);
  constexpr std::string_view sumOfZero = "\x9D\x0A\xD9m";
  static_assert(Crc32(sumOfZero) == 0);
  static_assert(NameId(sumOfZero) == 1);
  EXPECT_EQ(Crc32("123456789"), 0xCBF43926u);
}

}  // namespace
}  // namespace Engine
