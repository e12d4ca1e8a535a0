#pragma once
#include "tools/Bundles.h"
#include "tools/art/figures/Rig.h"

namespace Radez::QV::Tools::Figures {

// Heroes, enemies and weapons as content/art describes them: their models, their pictures, their voices and all that moves them. The tables
// lie in the output already. Gives what does not go together in the tables and the clips.
std::vector<std::string> PlanFigures(OutputFolder& output, BundleBuild& bundles, const Path& content);

// The objects that stand for the bones, as the children of a renderer.
std::string WriteBones(const Rig& rig, int parent = -1);

}  // namespace Radez::QV::Tools::Figures
