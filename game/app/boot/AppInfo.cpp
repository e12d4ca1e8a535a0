#include "game/app/boot/AppInfo.h"

#include "engine/core/Single.h"
#include "engine/data/Log.h"
#include "engine/device/Device.h"
#include "engine/ui/Screen.h"
#include "protocol/Version.h"

namespace Radez::QV {

using Engine::Device::Facts;

namespace {

struct TemporaryFolder {
  std::string Name = "tmp";
};

void MakeEmpty(const Engine::Path& folder) {
  Engine::DeleteTree(folder);
  std::filesystem::create_directories(folder);
}

}  // namespace

std::string AppInfo::Version() {
  const std::string& told = Facts().AppVersion;
  return told.empty() ? std::string(Protocol::GameVersion) : told;
}
bool AppInfo::IsProduction() { return Facts().IsProduction; }
std::string AppInfo::StoreURL() { return "https://store.example/apps/" + Facts().AppId; }

void AppInfo::PrepareDirectories() {
  for (const Engine::Path& folder : {PersistentCachePath(), PersistentAssetBundleCachePath(), PersistentSyncableCachePath()})
    std::filesystem::create_directories(folder);
  constexpr int mostFolders = 9;
  for (int number = 2;; ++number) {
    try {
      return MakeEmpty(TemporaryPath());
    } catch (const Engine::FileError& error) {
      if (number > mostFolders) throw;
      Engine::Log::Warn("The temporary folder is left as it is: {}", error.what());
    }
    Engine::Single<TemporaryFolder>().Name = "tmp" + std::to_string(number);
  }
}

Engine::Path AppInfo::TemporaryPath() { return CachePath() / Engine::Single<TemporaryFolder>().Name; }

Engine::Rect SafeArea::GetArea() { return Engine::Screen::WholeArea(); }

}  // namespace Radez::QV
