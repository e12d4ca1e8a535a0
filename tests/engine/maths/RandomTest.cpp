#include "engine/maths/Random.h"

#include <gtest/gtest.h>

#include <regex>

#include "engine/maths/Vectors.h"

namespace Engine {
namespace {

TEST(Random, StaysWithinItsRangesAndReachesAllOfThem) {
  Random::Seed(7);
  std::set<int> drawn;
  vec3 farthest{};
  for (int i = 0; i < 2000; ++i) {
    drawn.insert(Random::Range(-1, 3));
    const float backwards = Random::Range(5.0f, 2.0f);
    EXPECT_TRUE(backwards >= 2 && backwards <= 5) << backwards;
    EXPECT_LE(glm::length(Random::InUnitCircle()), 1);
    const vec3 point = Random::InUnitSphere();
    EXPECT_LE(glm::length(point), 1);
    farthest = glm::max(farthest, glm::abs(point));
  }
  EXPECT_EQ(drawn, (std::set{-1, 0, 1, 2}));
  EXPECT_TRUE(farthest.x > 0.9f && farthest.y > 0.9f && farthest.z > 0.9f);
  EXPECT_EQ(Random::Range(4, 4), 4);
  EXPECT_EQ(Random::Range(4, -9), 4);
  EXPECT_GE(Random::Range(std::numeric_limits<int>::max() - 1, std::numeric_limits<int>::max()), std::numeric_limits<int>::max() - 1);
}

TEST(Random, RepeatsItselfAfterASeedButNeverAGuid) {
  Random::Seed(3);
  const float value = Random::Value();
  const std::string guid = Random::Guid();
  Random::Seed(3);
  EXPECT_EQ(Random::Value(), value);
  EXPECT_NE(Random::Guid(), guid);
  EXPECT_TRUE(std::regex_match(guid, std::regex("[0-9a-f]{8}-[0-9a-f]{4}-4[0-9a-f]{3}-[89ab][0-9a-f]{3}-[0-9a-f]{12}"))) << guid;
}

}  // namespace
}  // namespace Engine
