#pragma once
// Where stories are played: a file each in content/stories/stages, with an island (Island.h) and its `location`, a number above 9100. The
// players stand about the origin and are seen from -z.
//
// A stage has a scene for each time of day. Stories move these of its objects: Camera, and Lanterns1 to Lanterns3, which fill the sky.
#include "tools/Bundles.h"

namespace Radez::QV::Tools::MapKit {

void PlanStoryStages(BundleBuild& bundles, const Path& content);

}  // namespace Radez::QV::Tools::MapKit
