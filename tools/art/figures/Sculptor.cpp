/*
 * Turns the shapes of a figure, one after another, into triangles and joins them to one mesh with
 * the colours and bones of their points. Solid shapes become a skin over rings, or a plate;
 * painted ones are shot point by point at the solids made before them, so the order of the shapes
 * matters. Tubes, lathes, plates, patches and strokes alike take their way from stations laid
 * through the points. Paint gathers in a mesh of its own that is put behind the solids at the end,
 * and the bind poses come last.
 */
#include "tools/art/figures/Sculptor.h"

#include <numbers>

#include "tools/art/MeshBuilder.h"
#include "tools/drawing/Drawing.h"

namespace Radez::QV::Tools::Figures {
namespace {

using Engine::MeshData;
using Engine::MeshVertex;
using Engine::Normalized;
using Engine::vec4;

constexpr float fullTurn = 2 * std::numbers::pi_v<float>;
constexpr float paintLift = 0.003f, paintLayer = 0.002f;  // enough for the depth of a camera at the battle's distance
constexpr float highestPaint = 0.012f;

// A place on the way along a shape's points.
struct Station {
  vec3 at;
  float radius;
  // The first ends the strip of skin that arrives here, the second begins the one that leaves.
  // They differ only at a point where an unfading shape changes colour, which gives a hard edge.
  Colour colourBefore, colourAfter;
  int bone, otherBone;
  float otherShare;
};

// An open way gets its steps for each span and one station more for the last point; a closed one
// also runs back to its first point. Three points with 4 steps give 9 stations open and 12 closed.
std::vector<Station> StationsOf(const Shape& shape, int fineness, bool isClosed = false) {
  const int count = static_cast<int>(shape.points.size()), steps = shape.isSharp ? shape.steps : shape.steps * fineness;
  const auto pointAt = [&](int index) -> const Shape::Point& {
    return shape.points[isClosed ? (index + count) % count : std::clamp(index, 0, count - 1)];
  };
  const auto placeOf = [&](int index) { return vec4(pointAt(index).at, pointAt(index).radius); };
  // No longer than the nearer neighbour is far, or the curve would overshoot where points stand close.
  const auto headingAt = [&](int index, float span) {
    const vec4 before = placeOf(index) - placeOf(index - 1), after = placeOf(index + 1) - placeOf(index), both = before + after;
    const float nearer = std::min(glm::length(before), glm::length(after));
    // A span of 1 beside a neighbour only 0.2 away gives a heading 0.3 long. At an open end the
    // nearer distance is 0 and the span itself is the limit; the 1e-6 is for neighbours that
    // cancel out.
    return both * (std::min(span, nearer > 0 ? nearer * 1.5f : span) / std::max(glm::length(both), 1e-6f));
  };
  std::vector<Station> stations;
  for (int index = 0; index < count; ++index) {
    const Shape::Point &from = pointAt(index), &to = pointAt(index + 1);
    const float span = glm::distance(placeOf(index), placeOf(index + 1));
    for (int step = 0; step < (isClosed || index + 1 < count ? steps : 1); ++step) {
      const float share = static_cast<float>(step) / static_cast<float>(steps), rest = 1 - share;
      // A cubic Hermite curve: it meets both points exactly and leaves each along its heading, so
      // neighbouring spans join without a kink.
      const vec4 curved = glm::mix(placeOf(index), placeOf(index + 1), glm::smoothstep(0.0f, 1.0f, share)) +
                          (headingAt(index, span) * rest - headingAt(index + 1, span) * share) * (share * rest);
      const vec4 place = shape.isSharp ? glm::mix(placeOf(index), placeOf(index + 1), share) : curved;
      const Colour colour = shape.fades ? Mix(from.colour, to.colour, share) : from.colour;
      const Colour before = step == 0 && !shape.fades ? pointAt(index - 1).colour : colour;
      // The curve can swing below 0 near a thin point, and a negative radius would turn the ring
      // over.
      stations.push_back({place, std::max(place.w, 0.0f), before, colour, from.bone, to.bone, share});
    }
  }
  return stations;
}

MeshVertex VertexOf(vec3 position, const Colour& colour, const Station& station) {
  return {.position = position,
          .normal = vec3(0),
          .uv = vec2(0),
          .colour = Engine::Pack(colour),
          .bone = static_cast<std::uint8_t>(station.bone),
          .otherBone = static_cast<std::uint8_t>(station.otherBone),
          .otherShare = static_cast<std::uint8_t>(station.otherShare * 255)};
}

// The closer the squareness is to 1, the further a circle bulges into the corners of its square.
vec2 OnRound(float angle, float square) {
  const vec2 round(std::sin(angle), std::cos(angle));
  // Squareness 1 gives the power 8 and moves the corner at 45 degrees from 0.71, 0.71 out to 0.92,
  // 0.92.
  const float power = 2 + square * 6;
  return round / std::pow(std::pow(std::abs(round.x), power) + std::pow(std::abs(round.y), power), 1 / power);
}

// A skin over rings, each about a station.
class Rings {
public:
  Rings(const Shape& shape, int fineness) : shape(shape), fineness(fineness) {}

