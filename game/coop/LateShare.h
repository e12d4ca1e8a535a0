#pragma once
#include "game/foundation/EngineNames.h"
#include "protocol/api/Coop.h"

namespace Radez::QV::Coop {

// The share of a player who lost his line for good, or whose game has ended, in a battle that the others may still win without him.
struct LateShare {
  // What the player has done until then. It outlives the game, and counts until he fights again.
  static void Claim(Protocol::PveCompleteRequest report);
  static void Forget();
  // At home and in the arena: asks now and then whether the others have won, and tells the player.
  static Routine Collect();
};

}  // namespace Radez::QV::Coop
