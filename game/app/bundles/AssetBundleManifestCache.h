#pragma once
#include <map>

#include "engine/data/content/BundleManifest.h"
#include "game/foundation/EngineNames.h"

namespace Radez::QV::AssetManagements {

// The list of bundles that one asset bundle key stands for.
class AssetBundleManifestCache {
public:
  using Manifest = Ref<Engine::BundleManifest>;

  // What is known of one bundle. Its file is called the same in every build of the content.
  struct ManifestCache {
    Engine::Hash128 Hash;
    std::string FileName;
    Engine::Path PersistentAssetBundleCacheFilePath;
    Engine::Path TemporaryAssetBundleCacheFilePath;
  };

  bool IsExist(const std::string& assetBundleName) const;
  // All zero for a name that is not there.
  Engine::Hash128 GetHash(const std::string& assetBundleName) const;
  std::vector<std::string> GetAllAssetBundles() const;

  std::optional<ManifestCache> GetManifestCache(const std::string& assetBundleName) const;
  std::vector<std::string> GetAllDependencies(const std::string& assetBundleName) const;
  std::vector<std::string> GetDependencies(const std::string& assetBundleName) const;

  // Tells which of the old bundles are gone or have changed, with the files that they lie in.
  using ChangedBundles = std::map<std::string, Engine::Path>;
  void RegisterManifest(std::shared_ptr<Engine::AssetSet> keeper, const Manifest& newManifest, const Manifest& oldManifest,
                        const std::function<void(const ChangedBundles&)>& onRemoveCache);
  void ClearCache() { manifest = nullptr; }

  static std::string FileNameOf(std::string_view assetBundleName);

private:
  Manifest manifest;  // none while another is being loaded
  std::shared_ptr<Engine::AssetSet> keeper;
};

}  // namespace Radez::QV::AssetManagements
