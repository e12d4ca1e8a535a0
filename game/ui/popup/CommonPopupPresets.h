#pragma once

namespace Radez::QV::UI::Popup {

// Message boxes that many rooms open.
struct CommonPopupPresets {
  // The player has too few jewels; it says how many he has.
  static void OpenShortageJewelPopup();
  // What he is about to do was for a season, which has ended before his eyes.
  static void OpenNotInSessionPopup();
};

}  // namespace Radez::QV::UI::Popup
