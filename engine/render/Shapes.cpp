#include "engine/render/Shapes.h"

#include <numbers>

namespace Engine::Shapes {
namespace {

constexpr float Pi = std::numbers::pi_v<float>;
constexpr float Half = 0.5f;

// A point of the line that is turned about the upright axis.
struct Ring {
  float radius, height;
  vec2 normal;  // outwards and up
};

// Rings from the bottom to the top. Two at one place with different normals make an edge; a flat or round end closes in one corner.
std::shared_ptr<MeshShape> Turn(std::span<const Ring> rings, int sides) {
  auto shape = std::make_shared<MeshShape>();
  const auto isEnd = [](const Ring& ring) { return ring.radius == 0 && ring.normal.x == 0; };
  const auto corner = [&](std::size_t first, const Ring& ring, int side) {
    return static_cast<std::uint32_t>(first + (isEnd(ring) ? 0 : side));
  };
  std::size_t below = 0;
  for (std::size_t i = 0; i < rings.size(); ++i) {
    const Ring& ring = rings[i];
    const std::size_t first = shape->vertices.size();
    for (int side = 0; side <= (isEnd(ring) ? 0 : sides); ++side) {
      const float part = static_cast<float>(side) / sides, angle = part * 2 * Pi;
      const vec3 out(std::sin(angle), 0, std::cos(angle));
      shape->vertices.push_back({.position = out * ring.radius + vec3(0, ring.height, 0),
                                 .normal = Normalized(out * ring.normal.x + vec3(0, ring.normal.y, 0)),
                                 .uv = {isEnd(ring) ? 0.5f : part, static_cast<float>(i) / (rings.size() - 1)}});
    }
    if (i > 0 && (ring.radius != rings[i - 1].radius || ring.height != rings[i - 1].height))
      for (int side = 0; side < sides; ++side) {
        const Ring& last = rings[i - 1];
        const std::uint32_t low = corner(below, last, side), nextLow = corner(below, last, side + 1);
        const std::uint32_t high = corner(first, ring, side), nextHigh = corner(first, ring, side + 1);
        if (ring.radius > 0) shape->triangles.insert(shape->triangles.end(), {low, nextHigh, high});
        if (last.radius > 0) shape->triangles.insert(shape->triangles.end(), {low, nextLow, nextHigh});
      }
    below = first;
  }
  return shape;
}

// Half of a ball's outline, from the pole to the widest ring or back, at that height.
void AddBowl(std::vector<Ring>& rings, float height, int steps, bool isTop) {
  for (int i = 0; i <= steps; ++i) {
    const float angle = (isTop ? i : i - steps) * Half * Pi / steps;
    const vec2 out(i == (isTop ? steps : 0) ? 0 : std::cos(angle), std::sin(angle));
    rings.push_back({out.x * Half, height + out.y * Half, out});
  }
}

// Twenty triangles, the roundest for so few.
std::shared_ptr<MeshShape> MakeDie() {
  const float height = 1 / std::sqrt(5.0f), radius = 2 * height;
  const std::array<Ring, 4> rings{
      Ring{0, -1, {0, -1}}, {radius, -height, {radius, -height}}, {radius, height, {radius, height}}, {0, 1, {0, 1}}};
  const std::shared_ptr<MeshShape> shape = Turn(rings, 5);
  // The upper ring stands half a side further round.
  for (MeshVertex& vertex : shape->vertices) {
    if (vertex.position.y > 0)
      for (vec3* turned : {&vertex.position, &vertex.normal}) *turned = TurnAbout(Axis::Up, 36) * *turned;
    vertex.position *= Half;
  }
  return shape;
}

std::shared_ptr<MeshShape> MakeSphere(int sides) {
  if (sides < 8) return MakeDie();
  std::vector<Ring> rings;
  AddBowl(rings, 0, sides / 4, false);
  rings.pop_back();
  AddBowl(rings, 0, sides / 4, true);
  return Turn(rings, sides);
}

std::shared_ptr<MeshShape> MakeCapsule(int sides) {
  std::vector<Ring> rings;
  AddBowl(rings, -Half, sides / 4, false);
  AddBowl(rings, Half, sides / 4, true);
  return Turn(rings, sides);
}

std::shared_ptr<MeshShape> MakeCylinder(int sides) {
  const std::array rings{Ring{0, -Half, {0, -1}},  Ring{Half, -Half, {0, -1}}, Ring{Half, -Half, {1, 0}},
                         Ring{Half, Half, {1, 0}}, Ring{Half, Half, {0, 1}},   Ring{0, Half, {0, 1}}};
  return Turn(rings, sides);
}

std::shared_ptr<MeshShape> MakeCone(int sides) {
  const std::array rings{Ring{0, -Half, {0, -1}}, Ring{Half, -Half, {0, -1}}, Ring{Half, -Half, {1, Half}}, Ring{0, Half, {1, Half}}};
  return Turn(rings, sides);
}

// The faces keep their corners a little to themselves; the strips between them turn from one normal to the next, which looks round and
// costs no more corners than a plain box.
std::shared_ptr<MeshShape> MakeBox(float bevel) {
  auto shape = std::make_shared<MeshShape>();
  const auto corner = [](int face, int x, int y) { return face * 4 + y * 2 + x; };
  // Faces 0 to 2 look along the axes, 3 to 5 against them; each is spanned by the two axes that follow its own.
  for (int face = 0; face < 6; ++face) {
    const int axis = face % 3;
    const float side = face < 3 ? 1 : -1;
    for (int y = 0; y < 2; ++y)
      for (int x = 0; x < 2; ++x) {
        MeshVertex vertex{};
        vertex.position[axis] = side * Half;
        vertex.position[(axis + 1) % 3] = (x - Half) * (1 - 2 * bevel);
        vertex.position[(axis + 2) % 3] = (y - Half) * (1 - 2 * bevel);
        vertex.normal[axis] = side;
        vertex.uv = {x, y};
        vertex.colour = 0xffffffff;
        shape->vertices.push_back(vertex);
      }
  }
  // Whichever way round: the middle of the box is behind every triangle.
  const auto add = [&](int a, int b, int c) {
    const vec3 p = shape->vertices[a].position, q = shape->vertices[b].position, r = shape->vertices[c].position;
    if (glm::dot(glm::cross(q - p, r - p), p + q + r) < 0) std::swap(b, c);
    shape->triangles.insert(shape->triangles.end(), {std::uint32_t(a), std::uint32_t(b), std::uint32_t(c)});
  };
  const auto strip = [&](int a, int b, int c, int d) { add(a, b, c), add(b, c, d); };
  for (int face = 0; face < 6; ++face) strip(corner(face, 0, 0), corner(face, 1, 0), corner(face, 0, 1), corner(face, 1, 1));
  if (bevel == 0) return shape;
  for (int axis = 0; axis < 3; ++axis)  // edges between the faces of this axis and those of the next
    for (int side = 0; side < 2; ++side)
      for (int next = 0; next < 2; ++next) {
        const int one = axis + 3 * (1 - side), other = (axis + 1) % 3 + 3 * (1 - next);
        strip(corner(one, next, 0), corner(one, next, 1), corner(other, 0, side), corner(other, 1, side));
      }
  for (int x = 0; x < 2; ++x)
    for (int y = 0; y < 2; ++y)
      for (int z = 0; z < 2; ++z) add(corner(3 * (1 - x), y, z), corner(1 + 3 * (1 - y), z, x), corner(2 + 3 * (1 - z), x, y));
  return shape;
}

// Few sides serve where a shape covers few pixels: light hides the corners.
std::shared_ptr<const MeshShape> WithStandIns(std::shared_ptr<MeshShape> (*make)(int sides)) {
  const std::shared_ptr<MeshShape> shape = make(20);
  MeshShape* last = shape.get();
  for (const int sides : {12, 8, 6}) {
    const std::shared_ptr<MeshShape> next = make(sides);
    last->small = next;
    last = next.get();
  }
  return shape;
}

std::shared_ptr<const MeshShape> Flat(vec3 right, vec3 up) {
  auto shape = std::make_shared<MeshShape>();
  for (const vec2& corner : {vec2(0, 0), vec2(0, 1), vec2(1, 1), vec2(1, 0)})
    shape->vertices.push_back(
        {.position = right * (corner.x - Half) + up * (corner.y - Half), .normal = glm::cross(up, right), .uv = corner});
  shape->triangles = {0, 1, 2, 0, 2, 3};
  return shape;
}

}  // namespace

std::shared_ptr<const MeshShape> Box() {
  const std::shared_ptr<MeshShape> shape = MakeBox(0.03f);
  shape->small = MakeBox(0);
  return shape;
}
std::shared_ptr<const MeshShape> Sphere() { return WithStandIns(MakeSphere); }
std::shared_ptr<const MeshShape> Capsule() { return WithStandIns(MakeCapsule); }
std::shared_ptr<const MeshShape> Cylinder() { return WithStandIns(MakeCylinder); }
std::shared_ptr<const MeshShape> Cone() { return WithStandIns(MakeCone); }
std::shared_ptr<const MeshShape> Plane() { return Flat(Axis::Right, Axis::Forward); }
std::shared_ptr<const MeshShape> Quad() { return Flat(Axis::Right, Axis::Up); }

MeshShape HullOf(const MeshShape& shape) {
  MeshShape hull;
  std::map<std::array<int, 4>, std::uint32_t> places;  // by where it lies and whom it follows
  std::vector<std::uint32_t> placeOf;
  for (const MeshVertex& vertex : shape.vertices) {
    const glm::ivec3 at = glm::round(vertex.position * 2000.0f);
    const auto [place, isNew] = places.try_emplace({at.x, at.y, at.z, vertex.bone}, hull.vertices.size());
    if (isNew)
      hull.vertices.emplace_back(vertex).colour = Pack(Colour::White);
    else
      hull.vertices[place->second].normal += vertex.normal;
    placeOf.push_back(place->second);
  }
  for (std::size_t i = 0; i + 2 < shape.triangles.size(); i += 3) {
    const auto corners = std::span(shape.triangles).subspan(i, 3);
    if (std::ranges::any_of(corners, [&](std::uint32_t corner) { return !shape.vertices[corner].IsLined(); })) continue;
    for (const std::uint32_t corner : corners) hull.triangles.push_back(placeOf[corner]);
  }
  return hull;
}

void FindNormals(std::span<MeshVertex> vertices, std::span<const std::uint32_t> corners) {
  if (!corners.empty() && std::ranges::max(corners) >= vertices.size())
    throw std::out_of_range("a triangle names a vertex that the mesh lacks");
  for (MeshVertex& vertex : vertices) vertex.normal = vec3(0);
  for (std::size_t i = 0; i + 2 < corners.size(); i += 3) {
    MeshVertex &a = vertices[corners[i]], &b = vertices[corners[i + 1]], &c = vertices[corners[i + 2]];
    const vec3 face = glm::cross(b.position - a.position, c.position - b.position);  // as long as twice the area
    for (MeshVertex* vertex : {&a, &b, &c}) vertex->normal += face;
  }
  for (MeshVertex& vertex : vertices)
    if (const float length = glm::length(vertex.normal); length > 0) vertex.normal /= length;
}

}  // namespace Engine::Shapes