  MeshBuilder Ball() {
    Station station = StationsOf(shape, 1).front();
    ChooseSides(1);
    const int rows = std::max(sides * 5 / 8, 3);
    for (int row = 0; row <= rows; ++row) {
      const vec2 place = OnRound(fullTurn / 2 * static_cast<float>(row) / static_cast<float>(rows), shape.square);
      station.at.y = place.y;
      // The sine of half a turn is not quite 0 in floats, so the lower pole is closed by hand.
      station.radius = row == rows ? 0 : place.x;
      rings.push_back({station});
    }
    return Skin();
  }

  MeshBuilder Lathe() {
    for (const Station& station : StationsOf(shape, fineness)) rings.push_back({station});
    ChooseSides(std::ranges::max(shape.points, {}, &Shape::Point::radius).radius);
    MeshBuilder outside = Skin();
    if (!shape.lining) return outside;
    return outside.Add(Skin().Scale(vec3(0.97f, 1, 0.97f)).InsideOut().Paint(*shape.lining).Unlined());
  }

  // Carries the thin direction from ring to ring and only squares it to the way ahead, so a
  // bending tube does not twist about itself.
  MeshBuilder Tube() {
    const std::vector<Station> stations = StationsOf(shape, fineness);
    ChooseSides(std::ranges::max(shape.points, {}, &Shape::Point::radius).radius);
    vec3 thin = shape.across;
    for (std::size_t index = 0; index < stations.size(); ++index) {
      const Station& station = stations[index];
      const vec3 ahead = Normalized(stations[std::min(index + 1, stations.size() - 1)].at - stations[index - (index > 0)].at);
      // A lock takes it anew at each station, pointing away from the origin, so the strand lies
      // flat around it.
      if (shape.kind == Shape::Kind::Lock) thin = station.at;
      thin = Normalized(Engine::ProjectOnPlane(thin, ahead));
      // Nothing is left when the thin direction runs along the way. The slight lean of the axis
      // keeps this from failing for a way straight along x.
      if (thin == vec3(0)) thin = Normalized(glm::cross(ahead, vec3(1, 0.01f, 0)));
      const Ring ring{station, glm::cross(ahead, thin), thin * shape.flat};
      // Skin joins rings in the order they stand, so the cap at the start goes in before its ring
      // and the other after.
      if (index == 0) Close(ring, -ahead, true);
      rings.push_back(ring);
      if (index + 1 == stations.size()) Close(ring, ahead, false);
    }
    return Skin();
  }

private:
  struct Ring {
    Station station;
    vec3 side{1, 0, 0}, front{0, 0, 1};
  };

