/*
 * Checks capsule casts against single triangles by working out the same contact in a slower way.
 * For 150 pseudo-random setups the gap between capsule and triangle is taken as a function of the
 * way travelled. Nested searches find its least value, a bisection finds where it first reaches
 * zero, and the cast must agree with both.
 */
#include <gtest/gtest.h>

#include <random>

#include "tests/engine/physics/Bodies.h"

namespace Engine {
namespace {

using glm::dvec3;

dvec3 NearestInTriangle(dvec3 p, const std::array<vec3, 3>& corners) {
  const dvec3 a = corners[0], b = corners[1], c = corners[2], normal = glm::normalize(glm::cross(b - a, c - a));
  // If the foot of p on the plane lies on the inner side of all three edges, it is the nearest
  // point. Else that point lies on an edge.
  const dvec3 below = p - normal * glm::dot(p - a, normal);
  const auto isInside = [&](dvec3 from, dvec3 to) { return glm::dot(glm::cross(to - from, below - from), normal) >= 0; };
  if (isInside(a, b) && isInside(b, c) && isInside(c, a)) return below;
  dvec3 nearest = a;
  for (const auto& [from, to] : {std::pair(a, b), {b, c}, {c, a}}) {
    const dvec3 onEdge = from + (to - from) * std::clamp(glm::dot(p - from, to - from) / glm::dot(to - from, to - from), 0.0, 1.0);
    if (glm::distance(p, onEdge) < glm::distance(p, nearest)) nearest = onEdge;
  }
  return nearest;
}

// The least value of a convex function between two ends.
template <class F>
double Least(F function, double from, double to) {
  for (int i = 0; i < 40; ++i) {
    // Each round keeps two thirds of the range, so 40 rounds shrink a way of 10 to about 1e-6.
    const double a = from + (to - from) / 3, b = to - (to - from) / 3;
    (function(a) < function(b) ? to : from) = function(a) < function(b) ? b : a;
  }
  return (from + to) / 2;
}

// Sweeps against triangles agree with a plain search along the way.
TEST(Sweeps, MeetTrianglesWhereAPlainSearchDoes) {
  std::mt19937 generator(7);
  const auto number = [&](float from, float to) { return from + (to - from) * static_cast<float>(generator() % 10000) / 10000; };
  const auto point = [&](float size) { return vec3(number(-size, size), number(-size, size), number(-size, size)); };
  int hits = 0;
  for (int i = 0; i < 150; ++i) {
    std::array<vec3, 3> corners{point(2), point(2), point(2)};
    if (i % 3 == 0)
      for (vec3& corner : corners) corner.y = 0;
    // Even i gives a sphere, odd i an upright capsule. It starts clear of the wall: its axis is at
    // least 4.5 from the origin, less a radius of 0.8 leaves 3.7, and the corners lie within 3.5.
    const vec3 middle = Normalized(point(1)) * 5.0f, end(0, i % 2 ? 0.5f : 0, 0), direction = Normalized(point(1) - middle);
    const float radius = number(0.1f, 0.8f);
    const auto wall = StandMesh("wall", {corners.begin(), corners.end()}, {0, 1, 2});

    const auto gap = [&](double travelled) {
      const auto at = [&](double along) {
        const dvec3 p = dvec3(middle) + dvec3(end) * along + dvec3(direction) * travelled;
        return glm::distance(p, NearestInTriangle(p, corners));
      };
      return at(Least(at, -1, 1)) - radius;
    };
    const double nearest = Least(gap, 0, 10);
    double from = 0, to = nearest;
    // The gap falls until nearest, so halving closes in on the first contact.
    for (int step = 0; step < 40; ++step) (gap((from + to) / 2) > 0 ? from : to) = (from + to) / 2;

    Hit hit;
    const bool isHit = Physics::CapsuleCast(middle - end, middle + end, radius, direction, 10, Everything, hit);
    // A graze may go either way by rounding, so it is not judged.
    if (std::abs(gap(nearest)) > 0.001) { ASSERT_EQ(isHit, gap(nearest) < 0) << i; }
    if (isHit) {
      ++hits;
      EXPECT_NEAR(gap(hit.Distance), 0, 1e-4) << i << ": they touch there";
      EXPECT_LT(hit.Distance, to + 1e-4) << i << ": for the first time";
    }
    wall->Host()->SetActive(false);
  }
  EXPECT_GT(hits, 50);
}

}  // namespace
}  // namespace Engine
