/*
 * Ties a native web page to the status of a popup. Open hands the address over as the popup's
 * message, and Initialize subscribes to the status: Opened shows the page inside viewArea, and
 * every later status closes it. OnDestroyed covers a popup that goes while still open.
 */
#include "game/ui/popup/WebViewPopup.h"

#include "engine/ui/Screen.h"
#include "game/ui/popup/PopupManager.h"

namespace Radez::QV::UI::Popup {

REGISTER(WebViewPopup)

using Networking::WebView;

void WebViewPopup::Open(const std::string& url) {
  PopupManager::Instance().OpenPopup<WebViewPopup>(CommonPopupInitializeData::WebViewPopup(url)).Subscribe();
}

void WebViewPopup::Initialize(const CommonPopupInitializeData& data) {
  // The status at the time of subscribing is skipped, since anything but Opened would call
  // WebView::Close at once.
  Status()
      .SkipCurrent()
      .Subscribe([this, url = data.Message](StatusType status) {
        if (status == StatusType::Opened)
          WebView::Open(viewArea, url, GetScreenViewAreaMargin(*Engine::RectTransform::Of(viewArea->Transform())));
        else
          WebView::Close();
      })
      .AddTo(Disposables());
}

void WebViewPopup::OnDestroyed() {
  PopupBase::OnDestroyed();
  if (NowStatus() == StatusType::Opened) WebView::Close();
}

// Margins are distances inward from the screen's edges, with y counted from the bottom. On a
// screen 1000 high, corners at y 200 and 900 give Bottom 200 and Top 100.
WebView::Margins WebViewPopup::GetScreenViewAreaMargin(const Engine::RectTransform& area) {
  const vec2 min = Engine::Ui::LocalToScreenPoint(area, area.Rect().min), max = Engine::Ui::LocalToScreenPoint(area, area.Rect().max);
  const auto pixels = [](float distance) { return static_cast<int>(std::lround(distance)); };
  return {.Left = pixels(min.x),
          .Top = pixels(static_cast<float>(Engine::Screen::Height()) - max.y),
          .Right = pixels(static_cast<float>(Engine::Screen::Width()) - max.x),
          .Bottom = pixels(min.y)};
}

}  // namespace Radez::QV::UI::Popup
