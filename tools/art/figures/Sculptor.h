#pragma once
#include "engine/render/MeshFile.h"
#include "tools/art/figures/Figure.h"

namespace Radez::QV::Tools::Figures {

// All shapes of the figure as one painted mesh on its bones. With a fineness above 1 every curve has so many times more corners, as
// pictures need it.
Engine::MeshData Sculpt(const Figure& figure, int fineness = 1);

}  // namespace Radez::QV::Tools::Figures