  void ChooseSides(float radius) {
    const float size = radius * std::max(glm::length(vec3(shape.place[0])), glm::length(vec3(shape.place[2])));
    // A size of 0.1 gives 9 sides, and from about 0.32 on it stays at 18.
    sides = shape.sides > 0 ? std::max(shape.sides, 3) : std::clamp(static_cast<int>(6 + size * 38), 5, 18);
    // A sharp shape with its own number of sides keeps it, or a six-sided prism would turn round.
    if (!shape.isSharp || shape.sides == 0) sides *= fineness;
  }

  // An end of radius 0 is already a tip. With a fineness of 1 a round one gets rings at 45 and 90
  // degrees, moved out by 0.71 and 1 radius; a flat one gets a single ring of radius 0 on the
  // spot.
  void Close(const Ring& end, vec3 outwards, bool isStart) {
    if (end.station.radius == 0) return;
    const int count = shape.hasRoundEnds ? 2 * fineness : 1;
    for (int step = 1; step <= count; ++step) {
      const int number = isStart ? count + 1 - step : step;
      const float angle = fullTurn / 4 * static_cast<float>(number) / static_cast<float>(count);
      Ring ring = end;
      if (shape.hasRoundEnds) ring.station.at += outwards * (end.station.radius * std::sin(angle));
      ring.station.radius *= number == count ? 0 : std::cos(angle);
      rings.push_back(ring);
    }
  }

  vec3 CornerOf(std::size_t row, int column) const {
    const Ring& ring = rings[row];
    // Round a full circle the last column is the first one again, so the seam closes exactly; an
    // open arc needs its own last edge.
    const bool isWhole = shape.arc.y - shape.arc.x >= 360;
    const float share = static_cast<float>(isWhole ? column % sides : column) / static_cast<float>(sides);
    const vec2 round = OnRound(glm::radians(glm::mix(shape.arc.x, shape.arc.y, share)), shape.square) * ring.station.radius;
    // The tips of a hem grow over its last span.
    const float intoHem = 1 - static_cast<float>(rings.size() - 1 - row) / static_cast<float>(shape.steps * fineness);
    // A hem of 8 and 0.1 has tips 0.1 long at shares 0, 1/8 and so on, and none halfway between.
    const float hang = shape.hem.y * std::max(intoHem, 0.0f) * std::abs(1 - 2 * glm::fract(share * shape.hem.x));
    return ring.station.at + ring.side * round.x + ring.front * round.y - vec3(0, hang, 0);
  }

  MeshBuilder Skin() const {
    MeshBuilder skin;
    vec3 middle(0);
    for (const Ring& ring : rings) middle += ring.station.at / static_cast<float>(rings.size());
    float volume = 0;
    const auto add = [&](const MeshVertex& a, const MeshVertex& b, const MeshVertex& c) {
      skin.AddTriangle(a, b, c);
      volume += glm::dot(a.position - middle, glm::cross(b.position - a.position, c.position - b.position));
    };
    for (std::size_t row = 0; row + 1 < rings.size(); ++row)
      for (int column = 0; column < sides; ++column) {
        const Station &from = rings[row].station, &to = rings[row + 1].station;
        const auto near = [&](int at) { return VertexOf(CornerOf(row, at), from.colourAfter, from); };
        const auto far = [&](int at) { return VertexOf(CornerOf(row + 1, at), to.colourBefore, to); };
        // The two halves are split as each other's mirror image.
        const auto [inner, outer] = column * 2 < sides ? std::pair(column, column + 1) : std::pair(column + 1, column);
        // Of 8 columns the first is cut from corner 0 to 1 and the last from 8 to 7. The corners
        // are listed differently in each branch to keep one winding.
        if (inner < outer) {
          add(near(inner), far(inner), far(outer));
          add(near(inner), far(outer), near(outer));
        } else {
          add(near(inner), far(outer), far(inner));
          add(near(inner), near(outer), far(outer));
        }
      }
    // Points may run up or down a shape; a volume below 0 shows that the skin came out facing
    // inwards.
    return volume < 0 ? skin.InsideOut().Smooth() : skin.Smooth();
  }

