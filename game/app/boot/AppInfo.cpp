#include "game/app/boot/AppInfo.h"

#include "engine/device/Device.h"
#include "engine/ui/Screen.h"

namespace Radez::QV {

using Engine::Device::Facts;

std::string AppInfo::Version() { return Facts().AppVersion; }
bool AppInfo::IsProduction() { return Facts().IsProduction; }
std::string AppInfo::StoreURL() { return "https://store.example/apps/" + Facts().AppId; }

void AppInfo::PrepareDirectories() {
  for (const Engine::Path& folder : {PersistentCachePath(), PersistentAssetBundleCachePath(), PersistentSyncableCachePath()})
    std::filesystem::create_directories(folder);
  Engine::DeleteTree(TemporaryPath());
  std::filesystem::create_directories(TemporaryPath());
}

Engine::Rect SafeArea::GetArea() { return Engine::Screen::WholeArea(); }

}  // namespace Radez::QV
