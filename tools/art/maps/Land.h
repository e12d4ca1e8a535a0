#pragma once
// The ground plan of islands. Places are [x, z]; a shape is `round: [x, z]` with a `radius` (or two), `corners: [...]`, which are rounded
// off, or `through: [...]` with a `width`.
//
//   floors:                                    # level ground to walk on; `paved: true` lays slabs
//     - {round: [0, 0], radius: 6}
//     - {corners: [[-5, 14], [-6, 24], [6, 25], [5, 13]], height: 2, verge: 1}
//   ways:                                      # join floors, and climb from one's height to the other's
//     - {through: [[0, 0], [2, 9], [0, 18]], width: 4, kind: Stairs}
//   banks: [{round: [9, 20], radius: 4}]       # more land, that nobody walks on
//   ponds: [...]                               # shallow water
//   pits: [...]                                # holes through the island, without a fence
//
// Around floors and ways lies a verge of wild ground, and beyond that the sky.
#include "tools/art/Descriptions.h"
#include "tools/art/maps/Cutout.h"

namespace Radez::QV::Tools::MapKit {

constexpr float FineGround = 0.75f;  // the size of the triangles of ground that is seen from near

struct Shape {
  static Shape Read(const Entry& entry);
  static Shape Round(vec2 centre, vec2 radii);

  float Distance(vec2 point) const;  // negative inside
  // The same where that is below the limit, and quicker where it is not.
  float DistanceUpTo(vec2 point, float limit) const;
  vec2 Centre() const { return (least + most) / 2.0f; }

  std::vector<vec2> points;
  float halfWidth = 0;  // of a line through the points; without, they enclose the shape
  bool isRound = false;
  vec2 least{0}, most{0};
  int line = 0;  // where its file describes it
};

enum class WayKind : std::uint8_t { Trail, Paved, Stairs, Bridge };
ENUM_NAMES(WayKind, Trail, Paved, Stairs, Bridge)

struct Land {
  struct Floor {
    Shape shape;
    float height = 0;
    float verge = 2.4f;  // its usual width
    bool isPaved = false;
  };
  struct Way {
    Shape shape;
    WayKind kind;
  };
  // The firm ground reaches so far beyond the fences.
  static constexpr float Footing = 0.7f;

  static Land Read(const Entry& file);

  // Distances from an edge, negative inside.
  float ToFence(vec2 point) const;
  float ToEdge(vec2 point) const;  // of what is seen of the islands; bridges are no part of them
  float ToPit(vec2 point) const;
  float ToPond(vec2 point) const;
  float ToWay(vec2 point, WayKind kind) const;
  float ToPaving(vec2 point) const;
  float ToWalkable(vec2 point) const { return std::max(ToFence(point), -ToPit(point)); }

  float HeightAt(vec2 point) const;
  vec3 At(vec2 point, float above = 0) const { return {point.x, HeightAt(point) + above, point.y}; }
  vec3 NormalAt(vec2 point) const;

  vec2 Least() const;  // corners of all of it
  vec2 Most() const;
  Cutout Cut(const Cutout::Distance& distance, float spacing) const { return Cutout::Covering(Least(), Most(), spacing).CutOut(distance); }

  std::uint32_t seed = 0;
  std::vector<Floor> floors;
  std::vector<Way> ways;
  std::vector<Shape> banks, ponds, pits;
};

}  // namespace Radez::QV::Tools::MapKit
