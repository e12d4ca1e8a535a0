#pragma once
#include "game/foundation/EngineNames.h"

namespace Radez::QV {

// What the frame of the game asks of the parts that stand beside and above it. Each question has a plain answer until its owner, in his
// own source file, gives his:
//
//   const Neighbours::Owner popups([](Neighbours& all) { all.CloseAllPopups = [] { PopupManager::Instance().CloseAll(false); }; });
struct Neighbours {
  static Neighbours& Get();

  struct Owner {
    explicit Owner(void (*introduce)(Neighbours&));
  };

  // --- What lies over the screens ---
  std::function<std::uint32_t()> ForegroundPopupID = [] { return 0u; };  // 0: no popup is open
  std::function<void()> CloseAllPopups = [] {};                          // at once, and without their messages
  std::function<void()> DisableWaiting = [] {};
  std::function<void(bool isEnabled)> SwitchLoadingIndicator = [](bool) {};  // the busy sign of a scene change
  std::function<void(bool isHeader, bool isFooter)> SwitchGlobalMenu = [](bool, bool) {};

  // --- Requests and the web ---
  std::function<void(const std::string& name)> TrackScene = [](const std::string&) {};
  std::function<void()> DropExpiredWebImages = [] {};

  // --- Asset bundles ---
  std::function<void()> TrimMemoryCache = [] {};
};

}  // namespace Radez::QV
