#pragma once
#include "engine/core/Single.h"
#include "engine/ui/Texture.h"
#include "game/foundation/EngineNames.h"

namespace Radez::QV::UI {

// Pictures that come in asset bundles of their own and are shown alone: tips, banners. Icons show theirs by themselves (Icon.h).
struct Pictures {
  static Pictures& Get() { return Engine::Single<Pictures>(); }

  // One value; fails when it cannot be had, of which the player hears nothing.
  std::function<Observable<Ref<Engine::Texture>>(const std::string& assetBundleName)> Load;

  Pictures();
};

}  // namespace Radez::QV::UI
