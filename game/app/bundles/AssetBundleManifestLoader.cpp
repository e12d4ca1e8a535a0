/*
 * Reads the bundle list from the device when the key is the stored one, and otherwise downloads it
 * to a temporary file. Load runs as a coroutine that delivers a single LoadedManifests or fails.
 * It leaves the persistent file and the stored key alone; replacing them is left to the
 * subscriber, who first compares the old list with the new.
 */
#include "game/app/bundles/AssetBundleManifestLoader.h"

#include "engine/data/content/Bundle.h"
#include "game/app/boot/AppInfo.h"
#include "game/app/bundles/AssetBundleWebRequest.h"
#include "game/app/bundles/AssetExceptions.h"
#include "game/foundation/PlayerPrefsSerializer.h"
#include "game/foundation/PrefsKeys.h"

namespace Radez::QV::AssetManagements {
namespace {

using Engine::Bundle;
using Engine::BundlePtr;
using Engine::Path;
using LoadedManifests = AssetBundleManifestLoader::LoadedManifests;

// Nothing when the file holds no manifest.
Observable<Bundle::Loaded> ReadManifest(const Path& file) {
  return Engine::Bundles::Open(file, std::nullopt).AsObservable().SelectMany([](const BundlePtr& bundle) {
    if (!bundle) return Engine::Return(Bundle::Loaded());
    // The captured pointer keeps the bundle alive while it loads, and Finally unloads it after a
    // failure as well as after success.
    return bundle->LoadAll().AsObservable().Finally([bundle] { bundle->Unload(); });
  });
}

AssetBundleManifestCache::Manifest ManifestIn(const Bundle::Loaded& loaded) {
  return loaded.Objects.empty() ? nullptr : loaded.Objects[0].As<Engine::BundleManifest>();
}

// Takes the key by value, because the coroutine goes on after its caller has returned.
Routine Load(std::string assetBundleKey, Engine::Observer<LoadedManifests> observer) {
  const Path persistent = AssetBundleManifestLoader::PersistentCacheFilePath(), temporary = AssetBundleManifestLoader::TemporaryFilePath();
  LoadedManifests manifests;
  const bool isThere = std::filesystem::exists(persistent);
  Bundle::Loaded loaded;
  if (isThere && !AssetBundleManifestLoader::IsAssetBundleKeyChanged(assetBundleKey))
    loaded = (co_await Engine::Outcome(ReadManifest(persistent))).Value.value_or(Bundle::Loaded());
  const bool isDownload = !ManifestIn(loaded);  // also in place of a damaged one
  if (isDownload) {
    // Written beside the persistent file, not over it, because the old list is still read below.
    co_await Networking::AssetBundleWebRequest::GetAsync(assetBundleKey, AssetBundleManifestLoader::AssetBundleManifestName, temporary);
    // No Outcome here: there is nothing left to fall back on, so an error ends the stream and
    // reaches the subscriber.
    loaded = (co_await ReadManifest(temporary)).value();
  }
  manifests.NewManifest = ManifestIn(loaded);
  manifests.NewKeeper = loaded.Keeper;
  if (!manifests.NewManifest) {
    throw AssetBundleLoadException("The manifest cannot be read", ErrorCodeID::AssetBundleFileLoad,
                                   {AssetBundleManifestLoader::AssetBundleManifestName});
  }
  // A list taken from the device is the one already in use, so OldManifest stays empty and
  // RegisterManifest compares nothing.
  if (isDownload && isThere) {
    const Bundle::Loaded old = (co_await Engine::Outcome(ReadManifest(persistent))).Value.value_or(Bundle::Loaded());
    manifests.OldManifest = ManifestIn(old);
    manifests.OldKeeper = old.Keeper;
  }
  observer.OnNext(manifests);
  observer.OnCompleted();
}

}  // namespace

Path AssetBundleManifestLoader::PersistentCacheFilePath() {
  return AppInfo::CombinePersistentAssetBundleCacheFilePath(AssetBundleManifestName);
}
Path AssetBundleManifestLoader::TemporaryFilePath() { return AppInfo::CombineTemporaryAssetBundleCacheFilePath(AssetBundleManifestName); }

bool AssetBundleManifestLoader::IsAssetBundleKeyChanged(std::string_view key) {
  return Serialization::PlayerPrefsSerializer::GetString(Serialization::PrefsKeys::AssetBundleKey) != key;
}

Observable<LoadedManifests> AssetBundleManifestLoader::LoadAssetBundleManifest(const std::string& assetBundleKey) {
  return Engine::FromRoutine<LoadedManifests>([assetBundleKey](Engine::Observer<LoadedManifests> observer, Engine::CancelFlag) {
    return Load(assetBundleKey, std::move(observer));
  });
}

}  // namespace Radez::QV::AssetManagements
