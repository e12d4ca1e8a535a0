#pragma once
#include "game/ui/popup/CommonPopupInitializeData.h"

namespace Radez::QV::UI::Popup {

// Message boxes in one call:
//
//   co_await CommonPopupUtility::OpenSingleButtonPopup("", Localize("Messages/Saved"), Localize("Words/Close"));
//
// The answer comes when the popup has closed; it appears when the stream is subscribed. The device's back button presses the first button.
struct CommonPopupUtility {
  using Position = CommonPopupButtonPosition;
  using ViewData = std::optional<ValueView::ViewData>;
  using OnClicked = std::function<Observable<Unit>(Position)>;  // see CommonPopupInitializeData

  [[nodiscard]] static Observable<Position> Open(CommonPopupInitializeData initializeData, OnClicked onClicked = {});
  [[nodiscard]] static Observable<Unit> OpenSingleButtonPopup(std::string title, std::string message, std::string buttonText,
                                                              ViewData valueData = {}, bool isPlayOpenSE = true, OnClicked onClicked = {});
  [[nodiscard]] static Observable<Position> OpenDoubleButtonPopup(std::string title, std::string message, std::string leftButtonText,
                                                                  std::string rightButtonText, ViewData valueData = {},
                                                                  bool isPlayOpenSE = true, OnClicked onClicked = {});
};

}  // namespace Radez::QV::UI::Popup
