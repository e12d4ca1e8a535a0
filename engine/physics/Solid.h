#pragma once
// The geometry below the colliders: convex shapes, how far they are apart, and where one that moves meets another.
#include <optional>
#include <span>

#include "engine/maths/Vectors.h"

namespace Engine {

// Shapes that enter one another less than this only touch. Rounding alone moves a shape so far in a large map.
inline constexpr float TouchingDepth = 1e-4f;
// What stands further than this in a collider is let through by it.
inline constexpr float BlockingDepth = 0.01f;

// All between its points, and whatever is nearer to that than the radius: a ball has one point, a capsule two, a box eight.
struct Solid {
  std::span<const vec3> points;
  float radius = 0;
  std::span<const vec4> faces;  // the outward normal of each, and how far it lies along that; round solids have none

  vec3 Centre() const;
  float Reach(vec3 direction) const;  // how far it extends that way, from the world's origin
};

struct Gap {
  float distance;          // negative when they overlap
  vec3 normal;             // leads from the second solid to the first
  vec3 point;              // on the second
  bool isCrossed = false;  // they overlap even without their radii; the way out is then taken by one of their faces
};

Gap Between(const Solid& a, const Solid& b);
// The first solid stands `offset` beside its points. The guess leads from the second to the first.
Gap Between(const Solid& a, vec3 offset, const Solid& b, vec3 guess);

struct Contact {
  float distance;
  vec3 normal;  // faces what comes
  vec3 point;
  int triangle = -1;
  bool isInside = false;  // the moving solid begins too deep inside to be stopped
};

// A straight way in a direction of length 1.
struct Way {
  vec3 direction;
  float reach;

  vec3 At(float distance) const { return direction * distance; }
  // How fast what goes this way nears what lies against the normal: 0 when it only passes along or moves away.
  float Closing(vec3 normal) const;
};

// Where a solid on its way meets another one; no contact when it only touches it while it moves along or away. The gap is the one
// after `from`, a part of the way on which they certainly do not meet.
std::optional<Contact> Meet(const Solid& moving, const Way& way, const Solid& other, Gap gap, float from = 0);
std::optional<Contact> Meet(const Solid& moving, const Way& way, const Solid& other);
// Which of two contacts on one way counts: the nearer one, or the one that is more against the way.
bool IsBefore(const Contact& a, const Contact& b, const Way& way);
// A ray that begins inside does not meet it.
std::optional<Contact> MeetRay(vec3 origin, const Way& way, const Solid& other);

}  // namespace Engine
