#pragma once
#include "game/ui/popup/PopupInitializeData.h"

namespace Radez::QV::UI {

// Where the game's buttons lead. A room that is still being built has no content yet: then a toast asks the player for patience.
struct Rooms {
  // They tell the player when they say no.
  static bool HasScene(std::string_view sceneName);
  static bool HasPopup(std::string_view category, std::string_view label);

  static void OpenPopup(const Popup::PopupInitializeBaseData& data);
};

}  // namespace Radez::QV::UI
