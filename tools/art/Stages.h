#pragma once
// Islands that are only looked at. A stage is laid out about the origin, before an eye that looks along z, with the keys of
// maps/Island.h and:
//
//   clearings: [{round: [0, -2], radius: 3}]     # where nothing is scattered
//
// A file of its name in the folder props/ beside it holds props of its own.
//
// For screens, content/stages/NAME.yaml becomes the built-in mesh Stages/NAME, for the materials Scenery and Glow. With
// `skyLanterns: 40`, Stages/NAMELanterns holds so many far behind it, for the template party/Lanterns. Stages/CloudSea1 to 3
// are squares of 54 for the material Unlit: noon, evening and night.
//
// For stories, a file of content/stories/stages also says its `location`, a number above 9100, and becomes a scene for each time of day.
// Stories move these of its objects: Camera, and Lanterns1 to Lanterns3, which fill the sky.
#include "tools/Bundles.h"

namespace Radez::QV::Tools {

void PlanStages(OutputFolder& output, BundleBuild& bundles, const Path& content);

}  // namespace Radez::QV::Tools
