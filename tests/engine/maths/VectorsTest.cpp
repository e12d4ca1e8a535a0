#include "engine/maths/Vectors.h"

#include <gtest/gtest.h>

#include "engine/maths/Rect.h"

namespace Engine {
namespace {

constexpr float endless = std::numeric_limits<float>::infinity();

testing::AssertionResult Near(vec3 a, vec3 b, float distance = 1e-5f) {
  if (glm::length(a - b) <= distance) return testing::AssertionSuccess();
  return testing::AssertionFailure() << ToText(a) << " is not " << ToText(b) << " but " << glm::length(a - b) << " away";
}

TEST(Rotations, FollowTheAxesOfTheWorld) {
  EXPECT_TRUE(Near(FromEuler(0, 90, 0) * Axis::Forward, Axis::Right)) << "a positive yaw turns right";
  EXPECT_TRUE(Near(FromEuler(30, 0, 0) * Axis::Forward, {0, -0.5f, std::sqrt(0.75f)})) << "a positive pitch looks down";
  EXPECT_TRUE(Near(FromEuler(0, 90, 90) * Axis::Right, Axis::Up)) << "roll acts before yaw";
}

TEST(Rotations, GiveBackTheAnglesTheyWereMadeOf) {
  for (int pitch = -90; pitch <= 90; pitch += 15) {
    for (int yaw = 0; yaw < 360; yaw += 45) {
      for (int roll = 0; roll < 360; roll += 45) {
        const quat rotation = FromEuler(pitch, yaw, roll);
        const vec3 angles = ToEuler(rotation);
        const auto what = testing::Message() << pitch << " " << yaw << " " << roll << " gives " << ToText(angles);
        EXPECT_LT(Angle(FromEuler(angles), rotation), 0.01f) << what;
        for (int i = 0; i < 3; ++i) EXPECT_TRUE(angles[i] >= 0 && angles[i] < 360) << what;
        EXPECT_NEAR(DeltaAngle(angles.x, pitch), 0, 0.01f) << what;
        if (std::abs(pitch) == 90) {
          EXPECT_EQ(angles.z, 0) << what;
        } else {
          EXPECT_NEAR(DeltaAngle(angles.y, yaw), 0, 0.01f) << what;
          EXPECT_NEAR(DeltaAngle(angles.z, roll), 0, 0.01f) << what;
        }
      }
    }
  }
}

TEST(Rotations, LookWhereTheyAreTold) {
  const vec3 forward = Normalized(vec3(1, -2, 3));
  const quat look = LookRotation(forward * 20.0f);
  EXPECT_TRUE(Near(look * Axis::Forward, forward));
  EXPECT_NEAR((look * Axis::Right).y, 0, 1e-6f);
  EXPECT_GT((look * Axis::Up).y, 0);
  EXPECT_EQ(LookRotation({}), quat{});
  for (vec3 alongUp : {Axis::Up, -Axis::Up}) EXPECT_TRUE(Near(LookRotation(alongUp) * Axis::Forward, alongUp));
  EXPECT_TRUE(Near(TurnBetween({0, 2, 0}, {0, 0, -3}) * Axis::Up, -Axis::Forward));
  EXPECT_EQ(TurnBetween({}, Axis::Up), quat{});
  EXPECT_EQ(TurnAbout({}, 90), quat{});
}

TEST(Rotations, TurnTheShorterWayAndNeverTooFar) {
  const quat from = FromEuler(0, 350, 0), to = FromEuler(0, 30, 0);
  EXPECT_NEAR(ToEuler(Slerp(from, to, 0.75f)).y, 20, 0.01f);
  EXPECT_NEAR(Angle(Slerp(from, to, 7), to), 0, 0.01f);
  EXPECT_NEAR(ToEuler(RotateTowards(from, to, 15)).y, 5, 0.01f);
  EXPECT_EQ(RotateTowards(from, to, 41), to);
  EXPECT_EQ(RotateTowards(to, to, 0), to);
}

TEST(Vectors, KeepTheirRulesAtTheEdges) {
  EXPECT_EQ(Normalized(vec3(0.9e-5f, 0, 0)), vec3{});
  EXPECT_TRUE(Near(Normalized(vec3(0, 2e-5f, 0)), Axis::Up));
  EXPECT_TRUE(Same(vec3(1), vec3(1.000005f)));
  EXPECT_FALSE(Same(vec3(1), vec3(1.00001f)));
  EXPECT_TRUE(Approximately(100000, 100000.05f));
  EXPECT_FALSE(Approximately(0, 1e-30f));

  EXPECT_TRUE(Near(Project({3, 4, 5}, {0, 9, 0}), {0, 4, 0}));
  EXPECT_TRUE(Near(ProjectOnPlane({3, 4, 5}, {0, 9, 0}), {3, 0, 5}));
  EXPECT_EQ(ProjectOnPlane({3, 4, 5}, {}), vec3(3, 4, 5));
  EXPECT_TRUE(Near(Reflect({1, -1, 0}, Axis::Up), {1, 1, 0}));
  EXPECT_TRUE(Near(ClampLength(vec3(3, 0, 4), 2), {1.2f, 0, 1.6f}));
  EXPECT_EQ(ClampLength(vec3{}, 0), vec3{});

  EXPECT_NEAR(Angle(Axis::Up, {1e-12f, 1e-12f, 0}), 45, 1e-4f);
  EXPECT_EQ(Angle(Axis::Up, -Axis::Up), 180);
  EXPECT_EQ(Angle(Axis::Up, vec3{}), 0);
  EXPECT_EQ(ToText(vec3(1, 2.25f, -3)), "(1.0, 2.2, -3.0)");

  const Rect rect = Rect::Sized({1, 2}, {3, 4});
  EXPECT_TRUE(rect.Contains({1, 2}));
  EXPECT_FALSE(rect.Contains({4, 3}));
}

TEST(Vectors, TakeTheShorterWayRoundTheCircle) {
  const struct {
    float from, to, delta;
  } cases[] = {{350, 10, 20}, {10, 350, -20}, {0, 180, 180}, {180, 0, 180}, {0, 540, 180}, {-30, 725, 35}};
  for (const auto& [from, to, delta] : cases) EXPECT_EQ(DeltaAngle(from, to), delta) << from << " to " << to;
}

TEST(SmoothDamp, ArrivesInItsTimeWithoutGoingBeyond) {
  float value = 0, velocity = 0;
  for (int frame = 0; frame < 30; ++frame) {
    const float next = SmoothDamp(value, 10, velocity, 0.3f, endless, 1 / 30.0f);
    EXPECT_GE(next, value);
    EXPECT_LE(next, 10);
    value = next;
  }
  EXPECT_NEAR(value, 10, 0.1f);

  // The first steps by the formula: w = 4, x = 0.4, e = 1 / 1.49184.
  velocity = 0;
  EXPECT_NEAR(SmoothDamp(0, 10, velocity, 0.5f, endless, 0.1f), 10 - 14 / 1.49184, 1e-4);
  EXPECT_NEAR(velocity, 16 / 1.49184, 1e-4);
  velocity = 0;
  EXPECT_NEAR(SmoothDamp(0, 10, velocity, 0.5f, 4, 0.1f), 2 - 2.8 / 1.49184, 1e-4) << "no faster than 4 a second";
}

TEST(SmoothDamp, StaysSoundAtTheEdges) {
  vec3 velocity(1, 2, 3);
  EXPECT_EQ(SmoothDamp(vec3(1), vec3(5), velocity, 0.3f, endless, 0), vec3(1));
  EXPECT_EQ(velocity, vec3(1, 2, 3)) << "a frame without time changes nothing";
  velocity = vec3(0, 1000, 0);
  EXPECT_EQ(SmoothDamp(vec3(0), vec3(0, 1, 0), velocity, 0.3f, endless, 0.1f), vec3(0, 1, 0));
  EXPECT_EQ(velocity, vec3{});
  EXPECT_EQ(SmoothDamp(vec3(0), vec3(0), velocity, 0, 0, 0.1f), vec3(0));

  float turning = 0;
  EXPECT_GT(SmoothDampAngle(350, 10, turning, 0.1f, endless, 0.1f), 355);
}

}  // namespace
}  // namespace Engine
