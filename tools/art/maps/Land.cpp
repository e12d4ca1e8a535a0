/*
 * Reads the shapes of the ground plan, and tells for a point how far it is from them and how high
 * the ground lies there. Distances come from Shape::Distance, negative inside, which DistanceUpTo
 * spares where the shape's box already rules it out. Shapes are united by the least distance, and
 * pits are cut out by std::max with the negated one. HeightAt and the bounds need at least one
 * floor, which Land::Read insists on.
 */
#include "tools/art/maps/Land.h"

#include "tools/art/MeshBuilder.h"
#include "tools/art/maps/Chance.h"

namespace Radez::QV::Tools::MapKit {
namespace {

// Distances are not told apart beyond it.
constexpr float farAway = 12;

// Every corner is cut off, by no more than the reach.
std::vector<vec2> WithCornersCut(const std::vector<vec2>& points, bool isClosed, float reach) {
  std::vector<vec2> cut;
  for (std::size_t index = 0; index < points.size(); ++index) {
    const vec2 corner = points[index];
    if (!isClosed && (index == 0 || index + 1 == points.size())) {
      cut.push_back(corner);
      continue;
    }
    // The earlier neighbour comes first, which keeps the order along the outline. With a reach of
    // 2, a side of 4 m is cut 1 m from its corner, and one of 40 m at 2 m instead of 10. The size
    // is added so that index 0 does not go below zero.
    for (const std::size_t neighbour : {index + points.size() - 1, index + 1})
      cut.push_back(corner + Engine::ClampLength((points[neighbour % points.size()] - corner) / 4.0f, reach));
  }
  return cut;
}

Shape Bounded(Shape shape) {
  shape.least = shape.most = shape.points[0];
  for (const vec2& point : shape.points) {
    shape.least = glm::min(shape.least, point - shape.halfWidth);
    shape.most = glm::max(shape.most, point + shape.halfWidth);
  }
  return shape;
}

// The nearer of two, with the nook between them filled.
float Joined(float a, float b, float softness) {
  // The fill is deepest where both are equal: 1 and 1 with a softness of 1.5 give 0.625. Once they
  // differ by the softness, the plain minimum is left.
  const float near = std::max(softness - std::abs(a - b), 0.0f) / softness;
  return std::min(a, b) - near * near * softness / 4;
}

float ToNearest(const std::vector<Shape>& shapes, vec2 point) {
  float nearest = farAway;
  // The nearest so far is the limit for the next shape, so those farther off are mostly settled by
  // their boxes.
  for (const Shape& shape : shapes) nearest = shape.DistanceUpTo(point, nearest);
  return nearest;
}

template <class Pick>
vec2 Corner(const Land& land, Pick pick) {
  vec2 corner = land.floors[0].shape.Centre();
  // With min as pick the inner call yields least less the margin, with max it yields most plus the
  // margin, so one line serves both corners.
  const auto take = [&](const Shape& shape, float around) { corner = pick(corner, pick(shape.least - around, shape.most + around)); };
  for (const Land::Floor& floor : land.floors) take(floor.shape, floor.verge * 1.5f + 2.5f);
  for (const Land::Way& way : land.ways) take(way.shape, 5);
  for (const Shape& bank : land.banks) take(bank, 3);
  return corner;
}

// The ground is laid out between the outermost shapes: a slipped digit would keep the packer busy for hours.
Shape WithinReach(Shape shape, const ContentNode& node) {
  constexpr float farthest = 400;
  if (std::max({-shape.least.x, -shape.least.y, shape.most.x, shape.most.y}) > farthest)
    node.Refuse("a shape lies within " + Written(farthest) + " m of the middle");
  shape.line = node.line;
  return shape;
}

}  // namespace

Shape Shape::Read(const Entry& entry) {
  if (entry.Find("round")) {
    const auto radii = entry.Need<vec2>("radius");
    if (radii.x <= 0 || radii.y <= 0) entry.At("radius").Expected("a radius above 0");
    return WithinReach(Round(entry.Need<vec2>("round"), radii), entry.Node());
  }
  const bool isClosed = !entry.Find("through");
  const std::string_view key = isClosed ? "corners" : "through";
  const std::vector<vec2> points = entry.All<vec2>(key);
  if (points.size() < (isClosed ? 3 : 2))
    entry.Node().Refuse("a shape is round, has three or more corners, or leads through two or more places");
  if (isClosed && CrossesItself(points)) entry.At(key).Refuse("these corners make an outline that crosses itself");
  // Distance knows a closed shape by its half width of 0, so a strip has to have more than that.
  const float halfWidth = isClosed ? 0 : entry.Get("width", 4.0f) / 2;
  if (!isClosed && halfWidth <= 0) entry.At("width").Expected("a width above 0");
  const float reach = isClosed ? 2 : 4;
  // Two rounds make 16 points of a square. The second cuts at most half as deep as the first.
  const std::vector<vec2> rounded = WithCornersCut(WithCornersCut(points, isClosed, reach), isClosed, reach / 2);
  return WithinReach(Bounded({.points = rounded, .halfWidth = halfWidth}), entry.Node());
}

Shape Shape::Round(vec2 centre, vec2 radii) {
  constexpr int corners = 24;
  Shape shape{.points = {}, .isRound = true};
  // As 24 divides by four, the outline touches the full radius on both axes. The box from Bounded
  // therefore has the true size, from which Distance takes the radius of a circle.
  for (int corner = 0; corner < corners; ++corner) {
    const float angle = glm::radians(360.0f * corner / corners);
    shape.points.push_back(centre + radii * vec2(std::sin(angle), std::cos(angle)));
  }
  return Bounded(std::move(shape));
}

float Shape::Distance(vec2 point) const {
  if (const vec2 size = most - least; isRound && std::abs(size.x - size.y) < 0.01f) return glm::distance(point, Centre()) - size.x / 2;
  const bool isClosed = halfWidth == 0;
  float nearest = std::numeric_limits<float>::max();
  bool isInside = false;
  for (std::size_t index = isClosed ? 0 : 1; index < points.size(); ++index) {
    const vec2 from = points[index == 0 ? points.size() - 1 : index - 1], to = points[index];
    nearest = std::min(nearest, DistanceToLine(point, from, to));
    // Each side that a line towards greater x crosses flips the answer. The first two comparisons
    // differ only if the ends of the side differ in y, so the division does not meet zero.
    if (isClosed && (from.y > point.y) != (to.y > point.y) && point.x < from.x + (point.y - from.y) * (to.x - from.x) / (to.y - from.y))
      isInside = !isInside;
  }
  return (isInside ? -nearest : nearest) - halfWidth;
}

float Shape::DistanceUpTo(vec2 point, float limit) const {
  const float toBounds = std::max({least.x - point.x, point.x - most.x, least.y - point.y, point.y - most.y});
  // A shape is never nearer than its box, and a point never deeper in it than in the box. This
  // holds for negative limits too: where the box is 2 m deep, no shape in it can better a limit of
  // -3.
  return toBounds >= limit ? limit : std::min(Distance(point), limit);
}

Land Land::Read(const Entry& file) {
  Land land;
  land.seed = file.Get<std::uint32_t>("seed", 0);
  for (const ContentNode& node : file.List("floors")) {
    const Entry entry(node, {"round", "radius", "corners", "through", "width", "height", "verge", "paved"});
    land.floors.push_back({Shape::Read(entry), entry.Get("height", 0.0f), entry.Get("verge", Floor().verge), entry.Get("paved", false)});
  }
  if (land.floors.empty()) file.Node().Refuse("there are no floors");
  for (const ContentNode& node : file.List("ways")) {
    const Entry entry(node, {"through", "width", "kind"});
    land.ways.push_back({Shape::Read(entry), entry.Get("kind", WayKind::Trail)});
  }
  for (const auto& [key, shapes] : {std::pair("banks", &land.banks), {"ponds", &land.ponds}, {"pits", &land.pits}})
    for (const ContentNode& node : file.List(key))
      shapes->push_back(Shape::Read(Entry(node, {"round", "radius", "corners", "through", "width"})));
  return land;
}

float Land::ToFence(vec2 point) const {
  float toFloor = farAway, toWay = farAway;
  for (const Floor& floor : floors) toFloor = floor.shape.DistanceUpTo(point, toFloor);
  for (const Way& way : ways) toWay = way.shape.DistanceUpTo(point, toWay);
  return std::min(toFloor, toWay);
}

float Land::ToEdge(vec2 point) const {
  const float wildness = 0.3f + 0.9f * Chance::Hills(point, 6, seed) + 0.3f * Chance::Hills(point, 1.7f, seed + 1);
  float nearest = ToNearest(banks, point) - wildness;
  const auto add = [&](const Shape& shape, float verge) {
    // The limit is farAway and not nearest, because Joined must also know by how much the other
    // shape is farther.
    nearest = Joined(nearest, shape.DistanceUpTo(point, farAway) - Footing - verge * wildness, 1.5f);
  };
  for (const Floor& floor : floors) add(floor.shape, floor.verge);
  // Bridges add no ground here, though ToFence counts them like the other ways.
  for (const Way& way : ways)
    if (way.kind != WayKind::Bridge) add(way.shape, way.kind == WayKind::Trail ? 1.7f : 0.7f);
  return std::max(nearest, -ToPit(point));
}

float Land::ToPit(vec2 point) const { return ToNearest(pits, point); }
float Land::ToPond(vec2 point) const { return ToNearest(ponds, point); }

float Land::ToWay(vec2 point, WayKind kind) const {
  float nearest = farAway;
  for (const Way& way : ways)
    if (way.kind == kind) nearest = way.shape.DistanceUpTo(point, nearest);
  return nearest;
}

float Land::ToPaving(vec2 point) const {
  float nearest = ToWay(point, WayKind::Paved);
  for (const Floor& floor : floors)
    if (floor.isPaved) nearest = floor.shape.DistanceUpTo(point, nearest);
  return nearest;
}

// Every floor draws the ground to its own height, the more the nearer it is. That makes the ramps.
float Land::HeightAt(vec2 point) const {
  float sum = 0, weights = 0;
  for (const Floor& floor : floors) {
    const float away = floor.shape.DistanceUpTo(point, 30);
    // On a floor its own height holds exactly, and where two overlap the first in the list wins.
    // The early return also keeps the division below away from zero.
    if (away <= 0.01f) return floor.height;
    // With 1.001 instead of 1 a little weight is left even at the limit of 30, so the weights do
    // not add up to 0. Between floors at heights 0 and 4, which are 1 m and 4 m away, the weights
    // are about 0.936 and 0.094, and the ground lies at 0.37.
    const float weight = 1 / (away * std::sqrt(away)) * (1.001f - away / 30) * (1.001f - away / 30);
    sum += floor.height * weight;
    weights += weight;
  }
  return sum / weights;
}

vec3 Land::NormalAt(vec2 point) const {
  constexpr float step = 0.3f;
  const float here = HeightAt(point);
  // Ground that climbs by 0.3 over the step in x gives (-0.3, 0.3, 0) before it is normalised, so
  // the normal leans away from the climb.
  return glm::normalize(vec3(here - HeightAt(point + vec2(step, 0)), step, here - HeightAt(point + vec2(0, step))));
}

vec2 Land::Least() const {
  return Corner(*this, [](vec2 a, vec2 b) { return glm::min(a, b); });
}
vec2 Land::Most() const {
  return Corner(*this, [](vec2 a, vec2 b) { return glm::max(a, b); });
}

}  // namespace Radez::QV::Tools::MapKit
