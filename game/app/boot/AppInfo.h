#pragma once
#include "engine/data/Files.h"
#include "engine/maths/Rect.h"

namespace Radez::QV {

// What the game knows of itself, and where it keeps its files. The persistent folders survive a restart, the temporary one is emptied by
// it.
struct AppInfo {
  static constexpr std::string_view RoomServiceVersion = "1";
  static constexpr std::string_view Platform = "Android";
  static std::string Version();
  static bool IsProduction();
  static std::string StoreURL();

  // Makes the folders that are missing, and empties the temporary one. One that another user of the machine has filled gives way to the
  // next.
  static void PrepareDirectories();
  static Engine::Path PersistentDataPath() { return Engine::Folders::Data(); }
  static Engine::Path PersistentCachePath() { return PersistentDataPath() / "PersistentCaches"; }
  static Engine::Path PersistentAssetBundleCachePath() { return PersistentCachePath() / "AssetBundles"; }
  static Engine::Path PersistentSyncableCachePath() { return PersistentCachePath() / "Syncable"; }
  static Engine::Path PersistentSortFilterSettingCachePath() { return PersistentCachePath() / "SortFilterSettings"; }
  static Engine::Path CachePath() { return Engine::Folders::Cache(); }
  static Engine::Path TemporaryPath();
  static Engine::Path TemporaryAssetBundlePath() { return TemporaryPath() / "assetbundles"; }
  static Engine::Path TemporaryWebAssetsPath() { return TemporaryPath() / "webassets"; }

  // The file of that name in one of them; a name that leads out of it is an error.
  static Engine::Path CombinePersistentCacheFilePath(std::string_view name) { return Engine::Below(PersistentCachePath(), name); }
  static Engine::Path CombinePersistentAssetBundleCacheFilePath(std::string_view name) {
    return Engine::Below(PersistentAssetBundleCachePath(), name);
  }
  static Engine::Path CombinePersistentSortFilterSettingCachePath(std::string_view name) {
    return Engine::Below(PersistentSortFilterSettingCachePath(), name);
  }
  static Engine::Path CombineTemporaryFilePath(std::string_view name) { return Engine::Below(TemporaryPath(), name); }
  static Engine::Path CombineTemporaryAssetBundleCacheFilePath(std::string_view name) {
    return Engine::Below(TemporaryAssetBundlePath(), name);
  }
};

// Where panels may stand: the whole screen, cut-outs included.
struct SafeArea {
  static Engine::Rect GetArea();  // in pixels
};

}  // namespace Radez::QV
