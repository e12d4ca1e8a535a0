#include "engine/device/WebView.h"

#include <sstream>

#include "engine/device/StandIn.h"
#include "engine/net/Http.h"
#include "engine/reactive/Scheduler.h"
#include "engine/ui/Graphic.h"
#include "engine/ui/Label.h"
#include "engine/ui/RectTransform.h"
#include "engine/ui/RichText.h"
#include "engine/ui/Screen.h"
#include "engine/ui/controls/ScrollRect.h"

namespace Engine {

REGISTER(WebView)

namespace {

// The page comes from outside: nothing in it is markup.
std::string WithHeadings(const std::string& page, Colour headingColor) {
  std::string marked;
  std::istringstream lines(RichText::Escape(page));
  for (std::string line; std::getline(lines, line);)
    marked +=
        '\n' + (line.starts_with("# ") ? "<size=34><color=#" + headingColor.ToHex() + '>' + line.substr(2) + "</color></size>" : line);
  return marked;
}

}  // namespace

void WebView::Start(std::function<void(const std::string&)> messageHandler, std::function<void()> loadHandler) {
  onMessage = std::move(messageHandler);
  onLoaded = std::move(loadHandler);
  if (panel) return;
  panel = NewObject("page", Ref<Engine::Transform>(Transform()));
  panel->SetActive(false);
  panel->AddComponent<RaycastArea>();
  panel->AddComponent<RectMask>();
  page = NewObject("text", Ref<Engine::Transform>(panel->Transform()))->AddComponent<Label>();
  page->SetColor(textColor);
  page->SetFontSize(26);
  page->SetLineSpacing(6);
  page->SetAlignment(Align::TopLeft);
  const Ref<ScrollRect> scroll = panel->AddComponent<ScrollRect>();
  scroll->SetHorizontal(false);
  scroll->SetContent(Ref<RectTransform>(page->Rectangle()));
}

void WebView::Show(const std::string& text) {
  constexpr float margin = 24;
  if (!page) return;
  page->SetText(WithHeadings(text, headingColor));
  const vec2 room = RectTransform::Of(panel)->Rect().Size();
  page->Rectangle()->SetSize({room.x - 2 * margin, std::max(page->PreferredSize(room.x - 2 * margin).y + margin, room.y)});
  panel->GetComponent<ScrollRect>()->SetPosition({0.5f, 1});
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
  Show(url);
  Http::Send({.Url = url})
      .Subscribe(
          [this](const HttpResponse& answer) {
            if (answer.Status == 200 && FindHeader(answer.Headers, "Content-Type").value_or("").starts_with("text/plain"))
              Show(std::string(AsText(answer.Body)));
          },
          IgnoreErrors)
      .AddTo(this);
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
