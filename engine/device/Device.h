#pragma once
// What the game may know of the device. Each fact is read once and may be written over, by those who know better and by tests.
#include <string>

#include "engine/core/Operation.h"

namespace Engine {

struct DeviceFacts {
  int Memory = 0;        // MB
  std::string Graphics;  // the name of the graphics device; by the window
  std::string Model;
  std::string System;    // "Debian GNU/Linux 12"
  std::string Language;  // two letters: "ja"

  // Of the build; the game says who it is.
  std::string AppVersion;          // none: as the game itself says
  std::string AppId = "qv.local";  // also the scheme of links into the game
  std::string Platform = "Linux";
  bool IsProduction = false;

  bool IsNetworkReachable = true;  // false: as in airplane mode, whatever the system says
  bool HasSplashEnded = true;
};

namespace Device {

DeviceFacts& Facts();

struct AdvertisingId {
  std::string Id;
  bool IsAllowed = false;
  std::string Error;  // empty: the id may be used
};
Operation<AdvertisingId> FindAdvertisingId();

enum class Sleep : int { Never = -1, BySystem = -2 };
void SetScreenSleep(Sleep sleep);
Sleep ScreenSleep();

bool HasNetwork();  // now, besides the one within this machine
inline void SetNetworkReachable(bool isReachable) { Facts().IsNetworkReachable = isReachable; }

}  // namespace Device

}  // namespace Engine
