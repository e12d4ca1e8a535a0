/*
 * Deletes bundle files one by one or as a whole folder, and moves finished downloads into the
 * cache. A FileError while deleting ends as a warning in the log, while one from a move goes on to
 * the caller. Clearing the whole cache is a routine that goes through the same removal of single
 * files.
 */
#include "game/app/bundles/AssetBundleFileCache.h"

#include "engine/data/Log.h"
#include "game/app/boot/AppInfo.h"

namespace Radez::QV::AssetManagements {
namespace {

void TellOfLeftover(const Engine::FileError& error) { Engine::Log::Warn("Something of the bundles stays on the device: {}", error.what()); }

Routine RemoveAll(Engine::Observer<Unit> observer, Engine::CancelFlag cancelled) {
  constexpr std::size_t filesPerFrame = 10;
  const std::vector<Engine::Path> files = Engine::FilesIn(AppInfo::PersistentAssetBundleCachePath());
  for (std::size_t index = 0; index < files.size() && !cancelled; ++index) {
    AssetBundleFileCache::RemoveCache(files[index]);
    observer.OnNext({});
    // With 25 files the waits come after the 10th, the 20th and the 25th. An empty folder
    // completes without a wait or a value.
    if ((index + 1) % filesPerFrame == 0 || index + 1 == files.size()) co_await Engine::NextFrame();
  }
  observer.OnCompleted();
}

}  // namespace

void AssetBundleFileCache::RemoveCache(const Engine::Path& path) {
  try {
    if (!path.empty()) Engine::DeleteIfThere(path);
  } catch (const Engine::FileError& error) { TellOfLeftover(error); }
}

void AssetBundleFileCache::RemoveTemporaryFiles() {
  try {
    Engine::DeleteTree(AppInfo::TemporaryAssetBundlePath());
  } catch (const Engine::FileError& error) { TellOfLeftover(error); }
}

Observable<Unit> AssetBundleFileCache::RemoveAllCaches() { return Engine::FromRoutine<Unit>(&RemoveAll); }

void AssetBundleFileCache::MoveCacheFile(const Engine::Path& tmpPath, const Engine::Path& movePath) {
  if (std::filesystem::exists(tmpPath)) Engine::MoveReplacing(tmpPath, movePath);
}

}  // namespace Radez::QV::AssetManagements