  const Shape& shape;
  int fineness;
  int sides = 0;
  std::vector<Ring> rings;
};

std::vector<vec2> OutlineOf(const Shape& shape, int fineness) {
  std::vector<vec2> outline;
  for (const Station& station : StationsOf(shape, shape.steps > 1 ? fineness : 1, true)) outline.emplace_back(station.at);
  return outline;
}

// Lays flat triangles on the surfaces that a mesh has so far.
class Brush {
public:
  Brush(const Shape& shape, int fineness, const MeshData& ground) : shape(shape), fineness(fineness), ground(ground) {
    for (std::size_t first = 0; first < ground.triangles.size(); first += 3) {
      const Triangle corners = CornersFrom(first);
      const vec2 places[] = {SeenPlace(corners[0]->position), SeenPlace(corners[1]->position), SeenPlace(corners[2]->position)};
      const vec2 lowest = glm::min(places[0], glm::min(places[1], places[2])),
                 highest = glm::max(places[0], glm::max(places[1], places[2]));
      const vec2 margin = (highest - lowest) * 0.01f + 1e-4f;
      targets.push_back({first, lowest - margin, highest + margin});
    }
  }

  MeshBuilder Oval() {
    const int sides = (shape.sides > 0 ? shape.sides : 10) * fineness, rings = shape.steps * fineness;
    // The last side is the first again, so both find the same entry in the dabs. Ring 0 is one
    // point, and half of each quad there has no area.
    const auto corner = [&](int ring, int side) {
      const float angle = fullTurn * static_cast<float>(side % sides) / static_cast<float>(sides);
      return OnRound(angle, shape.square) * (static_cast<float>(ring) / static_cast<float>(rings));
    };
    for (int ring = 0; ring < rings; ++ring)
      for (int side = 0; side < sides; ++side)
        AddQuad(corner(ring, side), corner(ring + 1, side), corner(ring + 1, side + 1), corner(ring, side + 1));
    return Finish();
  }

  MeshBuilder Patch() {
    const std::vector<vec2> outline = OutlineOf(shape, fineness);
    for (const auto& [a, b, c] : Triangulate(outline)) AddTriangle(outline[a], outline[b], outline[c]);
    return Finish();
  }

  MeshBuilder Stroke() {
    const std::vector<Station> stations = StationsOf(shape, fineness);
    const auto edge = [&](std::size_t index, float side) {
      const vec2 ahead = Normalized(vec2(stations[std::min(index + 1, stations.size() - 1)].at - stations[index - (index > 0)].at));
      return vec2(stations[index].at) + vec2(-ahead.y, ahead.x) * (stations[index].radius * side);
    };
    for (std::size_t index = 0; index + 1 < stations.size(); ++index)
      AddQuad(edge(index, 1), edge(index + 1, 1), edge(index + 1, -1), edge(index, -1));
    return Finish();
  }

private:
  using Triangle = std::array<const MeshVertex*, 3>;
  // A triangle of the ground, and the least rectangle about it as the brush sees it.
  struct Target {
    std::size_t first;
    vec2 lowest, highest;
  };

  Triangle CornersFrom(std::size_t first) const {
    return {&ground.vertices[ground.triangles[first]], &ground.vertices[ground.triangles[first + 1]],
            &ground.vertices[ground.triangles[first + 2]]};
  }
  vec2 SeenPlace(vec3 point) const { return {glm::dot(point, side), glm::dot(point, up)}; }

  // All of it is lifted by as much as its largest triangle would cut into what it lies on.
  MeshBuilder Finish() const {
    // Must come after the last AddTriangle, when the deepest cut is known. A cut of 0.008 lifts
    // the paint by 0.005 more, since 0.003 is in each dab already.
    MeshBuilder paint;
    for (std::array<MeshVertex, 3> corners : triangles) {
      for (MeshVertex& corner : corners) corner.position += corner.normal * std::clamp(deepestCut - paintLift, 0.0f, highestPaint);
      paint.AddTriangle(corners[0], corners[1], corners[2]);
    }
    return paint;
  }

