#pragma once
// What jumps out of enemies and boxes. Each look is two templates: parts/pickups/Coin for the world, and parts/pickups/CoinOnScreen for
// the way to its counter.
#include "tools/Bundles.h"

namespace Radez::QV::Tools {

void PlanPickups(BundleBuild& bundles);

}  // namespace Radez::QV::Tools
