#pragma once
// All models, pictures, sounds, maps and stories come through here: from the content server onto the device, from there into memory.
//
//   AssetBundleManager::Instance().LoadAssetBundles({hero.IconAssetBundleName()}).Subscribe([this](const auto& icon) {
//     if (!icon->Exception()) image->SetTexture(icon->template GetObject<Engine::Texture>());
//   }).AddTo(this);
//
// The streams never fail. What could not be loaded is delivered at once, with its exception. The player is told and may try again, and then
// it is delivered once more: who wants that stays on the stream until it ends. Whoever leaves a stream gives its bundles up. What was
// loaded stays until the scene is left: the memory cache keeps it so long, and nobody else has to. Who needs it beyond that keeps the
// pointer that was delivered.
#include <deque>

#include "engine/core/Single.h"
#include "game/app/bundles/AssetBundleFileCache.h"
#include "game/app/bundles/AssetBundleFileLoader.h"
#include "game/app/bundles/AssetBundleManifestLoader.h"
#include "game/app/bundles/AssetBundleMemoryCache.h"

namespace Radez::QV::AssetManagements {

// Names of bundles, or descriptors.
class AssetBundleList : public std::vector<AssetBundleDescriptorPtr> {
public:
  using vector::vector;
  AssetBundleList(std::initializer_list<std::string> names) : AssetBundleList(std::vector<std::string>(names)) {}
  AssetBundleList(const std::vector<std::string>& names) {
    for (const std::string& name : names) push_back(std::make_shared<AssetBundleDescriptor>(name));
  }
};

class AssetBundleManager {
public:
  static AssetBundleManager& Instance() { return Engine::Single<AssetBundleManager>(); }
  AssetBundleManager();

  // --- The key: which build of the content is used ---
  // From now on that of the key. Tells when a list of bundles has been loaded.
  Observable<Unit> RegisterAssetBundleKey(const std::string& assetBundleKey);
  bool IsRegisteredAssetBundleKey() const {
    return manifestLoader.ManifestStatus() == AssetBundleManifestLoader::ManifestStatusType::Loaded;
  }
  static std::string CachedAssetBundleKey();  // of the last run; empty when there is none

  // --- Bundles. They are delivered in the order in which they are ready ---
  struct LoadOptions {
    std::uint32_t ChunkSize = 0;       // so many at a time; 0: all together
    bool IsIgnoreError = false;        // the player hears nothing of what fails, and it is not tried again
    bool IsEnableInputFilter = false;  // touches wait until all is there
  };
  using Result = Observable<AssetBundleReferenceDataPtr>;
  Result LoadAssetBundles(const AssetBundleList& bundles, const LoadOptions& options);
  Result LoadAssetBundles(const AssetBundleList& bundles) { return LoadAssetBundles(bundles, {}); }
  // One value when all are there or have failed: `co_await manager.LoadAll(bundles);`
  Observable<Unit> LoadAll(const AssetBundleList& bundles, const LoadOptions& options);
  Observable<Unit> LoadAll(const AssetBundleList& bundles) { return LoadAll(bundles, {}); }
  // The main object of a bundle that is in memory, else none.
  template <class T>
  Ref<T> Loaded(const std::string& assetBundleName) const {
    const auto data = memoryCache.TryGetMemoryCacheData(assetBundleName, manifestCache.GetHash(assetBundleName));
    return data ? data->template GetObject<T>() : Ref<T>();
  }
  // Onto the device only, with all that they need; what is delivered holds no objects.
  Result DownloadAssetBundles(const AssetBundleList& bundles, const LoadOptions& options);
  // Without what they need.
  Result FlatDownloadAssetBundles(const AssetBundleList& bundles, const LoadOptions& options);

  // Loads nothing: tells of the bundle whenever it is in memory, whoever had it loaded. Never ends.
  Result ReserveAssetBundle(const std::string& assetBundleName, bool ignoreMemoryCache = false) const;
  Result ReserveAssetBundle(const IAssetBundleDescriptor& descriptor, bool ignoreMemoryCache = false) const {
    return ReserveAssetBundle(descriptor.Path(), ignoreMemoryCache);
  }

  void CancelAll();

  // --- What the loading sign shows ---
  ReadOnlyProperty<bool> IsLoadingManifest() const { return isLoadingManifest; }
  ReadOnlyProperty<bool> IsLoadingAssetBundles() const { return isLoadingAssetBundles; }
  ReadOnlyProperty<bool> IsEnableInputFilter() const { return isEnableInputFilter; }
  bool IsBlocking() const { return isEnableInputFilter.Value() && (isLoadingManifest.Value() || isLoadingAssetBundles.Value()); }
  ReadOnlyProperty<float> DownloadProgress() const { return downloadProgress; }  // 0 to 1

  // --- Caches ---
  const AssetBundleManifestCache& ManifestCache() const { return manifestCache; }
  const AssetBundleMemoryCache& MemoryCache() const { return memoryCache; }
  AssetBundleMemoryCache& MemoryCache() { return memoryCache; }
  // Forgets the key and all files on the device; one value for each.
  Observable<Unit> CleanFileCache();

  // --- Limits of the device ---
  AssetBundleFileLoader& FileLoader() { return fileLoader; }
  void ChangeMemoryCacheExpiredSeconds(int seconds) { memoryCacheExpiredSeconds = seconds; }
  ReadOnlyProperty<bool> IsEnableLowMemoryDeviceMode() const { return isEnableLowMemoryDeviceMode; }
  void EnableLowMemoryDeviceMode() { isEnableLowMemoryDeviceMode.Set(true); }

private:
  class LoadRequest;
  using LoadRequestPtr = std::shared_ptr<LoadRequest>;

  Result CreateLoadRequest(const AssetBundleList& bundles, const LoadOptions& options, bool isDownloadOnly, bool isFlatDownload);
  Result Queue(const AssetBundleList& bundles, const LoadOptions& options, bool isDownloadOnly, bool isFlatDownload);

  void UpdateAssetBundleManifest();
  void UpdateAssetBundleFile();

  void LoadAssetBundleManifest(const std::string& assetBundleKey);
  void OnLoadManifestSucceeded(const AssetBundleManifestLoader::LoadedManifests& manifests);
  Routine OnLoadManifestFailed(std::exception_ptr error);

  AssetBundleManifestLoader manifestLoader;
  AssetBundleFileLoader fileLoader;
  AssetBundleManifestCache manifestCache;
  AssetBundleMemoryCache memoryCache;
  ReactiveProperty<bool> isLoadingManifest{false};
  ReactiveProperty<bool> isLoadingAssetBundles{false};
  ReactiveProperty<bool> isEnableInputFilter{false};
  ReactiveProperty<bool> isEnableLowMemoryDeviceMode{false};
  ReactiveProperty<float> downloadProgress{0};
  Subject<Unit> onManifestLoadStream;
  std::string nowAssetBundleKey;
  std::string currentLoadManifest;    // the key whose list is being loaded
  std::string waitingAssetBundleKey;  // registered since
  LoadRequestPtr currentLoadRequest;
  std::deque<LoadRequestPtr> waitingLoadRequests;
  int memoryCacheExpiredSeconds = 0;
  Subscriptions disposables;
};

}  // namespace Radez::QV::AssetManagements
