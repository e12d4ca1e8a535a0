#pragma once
#include "tools/art/MeshBuilder.h"

namespace Radez::QV::Tools {

// The skyfarer's ship: a boat below a striped balloon, nine long. Its deck lies at height 0, and its bow points along z.
MeshBuilder BuildAirship();
MeshBuilder BuildPropeller();  // turns about z

}  // namespace Radez::QV::Tools
