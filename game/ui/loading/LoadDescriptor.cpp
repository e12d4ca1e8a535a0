/*
 * Gathers the bundle names added within a frame and loads them as one batch.
 */
#include "game/ui/loading/LoadDescriptor.h"

#include "game/app/bundles/AssetBundleManager.h"

namespace Radez::QV::UI {

Subscription LoadDescriptor::Bind() {
  return AssetBundleDescriptors.WhenAdded().Do([this] { IsLoading.Set(true); }).BufferFrame().Subscribe([this] {
    AssetManagements::AssetBundleList bundles;
    bundles.assign(AssetBundleDescriptors.begin(), AssetBundleDescriptors.end());
    AssetBundleDescriptors.Clear();
    // Drops the earlier batch's subscription, so its end cannot report this place as loaded.
    LoadDisposables.Clear();
    AssetManagements::AssetBundleManager::Instance()
        .LoadAll(bundles)
        .Subscribe([this] { IsLoading.Set(!AssetBundleDescriptors.IsEmpty()); })
        .AddTo(LoadDisposables);
  });
}

}  // namespace Radez::QV::UI
