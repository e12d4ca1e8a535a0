#pragma once
#include "tools/Bundles.h"
#include "tools/art/maps/Kit.h"

namespace Radez::QV::Tools {

// For every quest with a battle: the map, collision and finish scenes of its time of day, with their meshes, the walkable ground and the
// minimap. Also each prop of the kit that a template of content/parts/maps shows, as artassets/maps/props/<name>.mesh.
void PlanMaps(BundleBuild& bundles, const Path& content);

namespace MapKit {
// The tile that WriteCloudSea lays.
void PlanCloudSea(BundleBuild& bundles, const Kit& kit, const Theme& theme, int timezone, bool isFar = false);
}  // namespace MapKit

}  // namespace Radez::QV::Tools
