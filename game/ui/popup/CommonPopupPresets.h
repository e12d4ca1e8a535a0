#pragma once

namespace Radez::QV::UI::Popup {

// Message boxes that many rooms open.
struct CommonPopupPresets {
  // The player has too few jewels; it says how many he has.
  static void OpenShortageJewelPopup();
};

}  // namespace Radez::QV::UI::Popup
