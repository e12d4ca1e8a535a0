#pragma once
// The pictures and figures that an artist would deliver: one for every code that the tables name, drawn by code. A real file in
// content/bundles takes the place of the one with its name.
#include "tools/Bundles.h"

namespace Radez::QV::Tools {

// The tables lie in the output already. A tip or a banner without an
// illustration gets a plain landscape, and is named among the problems that come back.
std::vector<std::string> PlanPictures(OutputFolder& output, BundleBuild& bundles);

}  // namespace Radez::QV::Tools
