#pragma once
#include <optional>
#include <span>

#include "engine/core/Transform.h"
#include "engine/maths/Rect.h"
#include "game/foundation/maths/IntVector2.h"
#include "game/foundation/maths/PolynomialV3.h"

namespace Radez::QV {

struct MathUtility {
  using vec2 = Engine::vec2;
  using vec3 = Engine::vec3;

  // --- Directions; angles are degrees ---
  // From one to the other about the normal, between -180 and 180.
  static float AngleOnPlane(vec3 dirA, vec3 dirB, vec3 planeNormal);
  // `forward`, turned towards `direction` as far as the two angles allow.
  static vec3 ClampDirection(vec3 direction, vec3 forward, vec3 up, float maxAngleHorizontal, float maxAngleVertical);

  // --- Flights ---
  // When a projectile of that speed meets a target that keeps its velocity; none when it never can.
  static std::optional<float> GetProjectileHitTime(vec3 myPosition, vec3 targetPosition, vec3 targetVelocity, float arrowSpeed);
  // The place over time of something thrown so that it arrives after `time`.
  static PolynomialV3 GetParabola(vec3 startPosition, vec3 endPosition, float time, vec3 gravity);

  // --- Flat shapes ---
  static bool ContainsOrOverlap(const Engine::Rect& rect, vec2 point);  // all four edges belong to it
  static bool IsPointInPolygon(vec2 p, std::span<const vec2> polygon);
  // Where the lines through the points meet; none when they are parallel.
  static std::optional<vec2> LineIntersection(vec2 p1, vec2 p2, vec2 p3, vec2 p4);
  static std::optional<vec2> LineSegmentIntersection(vec2 p1, vec2 p2, vec2 p3, vec2 p4);
  static bool PointOnSegment(vec2 point, vec2 segBegin, vec2 segEnd, float precision);
  static bool PointOnSegment(IntVector2 point, IntVector2 segBegin, IntVector2 segEnd, float precision);
  // The number of the corner at which the edge ends that the point lies on, or -1. The edge that closes the polygon is number 0.
  static int PointOnPolygon(vec2 point, std::span<const vec2> polygon, float precision);

  // --- From a point to a segment ---
  static float Distance(vec3 point, vec3 segmentBegin, vec3 segmentEnd);
  static float SqrDistance(vec3 point, vec3 segmentBegin, vec3 segmentEnd);
  static float SqrDistance(IntVector2 point, IntVector2 segmentBegin, IntVector2 segmentEnd);

  // Where somebody who comes from `position` stops before the target's box. Centre and size are the target's own.
  static vec3 GetDestinationToBox(vec3 position, float stoppingDistance, const Engine::Ref<Engine::Transform>& targetTransform,
                                  vec3 colliderCenter, vec3 colliderSize);

  // --- Vectors in other words ---
  static vec2 FromXZ(vec3 v) { return {v.x, v.z}; }
  static vec2 FromXY(vec3 v) { return {v.x, v.y}; }
  static vec3 FromXZY(vec2 v, float y) { return {v.x, y, v.y}; }
  static std::string ToStringPrecisely(vec3 v);

  // --- Two halves of a whole number, the lower first ---
  static std::pair<std::uint32_t, std::uint32_t> ULongToUInts(std::uint64_t source);
  static std::pair<std::int32_t, std::int32_t> ULongToInts(std::uint64_t source);
  static std::uint64_t UIntsToULong(std::uint32_t low, std::uint32_t high);
  static std::uint64_t IntsToULong(std::int32_t low, std::int32_t high);

  // Draws an entry by its weight; -1 when none has any.
  static int GetRandomIndex(std::span<const int> weightTable);
};

}  // namespace Radez::QV
