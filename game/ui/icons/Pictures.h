#pragma once
#include "engine/core/Single.h"
#include "engine/ui/Texture.h"
#include "game/foundation/EngineNames.h"

namespace Radez::QV::UI {

// Pictures that come in asset bundles of their own: faces, items, banners.
struct Pictures {
  static Pictures& Get() { return Engine::Single<Pictures>(); }

  // At once when it is in memory, else none.
  std::function<Ref<Engine::Texture>(const std::string& assetBundleName)> Find;
  // One value; fails when it cannot be had.
  std::function<Observable<Ref<Engine::Texture>>(const std::string& assetBundleName)> Load;

  Pictures();
};

}  // namespace Radez::QV::UI
