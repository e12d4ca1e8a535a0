#include "game/app/AppInfo.h"

#include "engine/device/Device.h"

namespace Radez::QV {

using Engine::Device::Facts;

std::string AppInfo::Version() { return Facts().AppVersion; }
bool AppInfo::IsProduction() { return Facts().IsProduction; }
std::string AppInfo::StoreURL() { return "https://store.example/apps/" + Facts().AppId; }

}  // namespace Radez::QV
