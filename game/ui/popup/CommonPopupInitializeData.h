#pragma once
#include <functional>
#include <optional>

#include "game/ui/ValueView.h"
#include "game/ui/popup/PopupInitializeData.h"

namespace Radez::QV::UI::Popup {

enum class CommonPopupButtonPosition : std::int32_t { Left, Right };

// What a message box shows. All texts may carry markup: escape those that other players wrote.
struct CommonPopupInitializeData : PopupInitializeBaseData {
  static constexpr std::string_view CommonPopupCategoryName = "Common";
  static constexpr std::string_view NoButtonCommonPopupName = "NoButton";
  static constexpr std::string_view SingleButtonCommonPopupName = "SingleButton";
  static constexpr std::string_view DoubleButtonCommonPopupName = "DoubleButton";
  static constexpr std::string_view WebViewPopupName = "WebView";

  explicit CommonPopupInitializeData(std::string_view label)
      : PopupInitializeBaseData(std::string(CommonPopupCategoryName), std::string(label)) {}

  // An empty title or caption takes its row or button away.
  static CommonPopupInitializeData NoButtonPopup(std::string title, std::string message, bool isPlayOpenSE = true);
  static CommonPopupInitializeData SingleButtonPopup(std::string title, std::string message, std::string buttonText,
                                                     bool isPlayOpenSE = true);
  static CommonPopupInitializeData DoubleButtonPopup(std::string title, std::string message, std::string leftButtonText,
                                                     std::string rightButtonText, bool isPlayOpenSE = true);
  static CommonPopupInitializeData WebViewPopup(std::string url);  // in place of the message

  std::string Title, Message;
  std::string Button1, Button2;
  std::optional<ValueView::ViewData> ValueViewData;
  Engine::Ref<Engine::Texture> Texture;  // a picture above the message, in its own size
  // What a press starts, a request for example. The popup stays until that has given a value; when it ends without one, the player may
  // press again.
  std::function<Observable<Unit>(CommonPopupButtonPosition)> OnClicked;
  // It comes by itself, perhaps under a busy finger: for a second its buttons are off, and the back button presses none.
  bool IsUnasked = false;
};

}  // namespace Radez::QV::UI::Popup
