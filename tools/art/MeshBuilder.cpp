/*
 * Makes triangle meshes from simple pieces, shapes, paints and binds them, and welds the result
 * into MeshData. A piece is three lists: vertices, three corners for each triangle, and one
 * material for each triangle; whatever adds or drops triangles must keep the last two in step.
 * Lathe and Sheet lay a grid of vertices that ConnectGrid joins, and most pieces come from these
 * two. The order of a triangle's corners decides its front, on which normals, Look and InsideOut
 * rest. Painting and binding touch all vertices present, so pieces that shall differ are finished
 * before Add puts them together.
 */
#include "tools/art/MeshBuilder.h"

#include <numeric>

namespace Radez::QV::Tools {

using Engine::MeshVertex;
using Engine::Normalized;

namespace {

constexpr float wholeCircle = 6.2831853f;

// Corners that lie closer than a tenth of a millimetre are at one place.
using CornerPlace = std::array<std::int32_t, 3>;
// Whole numbers make a key that can be sorted and compared exactly, so that corners whose floats
// differ in the last digits still meet: 0.50001 and 0.49999 both give 5000.
CornerPlace CornerPlaceOf(vec3 position) {
  const glm::ivec3 place = glm::round(position * 10000.0f);
  return {place.x, place.y, place.z};
}

std::uint8_t In255ths(float share) { return static_cast<std::uint8_t>(std::clamp(share, 0.0f, 1.0f) * 255 + 0.5f); }

// Twice the area of the triangle, with a sign: above 0 when a, b, c run against the clock with y
// upwards, 0 when they lie on a line. (0, 0), (1, 0), (1, 1) gives 1.
float TurnOf(vec2 a, vec2 b, vec2 c) { return (b.x - a.x) * (c.y - b.y) - (b.y - a.y) * (c.x - b.x); }

// Above 0 when it runs against the clock.
float DoubleAreaOf(const std::vector<vec2>& outline) {
  // Adds up the triangles between the origin and each edge; what lies outside the outline cancels
  // out. A unit square that runs against the clock gives 2.
  float area = 0;
  for (std::size_t i = 0; i < outline.size(); ++i) area += TurnOf(vec2(0), outline[i], outline[(i + 1) % outline.size()]);
  return area;
}

// A quarter or half of a circle as an outline for the lathe; angles are parts of the whole circle, 0 pointing outwards.
void AddArcTo(std::vector<vec2>& outline, vec2 centre, float radius, float from, float to, int steps) {
  for (int step = 0; step <= steps; ++step) {
    const float angle = wholeCircle * glm::mix(from, to, static_cast<float>(step) / steps);
    const vec2 point = centre + radius * vec2(std::cos(angle), std::sin(angle));
    // At a pole the cosine is not quite 0. Setting it to exactly 0 brings all corners of that row
    // to one place, so that Connect can leave out the empty triangles there.
    outline.emplace_back(point.x < radius * 1e-4f ? 0 : point.x, point.y);
  }
}

}  // namespace

// --- Pieces ---

MeshBuilder MeshBuilder::Ball(vec3 size, int sides) {
  std::vector<vec2> outline;
  // Half a circle from the lower pole to the upper one, with about half as many steps as there are
  // sides and never fewer than two. The ball is 1 across before Scale, so size is its full extent.
  AddArcTo(outline, {0, 0}, 0.5f, -0.25f, 0.25f, std::max((sides + 1) / 2, 2));
  return Lathe(outline, sides).Scale(size);
}

MeshBuilder MeshBuilder::Box(vec3 size, float bevel) {
  const vec3 half = size * 0.5f;
  // A bevel can be at most half of the shortest edge; there the flat middle has shrunk to nothing.
  bevel = std::min({bevel, half.x, half.y, half.z});
  MeshBuilder box;
  for (const vec3& turn : {vec3(0), vec3(0, 90, 0), vec3(0, 180, 0), vec3(0, 270, 0), vec3(90, 0, 0), vec3(270, 0, 0)}) {
    // Each side has its flat middle, and half of the rounding about that.
    const int cells = bevel > 0 ? 3 : 1;
    // With three cells the corners lie at -1, -1/3, 1/3 and 1. None is 0, so the sign below sends
    // each one to a corner of the inner box. Rounding turns 1/3 into 0 and keeps 1: (1/3, 1/3, -1)
    // gets the flat normal (0, 0, -1), while (1, 1/3, -1) gets one halfway round the edge.
    MeshBuilder side = Sheet(cells, cells, [](vec2 at) { return vec3(at * 2.0f - 1.0f, -1); }).Turn(turn);
    for (MeshVertex& vertex : side.vertices) {
      const vec3 inner = glm::sign(vertex.position) * (half - bevel);
      // Without a bevel the sheet's own normals stay, and the edges are sharp.
      if (bevel > 0) vertex.normal = Normalized(glm::round(vertex.position));
      vertex.position = inner + vertex.normal * bevel;
    }
    box.Add(side);
  }
  return box;
}

// The radius reaches to the middle of the thickness. The arc is a whole circle whose first and
// last points coincide on the inner side; Smooth joins the normals there.
MeshBuilder MeshBuilder::Ring(float radius, float thickness, int sides) {
  std::vector<vec2> outline;
  AddArcTo(outline, {radius, 0}, thickness / 2, -0.5f, 0.5f, std::clamp(sides / 3, 4, 8));
  return Lathe(outline, sides).Smooth();
}

// Stands on the ground and is as high as asked, but never lower than a ball of its radius. The
// straight side is simply the gap between the two arcs; when they meet, their shared row has no
// height and Connect leaves it out.
MeshBuilder MeshBuilder::Capsule(float radius, float height, int sides) {
  std::vector<vec2> outline;
  const int steps = std::max(sides / 4, 2);
  AddArcTo(outline, {0, radius}, radius, -0.25f, 0, steps);
  AddArcTo(outline, {0, std::max(height - radius, radius)}, radius, 0, 0.25f, steps);
  return Lathe(outline, sides).Smooth();
}

// Each rim is given twice, so that it has two rows of vertices with normals of their own. With a
// single row the light would run smoothly over the edge.
MeshBuilder MeshBuilder::Cylinder(float radius, float height, int sides) {
  return Lathe({{0, 0}, {radius, 0}, {radius, 0}, {radius, height}, {radius, height}, {0, height}}, sides);
}

MeshBuilder MeshBuilder::Cone(float radius, float height, int sides) {
  return Lathe({{0, 0}, {radius, 0}, {radius, 0}, {0, height}}, sides);
}

// Turns an outline about the y axis; x is the distance from it. Outside, the outline must run
// upwards, as the normal is taken to the right of its way: a step up (0, 1) gives (1, 0),
// outwards. Run downwards, the piece would be inside out.
MeshBuilder MeshBuilder::Lathe(const std::vector<vec2>& outline, int sides) {
  MeshBuilder piece;
  const int last = static_cast<int>(outline.size()) - 1;
  for (int row = 0; row <= last; ++row) {
    const vec2 point = outline[row];
    // The sum of the step before and the step after. At the ends and at doubled points one of them
    // has no length, so that only the other one counts.
    const vec2 along = Normalized(point - outline[std::max(row - 1, 0)]) + Normalized(outline[std::min(row + 1, last)] - point);
    vec2 out = Normalized(vec2(along.y, -along.x));
    // A blunt end closes smoothly; the tip of a cone keeps the normals of its sides.
    if (point.x == 0 && std::abs(out.y) > 0.8f) out = {0, glm::sign(out.y)};
    for (int side = 0; side <= sides; ++side) {
      // The last column takes angle 0 again and not the whole circle, so that it lies exactly on
      // the first. It is still a column of its own, since its u is 1 and not 0.
      const float angle = wholeCircle * (side % sides) / sides;
      const vec3 round(-std::sin(angle), 0, std::cos(angle));
      piece.vertices.push_back({.position = round * point.x + vec3(0, point.y, 0),
                                .normal = round * out.x + vec3(0, out.y, 0),
                                .uv = {static_cast<float>(side) / sides, static_cast<float>(row) / std::max(last, 1)}});
    }
  }
  piece.ConnectGrid(0, sides, last);
  return piece;
}

MeshBuilder MeshBuilder::Tube(const std::vector<Joint>& path, int sides) {
  // One joint has no direction, so there is nothing to build.
  if (path.size() < 2) return {};
  const int last = static_cast<int>(path.size()) - 1;
  // Each ring is turned on from the one before, so that the tube does not twist.
  std::vector<Engine::quat> turns;
  // Begins upright and is carried from joint to joint by the turn between the old direction and
  // the new one.
  Engine::quat turn(1, 0, 0, 0);
  for (int i = 0; i <= last; ++i) {
    const vec3 along = Normalized(path[i].at - path[std::max(i - 1, 0)].at) + Normalized(path[std::min(i + 1, last)].at - path[i].at);
    turn = Engine::TurnBetween(turn * Engine::Axis::Up, along) * turn;
    turns.push_back(turn);
  }
  // Two more rows than the path has steps: the first and last are single points, 0.45 of the
  // radius beyond the ends, and close the tube with blunt tips. A path of 3 joints gives rows -1
  // to 3.
  return Sheet(sides, last + 2, [&](vec2 at) {
    // Sheet passes shares of 0 to 1, so row and side are won back by rounding; cutting off could
    // slip to the one before.
    const int row = static_cast<int>(std::lround(at.y * (last + 2))) - 1, joint = std::clamp(row, 0, last);
    const float angle = wholeCircle * (std::lround(at.x * sides) % sides) / sides;
    const vec3 out = row == joint ? vec3(-std::sin(angle), 0, std::cos(angle)) : vec3(0, 0.45f * (row - joint), 0);
    return path[joint].at + turns[joint] * out * path[joint].radius;
  });
}

MeshBuilder MeshBuilder::Plate(const std::vector<vec2>& outline, float thickness) {
  std::vector<vec2> round = outline;
  // The outline is made to run with the clock, which makes the front look towards -z, where it
  // lies. Triangulate keeps that order, and the back takes its corners the other way round.
  if (DoubleAreaOf(round) > 0) std::ranges::reverse(round);
  const auto front = [&](std::size_t i) { return vec3(round[i % round.size()], -thickness / 2); };
  const auto back = [&](std::size_t i) { return vec3(round[i % round.size()], thickness / 2); };
  MeshBuilder plate;
  for (const auto& [a, b, c] : Triangulate(round)) plate.AddTriangle(front(a), front(b), front(c)).AddTriangle(back(c), back(b), back(a));
  // Two triangles for each edge close the rim. The last edge needs i + 1 to wrap round, which
  // front and back do. AddTriangle shares no vertices, so all edges stay sharp.
  for (std::size_t i = 0; i < round.size(); ++i)
    plate.AddTriangle(front(i), back(i), back(i + 1)).AddTriangle(front(i), back(i + 1), front(i + 1));
  return plate;
}

MeshBuilder MeshBuilder::Sheet(int columns, int rows, const std::function<vec3(vec2)>& place) {
  // The place gets the share of the way across and up, both from 0 to 1, so columns and rows must
  // be at least 1. A sheet with x across and y upwards looks towards -z.
  MeshBuilder sheet;
  for (int row = 0; row <= rows; ++row)
    for (int column = 0; column <= columns; ++column) {
      const vec2 at = vec2(column, row) / vec2(columns, rows);
      sheet.vertices.push_back({.position = place(at), .uv = at});
    }
  sheet.ConnectGrid(0, columns, rows);
  return sheet.Smooth();
}

// --- Shaping ---

MeshBuilder& MeshBuilder::Move(vec3 offset) {
  for (MeshVertex& vertex : vertices) vertex.position += offset;
  return *this;
}
MeshBuilder& MeshBuilder::Turn(vec3 degrees) { return Transform(glm::mat4_cast(Engine::FromEuler(degrees))); }
MeshBuilder& MeshBuilder::Scale(vec3 factors) { return Transform(glm::scale(Engine::mat4(1), factors)); }

MeshBuilder& MeshBuilder::Transform(const Engine::mat4& matrix) {
  const glm::mat3 turn(matrix);
  // Mirroring turns the order of the corners round, and the cofactors then give normals that point
  // inwards. InsideOut at the end puts both right: under Scale(-1, 1, 1) a normal (1, 0, 0) stays
  // as it is until it is negated.
  const bool mirrors = glm::determinant(turn) < 0;
  // Normals turn by the cofactors, which a piece that is pressed flat has too.
  const glm::mat3 cofactors(glm::cross(turn[1], turn[2]), glm::cross(turn[2], turn[0]), glm::cross(turn[0], turn[1]));
  for (MeshVertex& vertex : vertices) {
    // Only turn, scale and offset of the matrix are used; its last row is passed over.
    vertex.position = turn * vertex.position + vec3(matrix[3]);
    const vec3 normal = cofactors * vertex.normal;
    if (const float length = glm::length(normal); length > 0) vertex.normal = normal / length;
  }
  return mirrors ? InsideOut() : *this;
}

MeshBuilder& MeshBuilder::Warp(const std::function<vec3(vec3)>& place) {
  // The old normals no longer fit, so they are made anew. Smooth goes by place, which also rounds
  // off edges that were sharp before; call Flat afterwards to have facets.
  for (MeshVertex& vertex : vertices) vertex.position = place(vertex.position);
  return Smooth();
}

MeshBuilder& MeshBuilder::Roughen(float reach, std::uint32_t seed) {
  return Warp([=](vec3 position) {
    std::uint32_t state = seed;
    // The shift hangs on nothing but the seed and the rounded place, so corners that lie together
    // move together and no seam tears open.
    for (const std::int32_t part : CornerPlaceOf(position)) state = (state ^ static_cast<std::uint32_t>(part)) * 0x9e3779b1u + 0x7f4a7c15u;
    for (int axis = 0; axis < 3; ++axis) {
      state = (state ^ state >> 15) * 0x85ebca6bu;
      // The upper 16 bits give a number from -1 to just under 1: 49152 / 32768 - 1 = 0.5, half of
      // the reach along this axis.
      position[axis] += reach * (static_cast<float>(state >> 16) / 32768 - 1);
    }
    return position;
  });
}

MeshBuilder& MeshBuilder::Flat() {
  std::vector<MeshVertex> facets;
  for (std::size_t triangle = 0; triangle < materials.size(); ++triangle) {
    // The tiny step upwards keeps a triangle without area from being divided by 0; its normal
    // points up instead. Smooth and AddTriangle do the same.
    const vec3 normal = glm::normalize(FaceOf(triangle) + vec3(0, 1e-15f, 0));
    for (std::size_t corner = 0; corner < 3; ++corner) facets.emplace_back(vertices[corners[triangle * 3 + corner]]).normal = normal;
  }
  vertices = std::move(facets);
  // Each triangle now owns three vertices in a row, so the corners simply count up. There are
  // already three for each triangle.
  std::iota(corners.begin(), corners.end(), 0u);
  return *this;
}

MeshBuilder& MeshBuilder::Smooth() {
  std::map<CornerPlace, vec3> sums;
  std::vector<vec3*> sumOf;
  // A map does not move its entries when others are added, so these pointers stay good.
  for (const MeshVertex& vertex : vertices) sumOf.push_back(&sums.try_emplace(CornerPlaceOf(vertex.position), 0).first->second);
  for (std::size_t triangle = 0; triangle < materials.size(); ++triangle) {
    const vec3 face = FaceOf(triangle);
    // A face is as long as twice its area, so large triangles weigh more in the shared normal than
    // small ones.
    for (std::size_t corner = 0; corner < 3; ++corner) *sumOf[corners[triangle * 3 + corner]] += face;
  }
  for (std::size_t i = 0; i < vertices.size(); ++i) vertices[i].normal = glm::normalize(*sumOf[i] + vec3(0, 1e-15f, 0));
  return *this;
}

MeshBuilder& MeshBuilder::KeepTriangles(const std::function<bool(vec3, vec3)>& isWanted) {
  // Moves the wanted triangles forwards in place; kept never overtakes triangle, so nothing unread
  // is overwritten. Each triangle is asked about once and in order, which KeepSeen and CutOutDomes
  // need for their counters. The vertices all stay and still count in Bounds, but Build takes only
  // those that a triangle uses.
  std::size_t kept = 0;
  for (std::size_t triangle = 0; triangle < materials.size(); ++triangle) {
    if (!isWanted(vertices[corners[triangle * 3]].position, FaceOf(triangle))) continue;
    for (std::size_t corner = 0; corner < 3; ++corner) corners[kept * 3 + corner] = corners[triangle * 3 + corner];
    materials[kept++] = materials[triangle];
  }
  corners.resize(kept * 3);
  materials.resize(kept);
  return *this;
}

MeshBuilder& MeshBuilder::KeepSeen(const std::vector<Eye>& eyes) {
  std::vector<bool> isSeen(materials.size());
  // Only material 0 is put to the test; triangles of other materials are kept from the start.
  for (std::size_t triangle = 0; triangle < materials.size(); ++triangle) isSeen[triangle] = materials[triangle] != 0;
  for (const Eye& eye : eyes) Look(eye, isSeen);
  std::size_t triangle = 0;
  return KeepTriangles([&](vec3, vec3) { return isSeen[triangle++]; });
}

// Takes a picture in which every pixel has the number of its triangle.
void MeshBuilder::Look(const Eye& eye, std::vector<bool>& isSeen) const {
  constexpr vec2 size(540, 1260);  // as long as the longest phone
  constexpr float halfWidth = 0.25f, nearest = 1;
  const Engine::quat turn = glm::conjugate(Engine::FromEuler(eye.pitch, 0, 0));
  std::vector<vec3> places;  // pixels, and one by the distance
  for (const MeshVertex& vertex : vertices) {
    const vec3 way = turn * (vertex.position - eye.at);
    // x and y are divided by the distance, and halfWidth reaches the edge of the picture: (0.5, 0,
    // 4) gives 0.125 / 0.25 * 270 + 270 = 405. The nearness 1 / z is kept because it changes
    // evenly across the picture, as the distance does not. 0 marks what is too near or behind the
    // eye.
    places.emplace_back(vec2(way) / way.z / halfWidth * size.x / 2.0f + size / 2.0f, way.z < nearest ? 0 : 1 / way.z);
  }
  std::vector<std::pair<float, std::uint32_t>> pixels(std::size_t(size.x * size.y));
  for (std::uint32_t triangle = 0; triangle < materials.size(); ++triangle) {
    const vec3 &a = places[corners[triangle * 3]], &b = places[corners[triangle * 3 + 1]], &c = places[corners[triangle * 3 + 2]];
    // With a corner that has no place in the picture the triangle cannot be drawn, so it is kept.
    const bool isBesideEye = a.z == 0 || b.z == 0 || c.z == 0;
    if (isBesideEye) isSeen[triangle] = true;
    const float area = TurnOf(a, b, c);
    // Leaves out what turns its back to the eye or is seen edge-on. Triangles of other materials
    // are not drawn either, so they hide nothing.
    if (isBesideEye || area >= 0 || materials[triangle] != 0) continue;
    const vec2 least = glm::ceil(glm::max(glm::min(glm::min(vec2(a), vec2(b)), vec2(c)), vec2(0)));
    const vec2 most = glm::min(glm::max(glm::max(vec2(a), vec2(b)), vec2(c)), size - 1.0f);
    for (float y = least.y; y <= most.y; ++y)
      for (float x = least.x; x <= most.x; ++x) {
        // The shares of a, b and c at this pixel, which add up to 1; if one is below 0, the pixel
        // lies outside. They weigh the nearness of the three corners.
        const vec3 shares = vec3(TurnOf(b, c, {x, y}), TurnOf(c, a, {x, y}), TurnOf(a, b, {x, y})) / area;
        const std::pair here(glm::dot(shares, vec3(a.z, b.z, c.z)), triangle);
        auto& pixel = pixels[std::size_t(y * size.x + x)];
        // The greater nearness wins the pixel; between equals it is the higher number, so the
        // result does not waver.
        if (std::min({shares.x, shares.y, shares.z}) >= 0 && here > pixel) pixel = here;
      }
  }
  for (const auto& [near, triangle] : pixels)
    if (near > 0) isSeen[triangle] = true;
}

MeshBuilder& MeshBuilder::CutOutDomes(const std::vector<Dome>& domes) {
  constexpr float flatSides = 0.85f;  // between their corners they are so much nearer to the middle
  std::vector<bool> isInside(materials.size());
  for (const Dome& dome : domes) {
    // With radii of 2 only what lies within 1.7 is cut, so that nothing vanishes that the dome's
    // flat sides leave open.
    const vec3 reach = dome.radii * flatSides;
    const auto isCovered = [&](std::uint32_t corner) {
      // Measured so that the dome becomes a ball of radius 1, of which only the half above the
      // foot counts. All three corners must lie in the same dome; a triangle that reaches out of
      // it stays whole.
      const vec3 place = (vertices[corner].position - dome.foot) / reach;
      return place.y >= 0 && glm::dot(place, place) < 1;
    };
    for (std::size_t triangle = 0; triangle < materials.size(); ++triangle)
      if (!isInside[triangle]) isInside[triangle] = std::ranges::all_of(std::span(corners).subspan(triangle * 3, 3), isCovered);
  }
  std::size_t triangle = 0;
  return KeepTriangles([&](vec3, vec3) { return !isInside[triangle++]; });
}

MeshBuilder& MeshBuilder::InsideOut() {
  for (MeshVertex& vertex : vertices) vertex.normal = -vertex.normal;
  // Swapping two corners turns the front round, in step with the normals.
  for (std::size_t i = 0; i < corners.size(); i += 3) std::swap(corners[i + 1], corners[i + 2]);
  return *this;
}

// --- Looks ---

MeshBuilder& MeshBuilder::Paint(const Colour& colour) {
  const Engine::PackedColour packed = Engine::Pack(colour);
  for (MeshVertex& vertex : vertices) vertex.colour = packed;
  return *this;
}

MeshBuilder& MeshBuilder::Paint(const Colour& bottom, const Colour& top) {
  const Engine::Bounds bounds = Bounds();
  // A flat piece has no height; the small number avoids dividing by 0, and all of it gets the
  // bottom colour.
  const float lowest = bounds.Min().y, height = std::max(bounds.Size().y, 1e-6f);
  return Paint([&](const MeshVertex& vertex) { return Engine::Lerp(bottom, top, (vertex.position.y - lowest) / height); });
}

MeshBuilder& MeshBuilder::Paint(const std::function<Colour(const MeshVertex&)>& colour) {
  for (MeshVertex& vertex : vertices) vertex.colour = Engine::Pack(colour(vertex));
  return *this;
}

MeshBuilder& MeshBuilder::Glow(float amount) {
  // The lowest bit of the byte is a mark of its own, which Unlined sets and Lined clears. Any glow
  // sets it: 0.5 gives 128 and with the mark 129. Glow overwrites the whole byte, so Unlined and
  // Lined must come after it.
  for (MeshVertex& vertex : vertices) vertex.glow = In255ths(amount) | (amount > 0);
  return *this;
}

MeshBuilder& MeshBuilder::Unlined() {
  for (MeshVertex& vertex : vertices) vertex.glow |= 1;
  return *this;
}

MeshBuilder& MeshBuilder::Lined() {
  for (MeshVertex& vertex : vertices) vertex.glow -= vertex.glow % 2;
  return *this;
}

MeshBuilder& MeshBuilder::UseMaterial(int place) {
  std::ranges::fill(materials, static_cast<std::uint8_t>(place));
  return *this;
}

// --- Bones ---

MeshBuilder& MeshBuilder::Bind(int bone) {
  return Bind([bone](vec3) { return Weight{bone, bone, 0}; });
}

MeshBuilder& MeshBuilder::Bind(int bone, int otherBone, vec3 from, vec3 to) {
  // Divided by the squared length, so that the product below is 0 at from and 1 at to; beyond them
  // smoothstep holds the ends. From y = 0 to 2, a corner at 0.5 has 0.25 and gets a share of
  // 0.156. If both places are the same, the first bone has everything.
  const vec3 across = (to - from) / std::max(glm::dot(to - from, to - from), 1e-12f);
  return Bind([=](vec3 position) { return Weight{bone, otherBone, glm::smoothstep(0.0f, 1.0f, glm::dot(position - from, across))}; });
}

MeshBuilder& MeshBuilder::Bind(const std::function<Weight(vec3)>& weight) {
  for (MeshVertex& vertex : vertices) {
    const Weight found = weight(vertex.position);
    // Bones are kept in a byte each, so their numbers must stay below 256.
    vertex.bone = static_cast<std::uint8_t>(found.bone);
    vertex.otherBone = static_cast<std::uint8_t>(found.otherBone);
    vertex.otherShare = In255ths(found.otherShare);
  }
  return *this;
}

// --- Putting together ---

MeshBuilder& MeshBuilder::Add(const MeshBuilder& piece) {
  // A vector must not be given a range of its own to insert, so a piece that is added to itself is
  // copied first.
  if (&piece == this) return Add(MeshBuilder(piece));
  const auto first = static_cast<std::uint32_t>(vertices.size());
  vertices.insert(vertices.end(), piece.vertices.begin(), piece.vertices.end());
  // The piece counts its corners from 0; here they begin behind the vertices that were there
  // before.
  for (const std::uint32_t corner : piece.corners) corners.push_back(first + corner);
  materials.insert(materials.end(), piece.materials.begin(), piece.materials.end());
  return *this;
}

MeshBuilder& MeshBuilder::AddTriangle(vec3 a, vec3 b, vec3 c, const Colour& colour) {
  const vec3 normal = glm::normalize(glm::cross(b - a, c - b) + vec3(0, 1e-15f, 0));
  const Engine::PackedColour packed = Engine::Pack(colour);
  const auto corner = [&](vec3 at) { return MeshVertex{.position = at, .normal = normal, .uv = vec2(at), .colour = packed}; };
  return AddTriangle(corner(a), corner(b), corner(c));
}

MeshBuilder& MeshBuilder::AddTriangle(const MeshVertex& a, const MeshVertex& b, const MeshVertex& c) {
  const auto first = static_cast<std::uint32_t>(vertices.size());
  vertices.insert(vertices.end(), {a, b, c});
  Connect(first, first + 1, first + 2);
  return *this;
}

// A triangle with two corners at one place, as at a pole, is left out.
void MeshBuilder::Connect(std::uint32_t a, std::uint32_t b, std::uint32_t c) {
  const vec3 &first = vertices[a].position, &second = vertices[b].position, &third = vertices[c].position;
  // Compared exactly, which is why Lathe and AddArcTo take care to hit the same place. The
  // vertices stay even if the triangle is left out.
  if (first == second || second == third || third == first) return;
  corners.insert(corners.end(), {a, b, c});
  materials.push_back(0);
}

void MeshBuilder::ConnectGrid(std::uint32_t first, int columns, int rows) {
  for (int row = 0; row < rows; ++row)
    for (int column = 0; column < columns; ++column) {
      // A row has one vertex more than columns. With 8 columns, row 1 and column 2 give 11, and 20
      // for the one above.
      const std::uint32_t low = first + row * (columns + 1) + column, high = low + columns + 1;
      Connect(low, high, high + 1);
      Connect(low, high + 1, low + 1);
    }
}

// Points out of its front, as long as twice its area.
vec3 MeshBuilder::FaceOf(std::size_t triangle) const {
  const auto corner = [&](std::size_t i) { return vertices[corners[triangle * 3 + i]].position; };
  return glm::cross(corner(1) - corner(0), corner(2) - corner(1));
}

Engine::Bounds MeshBuilder::Bounds() const {
  if (vertices.empty()) return {};
  vec3 min = vertices.front().position, max = min;
  for (const MeshVertex& vertex : vertices) min = glm::min(min, vertex.position), max = glm::max(max, vertex.position);
  return Engine::Bounds::FromCorners(min, max);
}

Engine::MeshData MeshBuilder::Build(std::vector<Engine::MeshBone> bones) const {
  // Divided by infinity every place comes to square 0, so the triangles are parted by material
  // alone.
  Engine::MeshData mesh = BuildInSquares(std::numeric_limits<float>::infinity());
  mesh.bones = std::move(bones);
  return mesh;
}

Engine::MeshData MeshBuilder::BuildInSquares(float side) const {
  std::map<std::array<int, 3>, std::vector<std::uint32_t>> groups;  // by material and square
  for (std::uint32_t triangle = 0; triangle < materials.size(); ++triangle) {
    const vec3& at = vertices[corners[triangle * 3]].position;
    // The first corner decides on the square, so a triangle may reach over its edge. The map sorts
    // by material first, then by z and x, and the sub-meshes follow that order.
    groups[{materials[triangle], static_cast<int>(std::floor(at.z / side)), static_cast<int>(std::floor(at.x / side))}].push_back(triangle);
  }
  Engine::MeshData mesh;
  std::unordered_map<std::string_view, std::uint32_t> places;
  for (const auto& [group, triangles] : groups) {
    mesh.subMeshes.push_back({.first = static_cast<std::uint32_t>(mesh.triangles.size() / 3),
                              .count = static_cast<std::uint32_t>(triangles.size()),
                              .material = static_cast<std::uint32_t>(group[0])});
    for (const std::uint32_t triangle : triangles)
      for (const std::uint32_t corner : std::span(corners).subspan(triangle * 3, 3)) {
        // Vertices are welded when all their bytes agree, so a seam with another normal, colour or
        // uv stays double. The new number is the present size, which is right only because the
        // push follows at once. The keys are views, so the vertices must not change meanwhile.
        const auto [place, isNew] = places.emplace(Engine::AsText(std::as_bytes(std::span(&vertices[corner], 1))), mesh.vertices.size());
        if (isNew) mesh.vertices.push_back(vertices[corner]);
        mesh.triangles.push_back(place->second);
      }
  }
  return mesh;
}

bool CrossesItself(const std::vector<vec2>& outline) {
  for (std::size_t one = 0; one < outline.size(); ++one)
    for (std::size_t other = one + 2; other < outline.size(); ++other) {
      const vec2 a = outline[one], b = outline[one + 1], c = outline[other], d = outline[(other + 1) % outline.size()];
      // Two edges cross when each has the other's ends on different sides. Touching gives 0 and
      // does not count, which also spares the last edge and the first, as they share a corner.
      if (TurnOf(a, b, c) * TurnOf(a, b, d) < 0 && TurnOf(c, d, a) * TurnOf(c, d, b) < 0) return true;
    }
  return false;
}

// Cuts off one ear after the other: a corner that sticks out and holds no other.
std::vector<std::array<std::uint32_t, 3>> Triangulate(const std::vector<vec2>& outline) {
  // Makes the tests below work for both directions; the triangles run the same way as the outline.
  const float way = DoubleAreaOf(outline) < 0 ? -1.0f : 1.0f;
  std::vector<std::uint32_t> left(outline.size());
  std::iota(left.begin(), left.end(), 0u);
  std::vector<std::array<std::uint32_t, 3>> triangles;
  // The tries count the corners refused in a row. Once all that are left have been refused, as can
  // happen when the outline crosses itself, it stops with the triangles found so far. A plain
  // square gives two.
  for (std::size_t at = 0, tries = 0; left.size() >= 3 && tries < left.size();) {
    at %= left.size();
    const std::array ear{left[(at + left.size() - 1) % left.size()], left[at], left[(at + 1) % left.size()]};
    const vec2 a = outline[ear[0]], b = outline[ear[1]], c = outline[ear[2]];
    const auto isInside = [&](std::uint32_t other) {
      const vec2 point = outline[other];
      // Corners at the very place of one of the ear's own do not count, so an outline may touch
      // itself. One that lies on an edge of the ear does.
      return point != a && point != b && point != c && way * TurnOf(a, b, point) >= 0 && way * TurnOf(b, c, point) >= 0 &&
             way * TurnOf(c, a, point) >= 0;
    };
    if (way * TurnOf(a, b, c) <= 0 || std::ranges::any_of(left, isInside)) {
      ++at, ++tries;
      continue;
    }
    triangles.push_back(ear);
    left.erase(left.begin() + at);
    tries = 0;
  }
  return triangles;
}

}  // namespace Radez::QV::Tools
