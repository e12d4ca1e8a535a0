#include "game/screens/worldmap/scenery/AreaHeroController.h"

namespace Radez::QV::World {

// The map goes without its hero until there are display characters.
std::vector<AssetManagements::AssetBundleDescriptorPtr> AreaHeroController::Descriptors() { return {}; }
Routine AreaHeroController::WhenSpawned() { return {}; }
void AreaHeroController::Initialize() {}

}  // namespace Radez::QV::World
