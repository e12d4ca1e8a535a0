/*
 * Reads an island from its entry and turns it into meshes of what is seen, stood on and in the
 * way, and into triangles for the walkable mesh. Areas are signed distances, negative inside,
 * which std::max combines and Land::Cut takes as shapes. The visible ground is built after the
 * props, because it needs the spots that they leave on it. An island points into the kit that it
 * was read with, so the kit must outlive it.
 */
#include "tools/art/maps/Island.h"

#include "tools/art/maps/Scatter.h"
#include "tools/art/maps/Terrain.h"

namespace Radez::QV::Tools::MapKit {
namespace {

MeshBuilder LaidOn(const Land& land, const Cutout& plan) {
  std::vector<Engine::MeshVertex> vertices;
  for (const vec2& point : plan.points) vertices.push_back({.position = land.At(point), .normal = Engine::Axis::Up});
  MeshBuilder mesh;
  for (const auto& [a, b, c] : plan.triangles) mesh.AddTriangle(vertices[a], vertices[b], vertices[c]);
  return mesh;
}

// Small islands drift below and beside the large ones, where a camera that looks down finds them.
void AddIslets(MeshBuilder& scenery, const Island& island, PropShelf& shelf) {
  const Land& land = island.land;
  Chance chance(land.seed + 31);
  const vec2 least = land.Least() - vec2(9, 0), most = land.Most() + vec2(9, 45);
  std::vector<vec2> taken;
  for (int attempt = 0; attempt < 90 && taken.size() < 8; ++attempt) {
    const vec2 centre = chance.Within(least, most);
    const float radius = chance.Between(0.5f, 2.2f);
    if (land.ToEdge(centre) < radius + 4 || land.ToFence(centre) < radius + 5) continue;
    if (std::ranges::any_of(taken, [&](vec2 other) { return glm::distance(other, centre) < 13; })) continue;
    taken.push_back(centre);
    // This is 3.5 to 7 m below the height that the land would have here, but only 0.7 to 1.4 m
    // where z is more than 12 m past the land's bound.
    const float height = land.HeightAt(centre) - chance.Between(3.5f, 7) * (centre.y > land.Most().y + 12 ? 0.2f : 1);
    Land islet{.seed = chance.Next() % 1000};
    islet.floors.push_back({.shape = Shape::Round(centre, vec2(radius)), .height = height, .verge = 0.9f});
    scenery.Add(BuildTerrain(islet, *island.theme, {}, 1.1f));
    scenery.Add(shelf.Build({Pick(island.theme->tall, chance), islet.At(centre), chance.Between(0, 360), 0.55f + radius * 0.2f}));
    // The offset is as long as the radius, as 0.8² + 0.6² = 1, so this prop stands on the rim of
    // the floor.
    scenery.Add(shelf.Build({Pick(island.theme->low, chance), islet.At(centre + vec2(radius * 0.8f, -radius * 0.6f)), 0, 0.9f}));
  }
}

}  // namespace

bool Gaze::Meets(vec3 facing) const {
  // The four outermost directions are enough: those between them are mixes of these with positive
  // shares, so a face that turns away from all four turns away from the rest. One that is edge-on
  // gives 0 and does not count.
  for (const float pitch : {glm::radians(flattest), glm::radians(steepest)})
    for (const float x : {-aside, aside})
      if (glm::dot(facing, vec3(x, -std::sin(pitch), std::cos(pitch))) < 0) return true;
  return false;
}

Island Island::Read(const Entry& file, const Kit& kit) {
  Island island{&kit, &Choose(kit.themes, file.At("theme")), Land::Read(file), {}};
  for (const ContentNode& node : file.List("props")) {
    const Entry entry(node);
    if (node.keys.empty() || !kit.props.contains(node.keys[0]))
      node.Refuse("expected a prop of the kit and its place, like `oak: [3, 12]`");
    const std::string& name = node.keys[0];
    // The name is known only now, so the keys are checked a second time with it among them. It has
    // to stand before the others, as keys[0] is taken for it.
    Entry(node, {name, "turn", "scale", "above"});
    island.props.push_back(
        {name, island.land.At(entry.Need<vec2>(name), entry.Get("above", 0.0f)), entry.Get("turn", 0.0f), entry.Get("scale", 1.0f)});
  }
  return island;
}

MeshBuilder Island::BuildScenery(bool withIslets, float groundSpacing) const {
  PropShelf shelf(*kit, *theme);
  const std::vector<Placed> all = Scatter(*this, shelf);
  MeshBuilder scenery;
  std::vector<Spot> spots;
  for (const Placed& placed : all) {
    scenery.Add(shelf.Build(placed));
    if (std::abs(placed.at.y - land.HeightAt(placed.Place())) > 0.5f) continue;
    // The sun stands on the left behind the camera, at every time of day.
    const vec2 size = shelf.SizeOf(placed);
    // The shift grows with size.y only up to 5, where it is (1.2, 0.4). At 0.55 or less a prop
    // leaves no such spot.
    if (size.y > 0.55f) spots.push_back({placed.Place() + vec2(0.24f, 0.08f) * std::min(size.y, 5.0f), size.x + 0.7f, false});
    if (const float light = kit->props.at(placed.prop).light; light > 0) spots.push_back({placed.Place(), light * placed.scale, true});
  }
  scenery.Add(BuildTerrain(land, *theme, spots, groundSpacing));
  if (withIslets) AddIslets(scenery, *this, shelf);
  return scenery;
}

MeshBuilder Island::BuildFooting() const {
  // The larger of two distances is negative only where both are: near enough to the fence, and in
  // no pit. A point 1 m deep in a pit has ToPit -1, hence at least 1 here, which is outside.
  return LaidOn(land, land.Cut([&](vec2 point) { return std::max(land.ToFence(point) - Land::Footing, -land.ToPit(point)); }, 1.2f));
}

MeshBuilder Island::BuildObstacles() const {
  MeshBuilder obstacles;
  for (const Placed& placed : props)
    if (const float foot = FootOf(placed); foot > 0 && land.ToFence(placed.Place()) < foot)
      obstacles.Add(MeshBuilder::Cylinder(foot, 12, 8).Move(placed.at - vec3(0, 1, 0)));
  return obstacles;
}

std::vector<Engine::Ground> Island::Grounds() const {
  const Cutout open = land.Cut([&](vec2 point) { return ToOpenGround(point); }, 0.6f);
  std::vector<vec3> corners;
  for (const vec2& point : open.points) corners.push_back(land.At(point));
  std::vector<Engine::Ground> grounds;
  for (const auto& [a, b, c] : open.triangles) grounds.push_back({{corners[a], corners[b], corners[c]}, true});
  return grounds;
}

// Gives the first prop in the list that is too near, not the nearest. The pointer leads into props
// and holds only until that list changes.
const Placed* Island::PropAt(vec2 point, float room) const {
  const auto prop = std::ranges::find_if(props, [&](const Placed& placed) {
    const float foot = FootOf(placed);
    return foot > 0 && glm::distance(point, placed.Place()) < foot + room;
  });
  return prop == props.end() ? nullptr : &*prop;
}

float Island::ToOpenGround(vec2 point) const {
  float distance = land.ToWalkable(point);
  for (const Placed& placed : props)
    if (const float foot = FootOf(placed); foot > 0) distance = std::max(distance, foot - glm::distance(point, placed.Place()));
  return distance;
}

}  // namespace Radez::QV::Tools::MapKit
