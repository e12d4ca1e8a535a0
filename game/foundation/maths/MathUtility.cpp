/*
 * Geometry, flight and number helpers that keep no state of their own. The angle functions build
 * on AngleOnPlane, and the tests for points on segments and polygon edges come down to the squared
 * distance from a point to a segment, which spares them the root. Flights are solved in closed
 * form, one as a quadratic equation, the other as a polynomial handed to the caller. Finding a
 * stopping place before a box takes the position into the target's local space, crosses the box
 * there and returns to the world.
 */
#include "game/foundation/maths/MathUtility.h"

#include <numeric>

#include "engine/data/Text.h"
#include "engine/maths/Random.h"
#include "game/foundation/maths/CollisionUtility.h"

namespace Radez::QV {

using Engine::vec2;
using Engine::vec3;

namespace {

// Zero when the two are parallel, which the line functions use as their test.
float Cross(vec2 a, vec2 b) { return a.x * b.y - a.y * b.x; }
float SqrLength(vec3 v) { return glm::dot(v, v); }

}  // namespace

// Both directions are flattened onto the plane first, then the angle takes its sign from the side
// of the normal on which their cross product lies. With the normal along y, going from z to x
// gives 90 and from x to z gives -90.
float MathUtility::AngleOnPlane(vec3 dirA, vec3 dirB, vec3 planeNormal) {
  const vec3 a = Engine::ProjectOnPlane(dirA, planeNormal), b = Engine::ProjectOnPlane(dirB, planeNormal);
  const float angle = Engine::Angle(a, b);
  return glm::dot(planeNormal, glm::cross(a, b)) < 0 ? -angle : angle;
}

vec3 MathUtility::ClampDirection(vec3 direction, vec3 forward, vec3 up, float maxAngleHorizontal, float maxAngleVertical) {
  const vec3 side = glm::cross(up, direction);
  // Both angles carry a sign, so one limit serves both sides: a turn of -50 with 30 allowed
  // becomes -30. The limits must not be negative, or std::clamp would get its bounds the wrong way
  // round.
  const float turn = AngleOnPlane(forward, direction, up);
  const float rise = AngleOnPlane(Engine::ProjectOnPlane(direction, up), direction, side);
  return Engine::TurnAbout(up, std::clamp(turn, -maxAngleHorizontal, maxAngleHorizontal)) *
         Engine::TurnAbout(side, std::clamp(rise, -maxAngleVertical, maxAngleVertical)) * forward;
}

// Solves |target + velocity * t - me| = speed * t, which squared is a*t*t - 2*towards*t + c = 0.
// Example: a target 10 ahead flees at 5 from a projectile of speed 10. Then a is -75, towards -50
// and c 100, the root is 100 and the time 2, when both are at 20.
std::optional<float> MathUtility::GetProjectileHitTime(vec3 myPosition, vec3 targetPosition, vec3 targetVelocity, float arrowSpeed) {
  constexpr float small = 0.01f;
  const vec3 way = myPosition - targetPosition;
  const float a = SqrLength(targetVelocity) - arrowSpeed * arrowSpeed;
  const float towards = glm::dot(way, targetVelocity);
  const float c = SqrLength(way);
  float time;
  // Without its square term the equation is linear, and dividing by a would blow up. A target that
  // flees at equal speed gives a negative time here, which the last check turns into none.
  if (std::abs(a) < small) {  // both are equally fast
    if (std::abs(towards) < small) return std::nullopt;
    time = c * 0.5f / towards;
  } else {
    const float discriminant = towards * towards - a * c;
    if (discriminant < 0) return std::nullopt;
    const float root = std::sqrt(discriminant);
    // For a faster projectile a is negative, and this is the solution that is not negative. For a
    // slower one it is the earlier of two meetings.
    time = (towards - root) / a;
    if (time < 0) time = (towards + root) / a;
  }
  if (time < 0) return std::nullopt;
  return time;
}

PolynomialV3 MathUtility::GetParabola(vec3 startPosition, vec3 endPosition, float time, vec3 gravity) {
  // Keeps the division below away from zero and negative times; a shorter flight is planned as one
  // of 0.01.
  time = std::max(time, 0.01f);
  const vec3 fall = gravity * 0.5f;
  // The starting velocity that makes up for the fall. From the origin to (4,0,0) in 2 with gravity
  // (0,-10,0) it is (2,10,0): at 2 the rise of 20 and the fall of 20 cancel out.
  const vec3 throwing = (endPosition - startPosition) / time - fall * time;
  return PolynomialV3().Add(2, fall).Add(1, throwing).Add(0, startPosition);
}

bool MathUtility::ContainsOrOverlap(const Engine::Rect& rect, vec2 point) {
  return point.x >= rect.min.x && point.x <= rect.max.x && point.y >= rect.min.y && point.y <= rect.max.y;
}

// Counts the edges that a ray from p towards greater x crosses; an odd number means inside. An
// empty polygon contains nothing.
bool MathUtility::IsPointInPolygon(vec2 p, std::span<const vec2> polygon) {
  bool isInside = false;
  for (std::size_t i = 0; i < polygon.size(); ++i) {
    const vec2 a = polygon[i], b = polygon[i == 0 ? polygon.size() - 1 : i - 1];
    // A corner at the very height of p counts as below it for both of its edges, so a ray through
    // a corner is not counted inconsistently. The first test also rules out level edges, whose
    // height difference would make the division fail.
    if ((a.y > p.y) != (b.y > p.y) && p.x < a.x + (p.y - a.y) * (b.x - a.x) / (b.y - a.y)) isInside = !isInside;
  }
  return isInside;
}

std::optional<vec2> MathUtility::LineIntersection(vec2 p1, vec2 p2, vec2 p3, vec2 p4) {
  const float d = Cross(p2 - p1, p4 - p3);
  if (d == 0) return std::nullopt;
  // The quotient is the share of the way from p1 to p2. It may be below 0 or above 1, since the
  // lines go on beyond their points.
  return p1 + (p2 - p1) * (Cross(p3 - p1, p4 - p3) / d);
}

std::optional<vec2> MathUtility::LineSegmentIntersection(vec2 p1, vec2 p2, vec2 p3, vec2 p4) {
  const auto isWithin = [](float share) { return share >= 0 && share <= 1; };
  const float d = Cross(p2 - p1, p4 - p3);
  // The first share runs along p1 to p2, the second along p3 to p4; both ends belong to a segment.
  // Parallel segments give none even where they overlap.
  if (d == 0 || !isWithin(Cross(p3 - p1, p4 - p3) / d) || !isWithin(Cross(p3 - p1, p2 - p1) / d)) return std::nullopt;
  return LineIntersection(p1, p2, p3, p4);
}

bool MathUtility::PointOnSegment(vec2 point, vec2 segBegin, vec2 segEnd, float precision) {
  // The comparison is strict, so a precision of 0 finds nothing, not even a point exactly on the
  // segment.
  return SqrDistance(vec3(point, 0), vec3(segBegin, 0), vec3(segEnd, 0)) < precision * precision;
}
bool MathUtility::PointOnSegment(IntVector2 point, IntVector2 segBegin, IntVector2 segEnd, float precision) {
  return SqrDistance(point, segBegin, segEnd) < precision * precision;
}

int MathUtility::PointOnPolygon(vec2 point, std::span<const vec2> polygon, float precision) {
  // The first edge within reach wins: a point on corner 0 touches edges 0 and 1 and gives 0.
  for (std::size_t i = 0; i < polygon.size(); ++i)
    if (PointOnSegment(point, polygon[i == 0 ? polygon.size() - 1 : i - 1], polygon[i], precision)) return static_cast<int>(i);
  return -1;
}

float MathUtility::Distance(vec3 point, vec3 segmentBegin, vec3 segmentEnd) {
  return std::sqrt(SqrDistance(point, segmentBegin, segmentEnd));
}

float MathUtility::SqrDistance(vec3 point, vec3 segmentBegin, vec3 segmentEnd) {
  const vec3 segment = segmentEnd - segmentBegin;
  // Both values are scaled by the segment's length, so length is its square and no root is needed.
  // For (3,4,0) and a segment from the origin to (10,0,0) they are 30 and 100; the nearest place
  // is (3,0,0) and the result 16.
  const float along = glm::dot(point - segmentBegin, segment), length = SqrLength(segment);
  // Also catches a segment without length, where along is 0, before the division below.
  if (along <= 0) return SqrLength(point - segmentBegin);
  if (along >= length) return SqrLength(point - segmentEnd);
  return SqrLength(point - (segmentBegin + segment * (along / length)));
}

float MathUtility::SqrDistance(IntVector2 point, IntVector2 segmentBegin, IntVector2 segmentEnd) {
  const auto length = [](IntVector2 v) { return IntVector2::Dot(v, v); };
  const IntVector2 segment = segmentEnd - segmentBegin;
  const std::int32_t along = IntVector2::Dot(point - segmentBegin, segment);
  // Beyond either end the result is computed in whole numbers and converted last; only the part
  // between the ends needs fractions.
  if (along <= 0) return static_cast<float>(length(point - segmentBegin));
  if (along >= length(segment)) return static_cast<float>(length(point - segmentEnd));
  const float share = static_cast<float>(along) / static_cast<float>(length(segment));
  const vec2 aside = point.ToVector2() - (segmentBegin.ToVector2() + segment.ToVector2() * share);
  return glm::dot(aside, aside);
}

vec3 MathUtility::GetDestinationToBox(vec3 position, float stoppingDistance, const Engine::Ref<Engine::Transform>& targetTransform,
                                      vec3 colliderCenter, vec3 colliderSize) {
  constexpr float sqrMagnitudeEpsilon = 0.001f;
  const auto crossings = CollisionUtility::IntersectLineBox(vec3(0), targetTransform->PointToLocal(position), colliderCenter, colliderSize);
  // No crossing, as when origin and position both lie inside the box: stay where you are.
  if (crossings.empty()) return position;
  const vec3 surface = targetTransform->PointToWorld(crossings.front());
  // Too close to the surface to tell a direction from the difference.
  if (SqrLength(position - surface) < sqrMagnitudeEpsilon) return position;
  // Measured from the surface, not from the position: with the surface at 1 and a distance of 2,
  // somebody at 5 is sent to 3, and so is somebody at 2.
  return surface + Engine::Normalized(position - surface) * stoppingDistance;
}

std::string MathUtility::ToStringPrecisely(vec3 v) { return Engine::Format("({0}, {1}, {2})", v.x, v.y, v.z); }

std::pair<std::uint32_t, std::uint32_t> MathUtility::ULongToUInts(std::uint64_t source) {
  return {static_cast<std::uint32_t>(source), static_cast<std::uint32_t>(source >> 32)};
}
std::pair<std::int32_t, std::int32_t> MathUtility::ULongToInts(std::uint64_t source) { return ULongToUInts(source); }
std::uint64_t MathUtility::UIntsToULong(std::uint32_t low, std::uint32_t high) { return std::uint64_t{high} << 32 | low; }
std::uint64_t MathUtility::IntsToULong(std::int32_t low, std::int32_t high) {
  // Without the casts a negative low half would be widened with its sign and fill the upper half
  // with ones.
  return UIntsToULong(static_cast<std::uint32_t>(low), static_cast<std::uint32_t>(high));
}

int MathUtility::GetRandomIndex(std::span<const int> weightTable) {
  // The sum starts at 1, so the upper bound passed on is one above the total weight.
  int left = Engine::Random::Range(1, std::accumulate(weightTable.begin(), weightTable.end(), 1));
  for (std::size_t i = 0; i < weightTable.size(); ++i) {
    // With weights 2, 0, 3 and a draw of 3, entry 0 leaves 1, entry 1 is too light, and entry 2 is
    // taken. left stays at least 1, so an entry of weight 0 is never chosen.
    if (weightTable[i] >= left) return static_cast<int>(i);
    left -= weightTable[i];
  }
  return -1;
}

}  // namespace Radez::QV
