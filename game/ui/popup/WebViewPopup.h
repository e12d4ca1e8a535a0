#pragma once
#include "game/net/WebView.h"
#include "game/ui/popup/CommonPopupInitializeData.h"
#include "game/ui/popup/PopupBase.h"

namespace Radez::QV::UI::Popup {

// A frame round a page of the web. The page lies over everything that the game draws, so it is there only while the popup stands open.
class WebViewPopup : public PopupOf<CommonPopupInitializeData> {
  FIELDS(WebViewPopup, (Ref<Engine::WebView>, viewArea))

public:
  static void Open(const std::string& url);
  // What lies round an area on the screen.
  static Networking::WebView::Margins GetScreenViewAreaMargin(const Engine::RectTransform& area);
  void OnDestroyed() override;

protected:
  void Initialize(const CommonPopupInitializeData& data) override;
};

}  // namespace Radez::QV::UI::Popup
