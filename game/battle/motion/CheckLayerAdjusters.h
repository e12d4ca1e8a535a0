#pragma once
#include "game/battle/hits/Fwd.h"
#include "game/foundation/EngineNames.h"

namespace Radez::QV::Battle {

// The layers that stop an actor, by what he is doing: a dodge may pass enemies, a great smash the fence.
struct CheckLayerAdjusters {
  FIELDS(CheckLayerAdjusters, (std::uint32_t, moveObstacle), (std::uint32_t, dodgeObstacle), (std::uint32_t, attackObstacle),
         (std::uint32_t, damageObstacle), (std::uint32_t, springObstacle), (std::uint32_t, fallObstacle),
         (std::uint32_t, smallKnockUpObstacle), (std::uint32_t, mediumKnockUpObstacle), (std::uint32_t, largeKnockUpObstacle))

  std::uint32_t MoveObstacle() const { return moveObstacle; }
  std::uint32_t DodgeObstacle() const { return dodgeObstacle; }
  std::uint32_t AttackObstacle() const { return attackObstacle; }
  std::uint32_t DamageObstacle() const { return damageObstacle; }
  std::uint32_t SpringObstacle() const { return springObstacle; }
  std::uint32_t FallObstacle() const { return fallObstacle; }
  std::uint32_t GetKnockUpObstacle(SmashScale scale) const;  // none for what is no smash
};

}  // namespace Radez::QV::Battle
