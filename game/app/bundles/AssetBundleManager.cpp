/*
 * Runs load requests one at a time, in turn with the loading of the bundle list. Callers only
 * leave work behind: a request in waitingLoadRequests, or a key in waitingAssetBundleKey. An
 * update in every frame picks it up, the key first, and isLoadingManifest, isLoadingAssetBundles
 * and the waiting key keep the two kinds of work apart. When a new list arrives, changed bundles
 * are dropped from memory and disk before the key is stored and announced.
 */
#include "game/app/bundles/AssetBundleManager.h"

#include "engine/data/Localization.h"
#include "game/app/bundles/AssetBundleLoadRequest.h"
#include "game/foundation/PlayerPrefsSerializer.h"
#include "game/foundation/PrefsKeys.h"
#include "game/net/ErrorPrompts.h"

namespace Radez::QV::AssetManagements {

using ManifestStatusType = AssetBundleManifestLoader::ManifestStatusType;
using Result = AssetBundleManager::Result;
using Serialization::PlayerPrefsSerializer;

namespace {

Result Refuse(const std::string& message, ErrorCodeID code, std::vector<std::string> names) {
  return Engine::Throw<AssetBundleReferenceDataPtr>(AssetBundleLoadException(message, code, std::move(names)));
}

}  // namespace

// A new key goes before requests that wait, and never while one runs: all bundles of a request are of one build.
AssetBundleManager::AssetBundleManager() {
  Engine::EveryFrame()
      .Subscribe([this] {
        // Sees isLoadingAssetBundles as the last frame left it. When a request has ended while a
        // key waits, UpdateAssetBundleFile starts no other and clears the flag, and the list is
        // loaded in the frame after.
        UpdateAssetBundleManifest();
        UpdateAssetBundleFile();
      })
      .AddTo(disposables);
  Subscription::Of([this] {
    if (currentLoadRequest) currentLoadRequest->Abandon();
  }).AddTo(disposables);
}

std::string AssetBundleManager::CachedAssetBundleKey() {
  return PlayerPrefsSerializer::GetString(Serialization::PrefsKeys::AssetBundleKey);
}

// --- Requests ---

Result AssetBundleManager::LoadAssetBundles(const AssetBundleList& bundles, const LoadOptions& options) {
  return CreateLoadRequest(bundles, options, false, false);
}
Observable<Unit> AssetBundleManager::LoadAll(const AssetBundleList& bundles, const LoadOptions& options) {
  return LoadAssetBundles(bundles, options).Where([] { return false; }).AsUnit().Then(Engine::ReturnUnit());
}
Result AssetBundleManager::DownloadAssetBundles(const AssetBundleList& bundles, const LoadOptions& options) {
  return CreateLoadRequest(bundles, options, true, false);
}
Result AssetBundleManager::FlatDownloadAssetBundles(const AssetBundleList& bundles, const LoadOptions& options) {
  return CreateLoadRequest(bundles, options, true, true);
}

Result AssetBundleManager::CreateLoadRequest(const AssetBundleList& bundles, const LoadOptions& options, bool isDownloadOnly,
                                             bool isFlatDownload) {
  // Ten bundles with a ChunkSize of 4 become requests of 4, 4 and 2. They are queued together but
  // run one after another, since only one request is current at a time.
  if (options.ChunkSize == 0 || options.ChunkSize >= bundles.size()) return Queue(bundles, options, isDownloadOnly, isFlatDownload);
  std::vector<Result> chunks;
  for (auto first = bundles.begin(); first != bundles.end();) {
    const auto last = first + std::min<std::ptrdiff_t>(options.ChunkSize, bundles.end() - first);
    chunks.push_back(Queue(AssetBundleList(first, last), options, isDownloadOnly, isFlatDownload));
    first = last;
  }
  return Engine::Merge(chunks);
}

// Waits from now on, whether or not somebody subscribes.
Result AssetBundleManager::Queue(const AssetBundleList& bundles, const LoadOptions& options, bool isDownloadOnly, bool isFlatDownload) {
  if (bundles.empty()) return Engine::Empty<AssetBundleReferenceDataPtr>();
  const auto request = std::make_shared<LoadRequest>(*this, bundles, options, isDownloadOnly, isFlatDownload);
  waitingLoadRequests.push_back(request);
  return request->LoadAssetStream()
      .OnCancel([weak = std::weak_ptr(request)] {
        if (const LoadRequestPtr left = weak.lock()) left->Cancel();
      })
      .Share();
}

void AssetBundleManager::CancelAll() {
  // Cancelled requests stay in the queue until UpdateAssetBundleFile takes them out.
  for (const LoadRequestPtr& request : waitingLoadRequests) request->Cancel();
  if (const LoadRequestPtr current = currentLoadRequest) current->Cancel();
}

void AssetBundleManager::UpdateAssetBundleFile() {
  if (!currentLoadRequest && !isLoadingManifest.Value() && waitingAssetBundleKey.empty()) {
    // One that was cancelled ends at once, and makes way.
    while (!currentLoadRequest && !waitingLoadRequests.empty()) {
      // The second pointer keeps the request alive until Execute returns: it has left the queue,
      // and currentLoadRequest may be empty again by then.
      const LoadRequestPtr next = currentLoadRequest = waitingLoadRequests.front();
      waitingLoadRequests.pop_front();
      next->Execute();
    }
  }
  if (currentLoadRequest) downloadProgress.Set(currentLoadRequest->DownloadProgress());
  isEnableInputFilter.Set(currentLoadRequest && currentLoadRequest->IsEnableInputFilter());
  isLoadingAssetBundles.Set(currentLoadRequest != nullptr);
}

Result AssetBundleManager::ReserveAssetBundle(const std::string& assetBundleName, bool ignoreMemoryCache) const {
  if (assetBundleName.empty()) return Engine::Throw<AssetBundleReferenceDataPtr>(AssetBundleLoadException("AssetBundleNameが空です"));
  // The hash is read here, not on subscription, so the stream stays bound to the build of this
  // moment. If a later list gives the bundle another hash, the new data does not pass the filter
  // in FindCacheData.
  const Engine::Hash128 hash = manifestCache.GetHash(assetBundleName);
  if (!hash.IsValid())
    return Refuse("無効なハッシュのAssetBundleです\n対象のAssetBundleファイルが存在しない可能性があります",
                  ErrorCodeID::AssetBundleFileLoad, {assetBundleName});
  return memoryCache.FindCacheData(assetBundleName, hash, ignoreMemoryCache).Share();
}

// --- Keys ---

Observable<Unit> AssetBundleManager::RegisterAssetBundleKey(const std::string& assetBundleKey) {
  // Only the latest key is kept: with A and then B registered before the next update, B alone is
  // loaded.
  waitingAssetBundleKey = assetBundleKey;
  return onManifestLoadStream.First();
}

void AssetBundleManager::UpdateAssetBundleManifest() {
  if (isLoadingAssetBundles.Value() || isLoadingManifest.Value() || waitingAssetBundleKey.empty()) return;
  isLoadingManifest.Set(true);
  // Emptied before the load begins, so a key registered while it runs is not lost and gets its
  // turn afterwards.
  LoadAssetBundleManifest(std::exchange(waitingAssetBundleKey, {}));
}

void AssetBundleManager::LoadAssetBundleManifest(const std::string& assetBundleKey) {
  manifestLoader.ChangeStatus(ManifestStatusType::Loading);
  currentLoadManifest = assetBundleKey;
  manifestCache.ClearCache();
  AssetBundleManifestLoader::LoadAssetBundleManifest(assetBundleKey)
      .Do([this](const auto& manifests) { OnLoadManifestSucceeded(manifests); })  // which the disk may refuse
      .Subscribe([] {}, [this](const std::exception_ptr& error) { OnLoadManifestFailed(error); })
      .AddTo(disposables);
}

void AssetBundleManager::OnLoadManifestSucceeded(const AssetBundleManifestLoader::LoadedManifests& manifests) {
  nowAssetBundleKey = currentLoadManifest;
  manifestCache.RegisterManifest(manifests.NewKeeper, manifests.NewManifest, manifests.OldManifest,
                                 [this](const AssetBundleManifestCache::ChangedBundles& changed) {
                                   for (const auto& [name, path] : changed) {
                                     memoryCache.InvalidCache(name);
                                     Engine::DeleteIfThere(path);  // one that stayed would be taken for the new one
                                   }
                                 });
  AssetBundleFileCache::MoveCacheFile(AssetBundleManifestLoader::TemporaryFilePath(), AssetBundleManifestLoader::PersistentCacheFilePath());
  // Stored after the changed files are deleted and the new list is moved into place. If one of
  // these steps throws, the old key stays stored, so a changed key still counts as changed and its
  // list is downloaded again.
  PlayerPrefsSerializer::SetString(Serialization::PrefsKeys::AssetBundleKey, nowAssetBundleKey);
  // Subscribers run before the status changes. If one of them registers another key, the lines
  // below notice it and set Unloaded, so IsRegisteredAssetBundleKey does not say yes for a list
  // about to be replaced.
  onManifestLoadStream.OnNext();
  currentLoadManifest.clear();
  manifestLoader.ChangeStatus(waitingAssetBundleKey.empty() ? ManifestStatusType::Loaded : ManifestStatusType::Unloaded);
  isLoadingManifest.Set(false);
}

// Without a list of bundles nothing goes on: the question comes again when a change of scenes has swept it away, or when there were no
// popups yet.
Routine AssetBundleManager::OnLoadManifestFailed(std::exception_ptr error) {
  const std::string message = Networking::DiskTrouble(error).value_or(Engine::Localize("Messages/LoadingError_Message"));
  for (bool isToTryAgain = false; !isToTryAgain;) {
    // Gives up a frame in each round, so that a popup that ends at once without an answer cannot
    // keep the loop spinning.
    co_await Engine::NextFrame{};
    const auto answer = co_await Engine::Outcome(Networking::ErrorPrompts::Get().OpenRetryPopup("", message).First());
    isToTryAgain = answer.Value.value_or(false);
  }
  // isLoadingManifest has been true all along, so no request has started, and the same key is
  // tried even when a newer one waits.
  LoadAssetBundleManifest(currentLoadManifest);
}

Observable<Unit> AssetBundleManager::CleanFileCache() {
  // Key and list are forgotten at once, whatever becomes of the returned stream. Bundles in memory
  // are left alone.
  manifestLoader.ChangeStatus(ManifestStatusType::Unloaded);
  manifestCache.ClearCache();
  PlayerPrefsSerializer::DeleteKey(Serialization::PrefsKeys::AssetBundleKey);
  return AssetBundleFileCache::RemoveAllCaches();
}

}  // namespace Radez::QV::AssetManagements
