#pragma once
#include "tools/art/maps/Kit.h"
#include "tools/art/maps/Land.h"

namespace Radez::QV::Tools::MapKit {

// A shadow, or the light of a lantern, painted on the ground.
struct Spot {
  vec2 centre;
  float radius;
  bool isLight;
};

// The islands themselves: turf, trails, water, slabs, stairs and bridges above, rock below. `spacing` is the size of the ground's
// triangles.
MeshBuilder BuildTerrain(const Land& land, const Theme& theme, const std::vector<Spot>& spots, float spacing = FineGround);

// A square of clouds with their tops at about height 0, which fits beside itself. It has the colours of that time of day and needs no
// light. What is always far away makes do with fewer triangles.
MeshBuilder BuildCloudSea(const Daylight& light, float side, bool isFar = false);

}  // namespace Radez::QV::Tools::MapKit
