#pragma once
// Islands that are only looked at: where a party stands, for example. content/stages/NAME.yaml becomes the built-in mesh Stages/NAME, for
// the materials Scenery and Glow. It is laid out before an eye that looks along z, with the keys of Island.h, and:
//
//   clearings: [{round: [0, -2], radius: 3}]     # where nothing is scattered
//   skyLanterns: 40                              # rise far behind it
//
// Stages/CloudSea1 to 3 are squares of 54 for the material Unlit: noon, evening and night.
#include "tools/OutputFolder.h"

namespace Radez::QV::Tools {

void PlanStages(OutputFolder& output, const Path& content);

}  // namespace Radez::QV::Tools
