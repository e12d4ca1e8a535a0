#include "game/ui/loading/LoadDescriptor.h"

#include "game/app/bundles/AssetBundleManager.h"

namespace Radez::QV::UI {

Subscription LoadDescriptor::Bind() {
  return AssetBundleDescriptors.WhenAdded().BufferFrame().Subscribe([this] {
    AssetManagements::AssetBundleList bundles;
    bundles.assign(AssetBundleDescriptors.begin(), AssetBundleDescriptors.end());
    LoadDisposables.Clear();
    AssetManagements::AssetBundleManager::Instance().LoadAssetBundles(bundles).Subscribe().AddTo(LoadDisposables);
    AssetBundleDescriptors.Clear();
  });
}

}  // namespace Radez::QV::UI
