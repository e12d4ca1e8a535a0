/*
 * Sets up the shapes of colliders in the world and answers where a moving solid or a ray meets one
 * and how near two of them are. The Make methods clear the shape first, then fill in either points
 * with a radius or a mesh with its matrices. Queries pass points straight to the functions for
 * solids. For a mesh they gather the triangles near the way and keep the nearest hit. The
 * gathering lists are shared between queries, so each result must be used up before the next
 * gathering.
 */
#include "engine/physics/Shape.h"

#include "engine/core/Single.h"
#include "engine/physics/CollisionMesh.h"

namespace Engine {
namespace {

// A triangle as a solid meets it: its front is turned to where most of the solid is.
struct Face {
  std::array<vec3, 3> corners;
  vec4 plane;
  float height;  // of the solid's lowest point
  int index = -1;
  bool isEntered = false;  // the solid begins in it
  Gap gap{};               // when it begins below its plane

  vec3 Normal() const { return vec3(plane); }
  Solid AsSolid() const { return {.points = corners, .faces = {&plane, 1}}; }
  // Only the position along the plane counts, not the height above it. The corners' own turning is
  // used because FaceTowards may have flipped `plane`.
  bool IsBelow(vec3 point) const {
    const vec3 turning = glm::cross(corners[1] - corners[0], corners[2] - corners[0]);
    for (std::size_t i = 0; i < 3; ++i)
      if (glm::dot(glm::cross(corners[(i + 1) % 3] - corners[i], point - corners[i]), turning) < 0) return false;
    return true;
  }
  bool Continues(const Face& other) const {
    return std::abs(glm::dot(Normal(), other.Normal())) > 0.9999f &&
           std::abs(glm::dot(other.Normal(), corners[0]) - other.plane.w) < 0.001f;
  }
};

// Kept between the queries, so that they allocate nothing.
struct Scratch {
  std::vector<int> triangles;
  std::vector<Face> faces;
};

// A triangle without area has no normal and gives nothing. When the points' heights run from -3 to
// 1, their sum is negative, so the plane is flipped and the lowest point is then at -1.
std::optional<Face> FaceTowards(const Solid& solid, const std::array<vec3, 3>& corners) {
  const vec3 turning = glm::cross(corners[1] - corners[0], corners[2] - corners[0]);
  const float area = glm::length(turning);
  if (area == 0) return {};
  const vec3 normal = turning / area;
  float low = std::numeric_limits<float>::max(), high = -low;
  for (const vec3& point : solid.points) {
    const float height = glm::dot(point - corners[0], normal);
    low = std::min(low, height);
    high = std::max(high, height);
  }
  const vec4 plane(normal, glm::dot(normal, corners[0]));
  return low + high < 0 ? Face{corners, -plane, -high} : Face{corners, plane, low};
}

const std::vector<int>& TrianglesAlong(const Shape& shape, vec3 min, vec3 max, vec3 motion) {
  // The box around the box in the mesh's own space.
  const glm::mat3 turn(shape.toLocal);
  const vec3 centre = vec3(shape.toLocal * vec4((min + max) * 0.5f, 1)), half = (max - min) * 0.5f;
  const vec3 extents = glm::abs(turn[0]) * half.x + glm::abs(turn[1]) * half.y + glm::abs(turn[2]) * half.z;
  std::vector<int>& found = Single<Scratch>().triangles;
  found.clear();
  shape.mesh->FindAlong(centre - extents, centre + extents, turn * motion, found);
  return found;
}

std::array<vec3, 3> TriangleInWorld(const Shape& shape, int index) {
  std::array<vec3, 3> corners = shape.mesh->Triangle(index);
  for (vec3& corner : corners) corner = vec3(shape.toWorld * vec4(corner, 1));
  return corners;
}

// Needs at least one point, and the radius must be set before, as it widens the box.
void SetBoxAround(Shape& shape) {
  shape.min = shape.max = shape.points.front();
  for (const vec3& point : shape.points) {
    shape.min = glm::min(shape.min, point);
    shape.max = glm::max(shape.max, point);
  }
  shape.min -= shape.radius;
  shape.max += shape.radius;
}

// `nearest` is the furthest distance still of use. For a face the solid begins below, `gap` must
// be filled, which MeetMesh does under the same condition.
std::optional<Contact> MeetFace(const Solid& moving, const Way& way, const Face& face, float nearest) {
  if (face.height < moving.radius) return Meet(moving, way, face.AsSolid(), face.gap);
  // The solid meets the plane first. Where that is inside the triangle, it is the contact.
  const float travelled = (face.height - moving.radius) / way.Closing(face.Normal());
  // An equal distance goes on, so that IsBefore can choose. A height of 0.5, a radius of 0.2 and a
  // closing speed of 0.5 give 0.6 here.
  if (travelled > nearest) return {};
  for (const vec3& point : moving.points) {
    if (glm::dot(face.Normal(), point - face.corners[0]) > face.height + 0.1f * TouchingDepth) continue;
    const vec3 touching = point + way.At(travelled) - face.Normal() * moving.radius;
    if (face.IsBelow(touching)) return Contact{.distance = travelled, .normal = face.Normal(), .point = touching};
  }
  // None of the lowest points lands inside the triangle, but another part of the solid may still
  // hit it. Up to `travelled` the solid was above the plane and so clear of the triangle, which
  // lets the general search start there.
  return Meet(moving, way, face.AsSolid(), Between(moving, way.At(travelled), face.AsSolid(), face.Normal()), travelled);
}

// Takes two passes, because skipping a seam depends on the faces the solid begins in, and those
// are known only after all triangles were looked at.
std::optional<Contact> MeetMesh(const Solid& moving, const Way& way, const Shape& shape, bool withInside) {
  std::vector<Face>& faces = Single<Scratch>().faces;
  faces.clear();
  bool isEntered = false;
  const vec3 min = -vec3(moving.Reach(-Axis::Right), moving.Reach(-Axis::Up), moving.Reach(-Axis::Forward));
  const vec3 max = vec3(moving.Reach(Axis::Right), moving.Reach(Axis::Up), moving.Reach(Axis::Forward));
  for (const int index : TrianglesAlong(shape, min, max, way.At(way.reach))) {
    std::optional<Face> face = FaceTowards(moving, TriangleInWorld(shape, index));
    if (!face) continue;
    const float clearance = face->height - moving.radius;
    // The clearance changes evenly along the way, so its two ends are enough: 0.3 at a closing
    // speed of 0.5 ends at -0.2 after 1 and is kept, but at 0.05 after 0.5 and is dropped. A face
    // that is only passed along from above is dropped too, so MeetFace never divides by 0.
    if (std::min(clearance, clearance - way.Closing(face->Normal()) * way.reach) > -TouchingDepth) continue;
    face->index = index;
    if (clearance < 0) {
      face->gap = Between(moving, face->AsSolid());
      // Entered means that the way out leads through the front, within about 2.6 degrees, and not
      // past an edge.
      face->isEntered = face->gap.distance < 0 && glm::dot(face->gap.normal, face->Normal()) > 0.999f;
      isEntered |= face->isEntered;
    }
    faces.push_back(*face);
  }
  std::optional<Contact> nearest;
  for (const Face& face : faces) {
    // Where a wall or a floor goes on in the next triangle, its seam is no edge to be caught at.
    if (isEntered && !face.isEntered &&
        std::any_of(faces.begin(), faces.end(), [&](const Face& other) { return other.isEntered && face.Continues(other); }))
      continue;
    std::optional<Contact> contact = MeetFace(moving, way, face, nearest ? nearest->distance : way.reach);
    if (!contact || (contact->isInside && !withInside)) continue;
    contact->triangle = face.index;
    if (!nearest || IsBefore(*contact, *nearest, way)) nearest = contact;
  }
  return nearest;
}

// In the mesh's own space, where it may be stretched: how far along the way a point lies stays the same.
std::optional<Contact> MeetMesh(vec3 origin, const Way& way, const Shape& shape) {
  // The direction is not brought back to length 1, which keeps distances those of the world: at a
  // scale of 2 it is 0.5 long, and a hit at 3 is at 3 in both spaces.
  const vec3 from = vec3(shape.toLocal * vec4(origin, 1)), direction = vec3(shape.toLocal * vec4(way.direction, 0));
  constexpr float seam = 1e-5f;  // a ray does not slip through between two triangles
  std::optional<Contact> nearest;
  for (const int index : TrianglesAlong(shape, origin, origin, way.At(way.reach))) {
    const auto& [a, b, c] = shape.mesh->Triangle(index);
    const vec3 side = b - a, other = c - a, across = glm::cross(direction, other);
    const float turn = glm::dot(side, across);
    if (turn == 0) continue;
    const vec3 to = from - a, upright = glm::cross(to, side);
    const float u = glm::dot(to, across) / turn, v = glm::dot(direction, upright) / turn, distance = glm::dot(other, upright) / turn;
    if (u < -seam || v < -seam || u + v > 1 + seam || !(distance > 0 && distance <= way.reach)) continue;
    if (!nearest || distance < nearest->distance) nearest = Contact{.distance = distance, .normal = {}, .point = {}, .triangle = index};
  }
  if (!nearest) return {};
  // Stretching does not keep right angles, so the normal is taken from the corners in the world
  // and then turned against the ray.
  const auto [a, b, c] = TriangleInWorld(shape, nearest->triangle);
  const vec3 turning = glm::cross(b - a, c - a), normal = turning / glm::length(turning);
  nearest->normal = glm::dot(normal, way.direction) > 0 ? -normal : normal;
  nearest->point = origin + way.At(nearest->distance);
  return nearest;
}

}  // namespace

std::optional<Contact> Meet(const Solid& moving, const Way& way, const Shape& shape, bool withInside) {
  if (shape.mesh) return MeetMesh(moving, way, shape, withInside);
  if (shape.points.empty()) return {};
  const std::optional<Contact> contact = Meet(moving, way, shape.AsSolid());
  return contact && contact->isInside && !withInside ? std::nullopt : contact;
}

std::optional<Contact> MeetRay(vec3 origin, const Way& way, const Shape& shape) {
  if (shape.mesh) return MeetMesh(origin, way, shape);
  return shape.points.empty() ? std::nullopt : MeetRay(origin, way, shape.AsSolid());
}

std::optional<Gap> Nearness(const Shape& a, const Shape& b, float distance) {
  const auto isApart = [&](vec3 min, vec3 max) {
    return glm::any(glm::greaterThan(min, b.max + distance)) || glm::any(glm::lessThan(max, b.min - distance));
  };
  if (isApart(a.min, a.max)) return {};
  // A mesh is handled only as the second shape. The swapped answer has its point on `a` and its
  // normal towards `b`, so the point is carried across the gap and the normal reversed.
  if (a.mesh) {
    std::optional<Gap> gap = b.mesh ? std::nullopt : Nearness(b, a, distance);
    if (gap) {
      gap->point += gap->normal * gap->distance;
      gap->normal = -gap->normal;
    }
    return gap;
  }
  // A cleared shape still has a box at the origin, so it can pass the test of the boxes.
  if (a.points.empty()) return {};
  if (!b.mesh) {
    if (b.points.empty()) return {};
    const Gap gap = Between(a.AsSolid(), b.AsSolid());
    return gap.distance < distance ? std::optional(gap) : std::nullopt;
  }
  std::optional<Gap> nearest;
  const float around = std::max(distance, 0.0f);
  for (const int index : TrianglesAlong(b, a.min - around, a.max + around, vec3(0))) {
    const std::optional<Face> face = FaceTowards(a.AsSolid(), TriangleInWorld(b, index));
    if (!face || face->height - a.radius >= distance) continue;
    const Gap gap = Between(a.AsSolid(), face->AsSolid());
    if (gap.distance < distance && (!nearest || gap.distance < nearest->distance)) nearest = gap;
  }
  return nearest;
}

void Shape::Clear() {
  points.clear();
  faces.clear();
  radius = 0;
  mesh = nullptr;
  min = max = vec3(0);
}

void Shape::MakeCapsule(vec3 end1, vec3 end2, float withRadius) {
  Clear();
  points.assign({end1, end2});
  if (end1 == end2) points.pop_back();
  radius = withRadius;
  SetBoxAround(*this);
}

// The corners are drawn in by `rounded` and the radius puts it back: a half size of 1 rounded by
// 0.1 has its points at 0.9 and still ends at 1. A half size below the rounding becomes 0 and ends
// at the radius.
void Shape::MakeBox(vec3 centre, vec3 halfSize, quat rotation, float rounded) {
  Clear();
  const glm::mat3 axes = glm::mat3_cast(rotation);
  halfSize = glm::max(halfSize - rounded, vec3(0));
  for (int corner = 0; corner < 8; ++corner)
    points.push_back(centre + axes * (halfSize * vec3(corner & 1 ? 1 : -1, corner & 2 ? 1 : -1, corner & 4 ? 1 : -1)));
  for (int axis = 0; axis < 3; ++axis)
    for (const float side : {-1.0f, 1.0f}) {
      const vec3 normal = side * axes[axis];
      faces.push_back(vec4(normal, glm::dot(normal, centre) + halfSize[axis]));
    }
  radius = rounded;
  SetBoxAround(*this);
}

void Shape::MakeHull(std::shared_ptr<const CollisionMesh> of, const mat4& place) {
  const CollisionMesh::Hull& hull = of->ConvexHull();
  // Without hull faces the triangles themselves are used. A `place` that flattens goes the same
  // way, and MakeMesh then leaves the shape empty.
  if (hull.faces.empty() || glm::determinant(place) == 0) return MakeMesh(std::move(of), place);
  Clear();
  for (const vec3& point : hull.points) points.push_back(vec3(place * vec4(point, 1)));
  const vec3 centre = AsSolid().Centre();
  for (const auto& face : hull.faces) {
    const vec3 a = vec3(place * vec4(face[0], 1)), b = vec3(place * vec4(face[1], 1)), c = vec3(place * vec4(face[2], 1));
    const vec3 normal = glm::normalize(glm::cross(b - a, c - a));
    const vec4 plane(normal, glm::dot(normal, a));
    // A mirroring `place` reverses the order of the corners, so the centre, which lies inside,
    // decides which way is out. Negating the whole plane turns normal and offset together.
    faces.push_back(glm::dot(normal, centre) > plane.w ? -plane : plane);
  }
  SetBoxAround(*this);
}

// `of` comes by value, so Clear cannot free it even if the shape held the same mesh. It is moved
// into `mesh` last, after its bounds are read.
void Shape::MakeMesh(std::shared_ptr<const CollisionMesh> of, const mat4& place) {
  Clear();
  if (glm::determinant(place) == 0) return;  // scaled to nothing
  toWorld = place;
  toLocal = glm::inverse(place);
  const glm::mat3 turn(place);
  const vec3 centre = vec3(place * vec4((of->Min() + of->Max()) * 0.5f, 1)), half = (of->Max() - of->Min()) * 0.5f;
  const vec3 extents = glm::abs(turn[0]) * half.x + glm::abs(turn[1]) * half.y + glm::abs(turn[2]) * half.z;
  min = centre - extents;
  max = centre + extents;
  mesh = std::move(of);
}

}  // namespace Engine
