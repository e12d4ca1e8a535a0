#pragma once
#include <map>

#include "tools/art/MeshBuilder.h"

namespace Radez::QV::Tools {

// The few bold shapes that all effects are made of, by name. They are white, reach one metre from their middle, and fade by their
// vertices' alpha, so that they stay sharp at any size and cost no texture.
const std::map<std::string, MeshBuilder>& EffectMeshes();

}  // namespace Radez::QV::Tools
