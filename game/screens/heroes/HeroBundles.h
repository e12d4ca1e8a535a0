#pragma once
#include "game/app/bundles/AssetBundleManager.h"
#include "game/data/Fwd.h"

namespace Radez::QV::UI {

// What the hero scene needs of the content. The streams give one value when all is there or has failed: a screen goes on with what it has.
struct HeroBundles {
  // Onto the device: every stage of every hero and piece of equipment that the player owns, so that none keeps him waiting later.
  static Observable<Unit> DownloadOwned();

  // Into memory.
  static Observable<Unit> LoadHeroIcons();
  static Observable<Unit> LoadEquipIcons();
};

}  // namespace Radez::QV::UI
