/*
 * Answers questions about the current list of bundles and works out which cached files a new list
 * makes obsolete. Lookups give empty results while no manifest is held, as before the first
 * RegisterManifest and after ClearCache. A file name depends on the bundle name alone, so a
 * changed bundle has the same path as its predecessor, and RegisterManifest reports it before the
 * new list takes effect.
 */
#include "game/app/bundles/AssetBundleManifestCache.h"

#include "game/app/boot/AppInfo.h"

namespace Radez::QV::AssetManagements {

bool AssetBundleManifestCache::IsExist(const std::string& assetBundleName) const {
  // Relies on Names() being sorted.
  return manifest && std::ranges::binary_search(manifest->Names(), assetBundleName);
}

Engine::Hash128 AssetBundleManifestCache::GetHash(const std::string& assetBundleName) const {
  return manifest ? manifest->HashOf(assetBundleName) : Engine::Hash128();
}

std::vector<std::string> AssetBundleManifestCache::GetAllAssetBundles() const {
  return manifest ? manifest->Names() : std::vector<std::string>();
}

std::vector<std::string> AssetBundleManifestCache::GetAllDependencies(const std::string& assetBundleName) const {
  return manifest ? manifest->AllDependencies(assetBundleName) : std::vector<std::string>();
}

std::vector<std::string> AssetBundleManifestCache::GetDependencies(const std::string& assetBundleName) const {
  return manifest ? manifest->DirectDependencies(assetBundleName) : std::vector<std::string>();
}

std::optional<AssetBundleManifestCache::ManifestCache> AssetBundleManifestCache::GetManifestCache(
    const std::string& assetBundleName) const {
  if (!IsExist(assetBundleName)) return std::nullopt;
  const std::string fileName = FileNameOf(assetBundleName);
  return ManifestCache{GetHash(assetBundleName), fileName, AppInfo::CombinePersistentAssetBundleCacheFilePath(fileName),
                       AppInfo::CombineTemporaryAssetBundleCacheFilePath(fileName)};
}

void AssetBundleManifestCache::RegisterManifest(std::shared_ptr<Engine::AssetSet> newKeeper, const Manifest& newManifest,
                                                const Manifest& oldManifest,
                                                const std::function<void(const ChangedBundles&)>& onRemoveCache) {
  if (oldManifest) {
    ChangedBundles changed;
    // Goes through the old names only, since a bundle that is new has no earlier file to remove.
    // If the old list has a, b and c, and the new one a, a changed b and d, then b and c are
    // reported.
    for (const std::string& name : oldManifest->Names())
      if (oldManifest->HashOf(name) != newManifest->HashOf(name) || !std::ranges::binary_search(newManifest->Names(), name))
        changed.emplace(name, AppInfo::CombinePersistentAssetBundleCacheFilePath(FileNameOf(name)));
    onRemoveCache(changed);
  }
  // Set before the keeper, so that the old set of assets is given up only after manifest has
  // stopped using it.
  manifest = newManifest;
  keeper = std::move(newKeeper);
}

// The SHA-1 of the name, each byte as a plain decimal number.
std::string AssetBundleManifestCache::FileNameOf(std::string_view assetBundleName) {
  // Bytes 7, 255 and 0 would add 72550. Files on the device are found by this name, so another
  // format would miss those already there.
  std::string name;
  for (const std::byte byte : Engine::Sha1(Engine::AsBytes(assetBundleName))) name += std::to_string(std::to_integer<int>(byte));
  return name;
}

}  // namespace Radez::QV::AssetManagements
