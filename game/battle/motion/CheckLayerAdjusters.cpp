/*
 * Picks the layers that stop an actor who is knocked up, by the size of the smash; any other scale
 * gives 0.
 */
#include "game/battle/motion/CheckLayerAdjusters.h"

#include "game/battle/hits/HitData.h"

namespace Radez::QV::Battle {

std::uint32_t CheckLayerAdjusters::GetKnockUpObstacle(SmashScale scale) const {
  switch (scale) {
    case SmashScale::Smash1: return smallKnockUpObstacle;
    case SmashScale::Smash2: return mediumKnockUpObstacle;
    case SmashScale::Smash3: return largeKnockUpObstacle;
    default: return 0;
  }
}

}  // namespace Radez::QV::Battle
