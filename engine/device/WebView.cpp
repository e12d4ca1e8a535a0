#include "engine/device/WebView.h"

#include "engine/device/StandIn.h"
#include "engine/reactive/Scheduler.h"
#include "engine/ui/Graphic.h"
#include "engine/ui/Label.h"
#include "engine/ui/RectTransform.h"
#include "engine/ui/Screen.h"

namespace Engine {

REGISTER(WebView)

void WebView::Start(std::function<void(const std::string&)> messageHandler, std::function<void()> loadHandler) {
  onMessage = std::move(messageHandler);
  onLoaded = std::move(loadHandler);
  if (panel) return;
  panel = NewObject("page", Ref<Engine::Transform>(Transform()));
  panel->SetActive(false);
  panel->AddComponent<Image>();
  address = NewObject("address", Ref<Engine::Transform>(panel->Transform()))->AddComponent<Label>();
  address->SetLiteral(true);
  address->SetColor(Colour::Black);
  address->Rectangle()->Fill();
}

void WebView::SetVisible(bool isVisible) {
  StandIn::Get().Note("WebView.SetVisible", {isVisible ? "true" : "false"});
  if (panel) panel->SetActive(isVisible);
}

void WebView::SetMargins(int left, int top, int right, int bottom) {
  StandIn::Get().Note("WebView.SetMargins", {std::to_string(left), std::to_string(top), std::to_string(right), std::to_string(bottom)});
  if (!panel) return;
  RectTransform& place = *RectTransform::Of(panel);
  const vec2 low(left, bottom), high(Screen::Width() - right, Screen::Height() - top);
  place.SetSize((high - low) / Screen::PixelsPerUnit());
  place.SetPosition(vec3(Screen::ToCanvas((low + high) * 0.5f), 0));
}

void WebView::Load(const std::string& url) {
  StandIn::Get().Note("WebView.Load", {url});
  if (address) address->SetText(url);
  Schedulers::Default()
      .Schedule([this] {
        if (onLoaded) onLoaded();
      })
      .AddTo(this);
}

// Scripts hand the page ids that belong in no record.
void WebView::RunScript(const std::string&) { StandIn::Get().Note("WebView.RunScript"); }

void WebView::Send(const std::string& message) {
  if (onMessage) onMessage(message);
}

}  // namespace Engine
