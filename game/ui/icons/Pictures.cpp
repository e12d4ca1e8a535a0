/*
 * Loads icon pictures through the asset bundle manager, either many at once for the sake of having
 * them ready, or one by one as textures.
 */
#include "game/ui/icons/Pictures.h"

#include <set>

#include "game/app/bundles/AssetBundleManager.h"

namespace Radez::QV::UI {

using AssetManagements::AssetBundleManager;
using AssetManagements::AssetBundleReferenceDataPtr;

Observable<Unit> LoadPictures(const std::vector<Icons::IconInfo>& icons) {
  // Icons often share a picture; the set asks for each name once.
  std::set<std::string> names;
  for (const Icons::IconInfo& icon : icons)
    if (!icon.AssetBundleName.empty()) names.insert(icon.AssetBundleName);
  // With no names the manager is not called at all.
  if (names.empty()) return {};
  return AssetBundleManager::Instance()
      .LoadAssetBundles(std::vector<std::string>(names.begin(), names.end()), {.IsIgnoreError = true})
      .AsUnit();
}

Pictures::Pictures()
    : Load([](const std::string& assetBundleName) {
        return AssetBundleManager::Instance()
            .LoadAssetBundles({assetBundleName}, {.IsIgnoreError = true})
            .Select([](const AssetBundleReferenceDataPtr& bundle) {
              // The failure arrives inside the bundle, so it is thrown here to reach the
              // subscriber as an error instead of a texture.
              if (bundle->Exception()) throw *bundle->Exception();
              return bundle->GetObject<Engine::Texture>();
            });
      }) {}

}  // namespace Radez::QV::UI
