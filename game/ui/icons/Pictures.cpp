#include "game/ui/icons/Pictures.h"

#include "game/app/AssetBundleManager.h"

namespace Radez::QV::UI {

using AssetManagements::AssetBundleManager;
using AssetManagements::AssetBundleReferenceDataPtr;

Pictures::Pictures()
    : Load([](const std::string& assetBundleName) {
        return AssetBundleManager::Instance()
            .LoadAssetBundles({assetBundleName}, {.IsIgnoreError = true})
            .Select([](const AssetBundleReferenceDataPtr& bundle) {
              if (bundle->Exception()) throw *bundle->Exception();
              return bundle->GetObject<Engine::Texture>();
            });
      }) {}

}  // namespace Radez::QV::UI
