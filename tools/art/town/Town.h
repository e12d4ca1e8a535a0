#pragma once
#include "tools/Bundles.h"

namespace Radez::QV::Tools {

// Of content/town: the island with its skies, as the template parts/town/Island; a model and an icon for every skin of a placement; and
// each prop that a template of content/parts/town shows, as artassets/town/props/<name>.mesh.
void PlanTown(OutputFolder& output, BundleBuild& bundles, const Path& content);

}  // namespace Radez::QV::Tools
