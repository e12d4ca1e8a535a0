#pragma once
#include "tools/Bundles.h"

namespace Radez::QV::Tools {

// All that is seen on the world map, as content/worldmap describes it: an island for each area (AreaIsland.h), sky, sea of clouds and
// light for each region (Cloudscape.h), and the airship.
void PlanWorldMap(OutputFolder& output, BundleBuild& bundles, const Path& content);

}  // namespace Radez::QV::Tools
