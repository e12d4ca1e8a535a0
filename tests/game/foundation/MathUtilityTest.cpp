/*
 * Checks the geometry, projectile, polynomial, random and comparison helpers against values that
 * can be worked out by hand. The helpers are called directly with plain numbers, and only the box
 * test needs a scene object, for its position and rotation. Many cases sit on a border, such as
 * parallel lines, equal speeds, zero lengths and points on an edge, because a formula there
 * divides by zero or picks a side.
 */
#include "game/foundation/maths/MathUtility.h"

#include <gtest/gtest.h>

#include "engine/core/SceneObject.h"
#include "game/foundation/maths/CollisionUtility.h"
#include "game/foundation/maths/ConditionUtility.h"

namespace Radez::QV {
namespace {

using Engine::Same;
using Engine::vec2;
using Engine::vec3;

constexpr vec3 up{0, 1, 0}, forward{0, 0, 1}, right{1, 0, 0};

TEST(MathUtility, TurnsWithinItsLimits) {
  // The part along the plane's normal is dropped first: right + up becomes right, which is 90
  // degrees from forward. Swapping the two sides turns the sign, as the next line shows.
  EXPECT_NEAR(MathUtility::AngleOnPlane(forward, right + up, up), 90, 1e-3);
  EXPECT_NEAR(MathUtility::AngleOnPlane(right, forward, up), -90, 1e-3);
  const vec3 turned = MathUtility::ClampDirection(right, forward, up, 30, 10);
  EXPECT_NEAR(MathUtility::AngleOnPlane(forward, turned, up), 30, 1e-3);
  // This direction is about 5.7 degrees off forward, inside both limits, and must come back
  // unchanged.
  const vec3 near = Engine::Normalized(vec3(0.1f, 0, 1));
  EXPECT_TRUE(Same(MathUtility::ClampDirection(near, forward, up, 30, 10), near));
}

TEST(MathUtility, FindsWhenAProjectileMeetsItsTarget) {
  struct Case {
    vec3 Target, Velocity;
    std::optional<float> Time;
  };
  // The projectile flies at 5 and the target is 10 away, so the time is 10 / (5 - z): 10 / 5 = 2,
  // 10 / 2 = 5, 10 / 10 = 1. At a z of 5 or 6 the gap never closes. Equal speeds need their own
  // care, since the squared term of the usual equation vanishes there.
  const Case cases[] = {
      {{0, 0, 10}, {0, 0, 0}, 2},             // stands
      {{0, 0, 10}, {0, 0, 3}, 5},             // flees slowly
      {{0, 0, 10}, {0, 0, 6}, std::nullopt},  // flees faster
      {{0, 0, 10}, {0, 0, -5}, 1},            // comes as fast
      {{0, 0, 10}, {0, 0, 5}, std::nullopt},  // flees as fast
      {{0, 0, 0}, {0, 0, 0}, 0},              // is hit already
  };
  for (const Case& one : cases) {
    const auto time = MathUtility::GetProjectileHitTime(vec3(0), one.Target, one.Velocity, 5);
    EXPECT_EQ(time.has_value(), one.Time.has_value()) << one.Velocity.z;
    if (time && one.Time) EXPECT_NEAR(*time, *one.Time, 1e-4);
  }
}

TEST(MathUtility, ThrowsInAParabola) {
  // The squared term is half the gravity, -4.9. To cover (1, 0, 0) in a time of 1 the linear term
  // must make up for it, which gives (1, 4.9, 0).
  const PolynomialV3 flight = MathUtility::GetParabola({0, 1, 0}, {1, 1, 0}, 1, {0, -9.8f, 0});
  EXPECT_TRUE(Same(flight.Evaluate(0), {0, 1, 0}));
  EXPECT_TRUE(Same(flight.Evaluate(1), {1, 1, 0}));
  EXPECT_EQ(flight.ToString(), "(0.0, -4.9, 0.0)x^2 + (1.0, 4.9, 0.0)x + (0.0, 1.0, 0.0)");
  // A flight time of 0 would divide by zero, yet the curve must already be at its target at 0.01.
  EXPECT_TRUE(Same(MathUtility::GetParabola({0, 0, 0}, {1, 0, 0}, 0, vec3(0)).Evaluate(0.01f), {1, 0, 0}));

  // Exponents may be negative. Adding the sum to itself doubles its terms while they are being
  // read, so at 4 the result is 2 * 4^-1 = 0.5 once the fifth power is removed.
  PolynomialV3 sum = PolynomialV3().Add(-1, right).Add(5, up);
  sum.Add(sum).Remove(5);
  EXPECT_EQ(sum.Evaluate(4), vec3(0.5f, 0, 0));
  EXPECT_THROW(PolynomialV3::FromSerializable({{1, up}, {1, right}}), std::invalid_argument);
}

TEST(MathUtility, KnowsLinesAndPolygons) {
  const vec2 square[] = {{0, 0}, {2, 0}, {2, 2}, {0, 2}};
  EXPECT_TRUE(MathUtility::IsPointInPolygon({1, 1}, square));
  EXPECT_FALSE(MathUtility::IsPointInPolygon({3, 1}, square));
  EXPECT_FALSE(MathUtility::IsPointInPolygon({0, 0}, {}));
  EXPECT_EQ(MathUtility::PointOnPolygon({0, 1}, square, 0.1f), 0);  // the closing edge
  // An edge bears the index of its end point: the one from point 1 to point 2 is 2, and the
  // closing one is 0. Being 0.05 outside is within the tolerance of 0.1.
  EXPECT_EQ(MathUtility::PointOnPolygon({2.05f, 1}, square, 0.1f), 2);
  EXPECT_EQ(MathUtility::PointOnPolygon({1, 1}, square, 0.1f), -1);

  // Lines run on past their two points, so they meet at x = 5. The same points taken as segments
  // do not meet, though a shared end counts.
  EXPECT_EQ(MathUtility::LineIntersection({0, 0}, {1, 0}, {5, -1}, {5, 1}), vec2(5, 0));
  EXPECT_EQ(MathUtility::LineIntersection({0, 0}, {1, 0}, {0, 1}, {1, 1}), std::nullopt);
  EXPECT_EQ(MathUtility::LineSegmentIntersection({0, 0}, {1, 0}, {5, -1}, {5, 1}), std::nullopt);
  EXPECT_EQ(MathUtility::LineSegmentIntersection({0, 0}, {5, 0}, {5, 0}, {5, 1}), vec2(5, 0));

  // The nearest point is the end of the segment, 5 away by 3-4-5. An endless line would give 4.
  EXPECT_EQ(MathUtility::Distance({-3, 4, 0}, {0, 0, 0}, {9, 0, 0}), 5);
  EXPECT_EQ(MathUtility::SqrDistance(IntVector2{4, 3}, {0, 0}, {9, 0}), 9);
  EXPECT_TRUE(MathUtility::ContainsOrOverlap({{0, 0}, {2, 2}}, {2, 2}));
  // Halves go to the even number: 1.5 and 2.5 both become 2.
  EXPECT_EQ((IntVector2{3, 5} * 0.5f), (IntVector2{2, 2}));
}

TEST(MathUtility, StopsBeforeTheBoxOfTheTarget) {
  const auto target = Engine::NewObject("target")->Transform();
  target->SetPosition({10, 0, 0});
  target->SetEuler({0, 90, 0});
  // Turned by 90 degrees, the box has its length of 4 along x. Coming along x, the stop is 10 - 2
  // - 0.5 = 7.5; coming along z it is 0.5 + 0.5 = 1.
  const auto stop = [&](vec3 from) { return MathUtility::GetDestinationToBox(from, 0.5f, target, vec3(0), {1, 1, 4}); };
  EXPECT_TRUE(Same(stop({0, 0, 0}), {7.5f, 0, 0}));       // along its length
  EXPECT_TRUE(Same(stop({10, 0, 6}), {10, 0, 1}));        // across
  EXPECT_TRUE(Same(stop({10.2f, 0, 0}), {10.2f, 0, 0}));  // inside
}

TEST(MathUtility, DrawsByWeight) {
  EXPECT_EQ(MathUtility::GetRandomIndex(std::vector{0, 0}), -1);
  for (int i = 0; i < 20; ++i) EXPECT_EQ(MathUtility::GetRandomIndex(std::vector{0, 5, 0}), 1);
  int first = 0;
  for (int i = 0; i < 1000; ++i) first += MathUtility::GetRandomIndex(std::vector{1, 3}) == 0;
  // Weight 1 of 4 should win about 250 times. The standard deviation is about 14, so a margin of
  // 80 hardly ever fails by chance.
  EXPECT_NEAR(first, 250, 80);
}

TEST(MathUtility, SplitsWholeNumbersAndKeepsTheirSigns) {
  // The -1 fills only the lower 32 bits. Widened with its sign it would spill into the upper half.
  EXPECT_EQ(MathUtility::IntsToULong(-1, 0), 0xFFFF'FFFFu);
  EXPECT_EQ(MathUtility::ULongToInts(MathUtility::IntsToULong(-2, -3)), (std::pair{-2, -3}));
}

TEST(CollisionUtility, FindsWhereALineEntersAndLeavesABox) {
  const auto crossings = [](vec3 from, vec3 to) {
    std::string text;
    // The box has its centre at 0 and a size of 1, so its faces lie at -0.5 and 0.5. Points are
    // joined in the order they are returned.
    for (const vec3& point : CollisionUtility::IntersectLineBox(from, to, vec3(0), vec3(1))) text += Engine::ToText(point);
    return text;
  };
  EXPECT_EQ(crossings({0, 0, 0}, {0, 0, 5}), "(0.0, 0.0, 0.5)");
  EXPECT_EQ(crossings({0, 0, -5}, {0, 0, 5}), "(0.0, 0.0, -0.5)(0.0, 0.0, 0.5)");
  EXPECT_EQ(crossings({0.5f, 0, -5}, {0.5f, 0, 0}), "(0.5, 0.0, -0.5)");  // along a face
  EXPECT_EQ(crossings({2, 0, -5}, {2, 0, 5}), "");
  EXPECT_EQ(crossings({0, 0, -5}, {0, 0, -1}), "");  // ends before it
  EXPECT_EQ(crossings({0, 0, 0}, {0, 0, 0}), "");
}

TEST(ConditionUtility, TakesFloatsThatDifferByRoundingForEqual) {
  EXPECT_TRUE(ConditionUtility::Evaluate(ConditionMode::Equals, 1.0f, 1.0000005f));
  EXPECT_FALSE(ConditionUtility::Evaluate(ConditionMode::NotEqual, 1.0f, 1.0000005f));
  // Less has no tolerance, so the same pair is both equal and less.
  EXPECT_TRUE(ConditionUtility::Evaluate(ConditionMode::Less, 1.0f, 1.0000005f));
  EXPECT_TRUE(ConditionUtility::Evaluate(ConditionMode::GreaterEqual, 3, 3));
  // A mode outside the enumeration is false, even for equal values.
  EXPECT_FALSE(ConditionUtility::Evaluate(ConditionMode(9), 3, 3));
}

}  // namespace
}  // namespace Radez::QV
