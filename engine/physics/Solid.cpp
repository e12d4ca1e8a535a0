#include "engine/physics/Solid.h"

#include <BulletCollision/NarrowPhaseCollision/btVoronoiSimplexSolver.h>

// Bullet's own sweeps are not used: over a map's mesh one takes some 10 µs, and they round the edges of boxes by centimetres.
#include "engine/physics/BulletVectors.h"

namespace Engine {
namespace {

vec3 Farthest(std::span<const vec3> points, vec3 direction) {
  vec3 best = points[0];
  float distance = glm::dot(best, direction);
  for (const vec3& point : points.subspan(1))
    if (const float next = glm::dot(point, direction); next > distance) {
      distance = next;
      best = point;
    }
  return best;
}

// By which face the first solid leaves the second the soonest.
void FindWayOut(const Solid& a, const Solid& b, Gap& gap) {
  gap.normal = Normalized(a.Centre() - b.Centre());
  if (gap.normal == vec3(0)) gap.normal = Axis::Up;
  float least = std::numeric_limits<float>::max();
  const auto search = [&](const Solid& faced, const Solid& other, float sign) {
    for (const vec4& face : faced.faces)
      if (const float depth = face.w + faced.radius + other.Reach(-vec3(face)); depth < least) {
        least = depth;
        gap.normal = sign * vec3(face);
        gap.distance = -depth;
      }
  };
  search(b, a, 1);
  search(a, b, -1);
}

}  // namespace

vec3 Solid::Centre() const {
  vec3 sum(0);
  for (const vec3& point : points) sum += point;
  return sum / static_cast<float>(points.size());
}

float Solid::Reach(vec3 direction) const { return glm::dot(Farthest(points, direction), direction) + radius; }

// The distance of two sets of points is that of their differences from zero. The simplex closes in on the nearest difference.
Gap Between(const Solid& a, vec3 offset, const Solid& b, vec3 guess) {
  constexpr float precision = 1e-7f;
  constexpr float smallest = 1e-12f;
  btVoronoiSimplexSolver simplex;
  simplex.setEqualVertexThreshold(0);
  simplex.reset();
  vec3 difference = guess;
  float square = std::numeric_limits<float>::max();
  for (int i = 0; i < 32; ++i) {
    const vec3 onA = Farthest(a.points, -difference) + offset, onB = Farthest(b.points, difference), next = onA - onB;
    if (square - glm::dot(difference, next) <= precision * square || simplex.inSimplex(ToBullet(next))) break;
    simplex.addVertex(ToBullet(next), ToBullet(onA), ToBullet(onB));
    btVector3 nearest;
    if (!simplex.closest(nearest)) break;
    const float nearestSquare = nearest.length2();
    if (simplex.fullSimplex() || nearestSquare < smallest) return {-a.radius - b.radius, vec3(0), FromBullet(nearest) + onB, true};
    if (nearestSquare >= square) break;
    difference = FromBullet(nearest);
    square = nearestSquare;
  }
  const float distance = glm::length(difference);
  const vec3 normal = difference / distance;
  btVector3 onA, onB;
  simplex.compute_points(onA, onB);
  return {distance - a.radius - b.radius, normal, FromBullet(onB) + normal * b.radius};
}

Gap Between(const Solid& a, const Solid& b) {
  Gap gap = Between(a, vec3(0), b, a.Centre() - b.Centre());
  if (gap.isCrossed) FindWayOut(a, b, gap);
  return gap;
}

float Way::Closing(vec3 normal) const {
  // Over a metre or less it must get deeper than a touch.
  const float closing = -glm::dot(direction, normal);
  return closing * std::min(reach, 1.0f) > TouchingDepth ? closing : 0;
}

std::optional<Contact> Meet(const Solid& moving, const Way& way, const Solid& other, Gap gap, float from) {
  if (gap.distance < -BlockingDepth) {
    if (way.Closing(gap.normal) == 0) return {};
    return Contact{.distance = 0, .normal = gap.normal, .point = gap.point, .isInside = true};
  }
  // The distance along a straight way is a convex function: its slope leads to the contact from this side and never beyond. It is a
  // contact where they get a little deeper into one another than now, and they began to touch a little before that.
  const float wanted = std::min(gap.distance, 0.0f) - TouchingDepth;
  float travelled = from;
  for (int i = 0; i < 32; ++i) {
    const float closing = way.Closing(gap.normal);
    if (closing == 0) return {};
    if (gap.distance - wanted <= 0.1f * TouchingDepth)
      return Contact{.distance = std::max(0.0f, travelled + gap.distance / closing), .normal = gap.normal, .point = gap.point};
    travelled += (gap.distance - wanted) / closing;
    if (travelled > way.reach) return {};
    const Gap next = Between(moving, way.At(travelled), other, gap.normal);
    if (next.isCrossed) return Contact{.distance = travelled, .normal = gap.normal, .point = next.point};
    gap = next;
  }
  return {};
}

std::optional<Contact> Meet(const Solid& moving, const Way& way, const Solid& other) {
  return Meet(moving, way, other, Between(moving, other));
}

bool IsBefore(const Contact& a, const Contact& b, const Way& way) {
  return a.distance != b.distance ? a.distance < b.distance : glm::dot(a.normal, way.direction) < glm::dot(b.normal, way.direction);
}

std::optional<Contact> MeetRay(vec3 origin, const Way& way, const Solid& other) {
  if (other.faces.empty()) {
    const Solid point{.points = {&origin, 1}};
    const Gap gap = Between(point, other);
    return gap.distance < -TouchingDepth ? std::nullopt : Meet(point, way, other, gap);
  }
  float enters = -1, leaves = way.reach;
  vec3 normal(0);
  for (const vec4& face : other.faces) {
    const float height = glm::dot(vec3(face), origin) - face.w, closing = -glm::dot(vec3(face), way.direction);
    if (closing <= 0) {
      if (height > 0) return {};
      if (closing < 0) leaves = std::min(leaves, height / closing);
    } else if (const float meets = height / closing; meets > enters) {
      enters = meets;
      normal = vec3(face);
    }
  }
  if (enters < 0 || enters > leaves) return {};
  return Contact{.distance = enters, .normal = normal, .point = origin + way.direction * enters};
}

}  // namespace Engine
