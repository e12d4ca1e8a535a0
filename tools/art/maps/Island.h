#pragma once
// Land in a theme, with all that stands on it: what maps, stages and towns are built from.
//
//   const Kit kit(content);
//   const Island island = Island::Read(Entry(node), kit);     // the keys of Land.h, and:
//
//   theme: meadow
//   props: [{windmill: [9, 20], turn: 200, scale: 1.2, above: 0}]     # what is placed by hand; the rest is scattered by the seed
#include "engine/navigation/NavMesh.h"
#include "tools/art/maps/Kit.h"
#include "tools/art/maps/Land.h"

namespace Radez::QV::Tools::MapKit {

struct Placed {
  std::string prop;
  vec3 at;
  float turn = 0, scale = 1;

  vec2 Place() const { return {at.x, at.z}; }
};

// All the directions in which a camera that faces along z ever looks, to the edges of its picture. What none meets need not be drawn.
struct Gaze {
  bool Meets(vec3 facing) const;

  float flattest, steepest;  // degrees down
  float aside;               // metres for each one ahead
};

struct Island {
  static Island Read(const Entry& file, const Kit& kit);

  // Ground, cliffs and props; and the islets that float about it.
  MeshBuilder BuildScenery(bool withIslets = true, float groundSpacing = FineGround) const;
  // What is stood on, and the props that are in the way.
  MeshBuilder BuildFooting() const;
  MeshBuilder BuildObstacles() const;
  // For the walkable mesh: the open ground inside the fences.
  std::vector<Engine::Ground> Grounds() const;

  float FootOf(const Placed& placed) const { return kit->props.at(placed.prop).foot * placed.scale; }
  // From the edge of the ground that one can walk on, obstacles left out; negative on it.
  float ToOpenGround(vec2 point) const;
  // The prop that leaves less room than that, if any does.
  const Placed* PropAt(vec2 point, float room) const;

  const Kit* kit;
  const Theme* theme;
  Land land;
  std::vector<Placed> props;
  std::vector<Shape> clearings{};  // where nothing grows
  bool isSeenFromWithin = false;   // its camera looks outwards from the middle, so nothing on a verge hides anybody
};

}  // namespace Radez::QV::Tools::MapKit
