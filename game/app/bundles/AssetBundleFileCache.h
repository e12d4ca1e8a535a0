#pragma once
#include "engine/data/Files.h"
#include "game/foundation/EngineNames.h"

namespace Radez::QV::AssetManagements {

// The downloaded bundles on the device.
struct AssetBundleFileCache {
  // What the disk does not let go stays, and the log says so.
  static void RemoveCache(const Engine::Path& path);
  static void RemoveTemporaryFiles();
  // Ten files a frame; one value for each.
  static Observable<Unit> RemoveAllCaches();

  static bool IsDownloadedAssetBundle(const Engine::Path& path) { return std::filesystem::exists(path); }
  // Replaces what is there; nothing happens when there is no temporary file.
  static void MoveCacheFile(const Engine::Path& tmpPath, const Engine::Path& movePath);
};

}  // namespace Radez::QV::AssetManagements