  void AddQuad(vec2 a, vec2 b, vec2 c, vec2 d) {
    AddTriangle(a, b, c);
    AddTriangle(a, c, d);
  }

  // What lies beside the figure is left out.
  void AddTriangle(vec2 first, vec2 second, vec2 third) {
    const std::optional<MeshVertex> a = Dab(first), b = Dab(second), c = Dab(third);
    if (!a || !b || !c) return;
    const bool facesOut = glm::dot(glm::cross(b->position - a->position, c->position - b->position), a->normal) > 0;
    triangles.push_back({*a, facesOut ? *b : *c, facesOut ? *c : *b});
    // Where the ground bulges above the straight edge between two corners, the edge would sink in.
    // Its middle is taken as the measure.
    for (const auto& [from, to] : {std::pair(first, second), {second, third}, {third, first}})
      if (const std::optional<MeshVertex> middle = Dab((from + to) / 2.0f))
        deepestCut = std::max(deepestCut, glm::dot(middle->position - (Dab(from)->position + Dab(to)->position) / 2.0f, middle->normal));
  }

  // Follows a ray through the paint's point to the nearest surface facing it. Both hits and misses
  // are kept, since neighbouring triangles share corners and edges.
  std::optional<MeshVertex> Dab(vec2 point) {
    const auto [entry, isNew] = dabs.try_emplace({point.x, point.y});
    if (!isNew) return entry->second;
    const vec3 origin = vec3(shape.place * vec4(point, 0, 1)) - way * 10.0f;
    const vec2 place = SeenPlace(origin);
    float nearest = std::numeric_limits<float>::max();
    for (const Target& target : targets) {
      if (place.x < target.lowest.x || place.y < target.lowest.y || place.x > target.highest.x || place.y > target.highest.y) continue;
      const Triangle corners = CornersFrom(target.first);
      const vec3 edge = corners[1]->position - corners[0]->position, otherEdge = corners[2]->position - corners[0]->position;
      const vec3 sideways = glm::cross(way, otherEdge), fromCorner = origin - corners[0]->position, upwards = glm::cross(fromCorner, edge);
      const float facing = glm::dot(edge, sideways);
      // This is above 0 only for triangles whose front faces the ray, so backs and edge-on
      // triangles drop out before the division.
      if (facing < 1e-12f) continue;
      const float second = glm::dot(fromCorner, sideways) / facing, third = glm::dot(way, upwards) / facing;
      const float distance = glm::dot(otherEdge, upwards) / facing;
      if (std::min({second, third, 1 - second - third}) < -1e-3f || distance >= nearest) continue;
      nearest = distance;
      entry->second = OnSurface(corners, {1 - second - third, second, third}, origin + way * distance);
    }
    return entry->second;
  }

  // On the round surface that the triangle stands for, or paint would sink into the edges between triangles.
  MeshVertex OnSurface(const Triangle& corners, vec3 shares, vec3 hit) const {
    vec3 normal(0), bulge(0);
    for (int index = 0; index < 3; ++index) {
      normal += corners[index]->normal * shares[index];
      // Each corner's tangent plane pulls the hit halfway towards itself, by that corner's share,
      // so the paint follows the curve that the normals describe.
      bulge += Engine::Project(corners[index]->position - hit, corners[index]->normal) * (shares[index] * 0.5f);
    }
    MeshVertex vertex = *corners[shares.x > shares.y && shares.x > shares.z ? 0 : shares.y > shares.z ? 1 : 2];
    vertex.normal = Normalized(normal);
    // Layer 2 lies 0.007 above the ground, so it covers layers 0 and 1.
    vertex.position = hit + bulge + vertex.normal * (paintLift + paintLayer * static_cast<float>(shape.layer));
    vertex.colour = Engine::Pack(shape.points[0].colour);
    if (const int bone = shape.points[0].bone; bone >= 0) vertex.bone = vertex.otherBone = static_cast<std::uint8_t>(bone);
    return vertex;
  }

