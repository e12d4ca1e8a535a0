#pragma once
#include "engine/core/Single.h"
#include "engine/ui/Texture.h"
#include "game/foundation/EngineNames.h"
#include "game/ui/icons/IconInfo.h"

namespace Radez::QV::UI {

// Brings the pictures of icons into memory, from where those take them: the least that a screen full of icons does. Icons may be set up
// before, and show their pictures as they come. It ends when all are there; what cannot be had is left out.
Observable<Unit> LoadPictures(const std::vector<Icons::IconInfo>& icons);

// Pictures that come in asset bundles of their own and are shown alone: tips, banners.
struct Pictures {
  static Pictures& Get() { return Engine::Single<Pictures>(); }

  // One value; fails when it cannot be had, of which the player hears nothing.
  std::function<Observable<Ref<Engine::Texture>>(const std::string& assetBundleName)> Load;

  Pictures();
};

}  // namespace Radez::QV::UI
