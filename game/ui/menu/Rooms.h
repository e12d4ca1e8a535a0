#pragma once
#include "game/ui/popup/PopupInitializeData.h"

namespace Radez::QV::UI {

// Where the game's buttons lead.
struct Rooms {
  // A scene that is still being built has no content yet: then a toast asks the player for patience.
  static bool HasScene(std::string_view sceneName);

  static void OpenPopup(const Popup::PopupInitializeBaseData& data);  // for who wants no answer
};

}  // namespace Radez::QV::UI
