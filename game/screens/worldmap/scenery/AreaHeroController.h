#pragma once
#include "game/battle/display/Fwd.h"
#include "game/foundation/EngineNames.h"

namespace Radez::QV::World {

// The leader of the player's party on the map: he stands at the place in focus, and hops over when that changes.
class AreaHeroController {
  FIELDS(AreaHeroController, (Ref<Engine::Transform>, root), (float, scale, 3))

public:
  // He spawns as soon as these are loaded. None for a party without a leader: the map does without him.
  std::vector<std::string> Descriptors();
  // One value when he has come, or never will.
  Observable<Unit> Arrival() const;
  // From now on he follows the orders of the scene. He is not seen before he has arrived somewhere.
  void Initialize();

private:
  void Immigration();
  void Departure();
  void Move();

  Mannequin::MannequinCharacterPtr character;
  bool isImmigration = false;
  SubscriptionSlot pendingReturn;  // of a move
};

}  // namespace Radez::QV::World