  const Shape& shape;
  int fineness;
  const MeshData& ground;
  // Fields are set up in the order they stand, so the shape must come before these. For an
  // unturned place, up is -y; it is enough that ground and paint are measured alike.
  const vec3 way = -Normalized(vec3(shape.place[2])), side = Normalized(glm::cross(way, vec3(shape.place[1]))), up = glm::cross(way, side);
  std::vector<Target> targets;
  std::map<std::pair<float, float>, std::optional<MeshVertex>> dabs;
  std::vector<std::array<MeshVertex, 3>> triangles;
  float deepestCut = 0;
};

// Paint is not transformed: its points were put through the place before they were shot at the
// ground.
MeshBuilder FormOf(const Shape& shape, int fineness, const MeshData& ground) {
  switch (shape.kind) {
    case Shape::Kind::Ball: return Rings(shape, fineness).Ball().Transform(shape.place);
    case Shape::Kind::Lathe: return Rings(shape, fineness).Lathe().Transform(shape.place);
    case Shape::Kind::Tube:
    case Shape::Kind::Lock: return Rings(shape, fineness).Tube().Transform(shape.place);
    case Shape::Kind::Plate:
      return MeshBuilder::Plate(OutlineOf(shape, fineness), shape.thickness)
          .Smooth()
          .Paint(shape.points[0].colour)
          .Bind(shape.points[0].bone)
          .Transform(shape.place);
    case Shape::Kind::Oval: return Brush(shape, fineness, ground).Oval();
    case Shape::Kind::Patch: return Brush(shape, fineness, ground).Patch();
    case Shape::Kind::Stroke: return Brush(shape, fineness, ground).Stroke();
  }
  return {};
}

void FadeDownwards(MeshBuilder& form, const Colour& below) {
  const Engine::Bounds bounds = form.Bounds();
  // Runs after the place is applied, so downwards is the figure's own. The top keeps its colour
  // and the lowest vertex gets the new one; the floor on the height is for flat forms.
  const float top = bounds.Max().y, height = std::max(top - bounds.Min().y, 1e-6f);
  form.Paint([&](const MeshVertex& vertex) { return Mix(Engine::Unpacked(vertex.colour), below, (top - vertex.position.y) / height); });
}

void Append(MeshData& whole, const MeshData& part) {
  // The corners are shifted by the vertices already there, so this must run before those of the
  // part are added.
  for (const std::uint32_t corner : part.triangles) whole.triangles.push_back(corner + static_cast<std::uint32_t>(whole.vertices.size()));
  whole.vertices.insert(whole.vertices.end(), part.vertices.begin(), part.vertices.end());
}

}  // namespace

MeshData Sculpt(const Figure& figure, int fineness) {
  if (figure.delivered) return figure.delivered->mesh;
  MeshData solid, paint;
  for (const Shape& shape : figure.shapes) {
    // Paint sees only the solids made so far, so a shape must stand after those it is painted on.
    // Other paint is not ground; the layers settle what lies on top.
    MeshBuilder form = FormOf(shape, fineness, solid);
    if (form.TriangleCount() == 0) continue;
    if (shape.below) FadeDownwards(form, *shape.below);
    if (shape.glow > 0) form.Glow(shape.glow).Lined();
    // Last, so it also takes back the line that a glow has just given.
    if (!shape.isLined || shape.IsPainted()) form.Unlined();
    Append(shape.IsPainted() ? paint : solid, form.Build());
  }
  Append(solid, paint);
  if (figure.rig.bones.size() > 1) solid.bones = figure.rig.BindPoses();
  return solid;
}

}  // namespace Radez::QV::Tools::Figures
