#pragma once
#include "game/app/bundles/AssetBundleDescriptor.h"
#include "game/foundation/EngineNames.h"

namespace Radez::QV::Mannequin {
class MannequinCharacter;
}

namespace Radez::QV::World {

// The leader of the player's party on the map: he stands at the place in focus, and hops over when that changes.
class AreaHeroController {
  FIELDS(AreaHeroController, (Ref<Engine::Transform>, root), (float, scale, 3))

public:
  std::vector<AssetManagements::AssetBundleDescriptorPtr> Descriptors();  // whoever loads them lets him spawn
  Routine WhenSpawned();
  // From now on he follows the orders of the scene. He is not seen before he has arrived somewhere.
  void Initialize();

private:
  void Immigration();
  void Departure();
  void Move();

  std::shared_ptr<Mannequin::MannequinCharacter> character;
  bool isImmigration = false;
  SubscriptionSlot pendingReturn;
};

}  // namespace Radez::QV::World
