#pragma once
#include "tools/Bundles.h"

namespace Radez::QV::Tools {

// Makes templates of what content/effects describes (its README tells how), and the meshes and signs that they show.
void PlanEffects(OutputFolder& output, BundleBuild& bundles, const Path& content);

}  // namespace Radez::QV::Tools
