#pragma once
#include "game/app/bundles/AssetBundleManifestCache.h"

namespace Radez::QV::AssetManagements {

// Gets the list of bundles of an asset bundle key: that of the key used last lies on the device, any other is downloaded.
class AssetBundleManifestLoader {
public:
  enum class ManifestStatusType : std::int32_t { Unloaded, Loading, Loaded };

  struct LoadedManifests {
    AssetBundleManifestCache::Manifest NewManifest;
    AssetBundleManifestCache::Manifest OldManifest;  // what lay on the device before, or none
    std::shared_ptr<Engine::AssetSet> NewKeeper, OldKeeper;
  };

  static constexpr const char* AssetBundleManifestName = "assetbundles";
  static Engine::Path PersistentCacheFilePath();
  static Engine::Path TemporaryFilePath();
  static bool IsAssetBundleKeyChanged(std::string_view key);

  ManifestStatusType ManifestStatus() const { return manifestStatus; }
  void ChangeStatus(ManifestStatusType status) { manifestStatus = status; }

  // A downloaded one lies in the temporary file afterwards.
  static Observable<LoadedManifests> LoadAssetBundleManifest(const std::string& assetBundleKey);

private:
  ManifestStatusType manifestStatus = ManifestStatusType::Unloaded;
};

}  // namespace Radez::QV::AssetManagements
