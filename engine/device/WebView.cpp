/*
 * Turns a plain-text page into rich text in a scrolling panel, with pictures fetched one by one.
 * Load shows the bare address at once and asks the server; a later answer goes through Show again,
 * which has Marked translate the text, measures it with the label itself and places pictures and
 * scroll position. Start has to come first, since without its label Show does nothing. The panel's
 * size should be set before Load, because Show wraps and measures with the size it finds.
 */
#include "engine/device/WebView.h"

#include <sstream>

#include "engine/data/Localization.h"
#include "engine/data/Text.h"
#include "engine/device/StandIn.h"
#include "engine/net/Http.h"
#include "engine/reactive/Scheduler.h"
#include "engine/ui/Graphic.h"
#include "engine/ui/Label.h"
#include "engine/ui/RectTransform.h"
#include "engine/ui/RichText.h"
#include "engine/ui/Screen.h"
#include "engine/ui/Texture.h"
#include "engine/ui/controls/ScrollRect.h"

namespace Engine {

REGISTER(WebView)

namespace {

constexpr float margin = 24;

// The positions count characters of Text. Each line gets a line break before it, so a real heading
// starts at 1 or later and Start 0 can mean that none was found.
struct MarkedPage {
  struct Picture {
    std::string Path;
    std::size_t Start, End;
  };
  std::string Text;
  std::size_t Start = 0;  // of the heading that was asked for
  std::vector<Picture> Pictures;
};

// The page comes from outside: nothing in it is markup.
MarkedPage Marked(const std::string& page, const std::string& place, Colour headingColor, float pictureHeight) {
  constexpr std::string_view picture = "![](/";  // on no other server
  MarkedPage marked;
  int headingSize = 44;
  // Escaping comes before the marking, so that the tags added below stay markup while those of the
  // page do not.
  std::istringstream lines(RichText::Escape(page));
  for (std::string line; std::getline(lines, line); marked.Text += line) {
    marked.Text += '\n';
    if (line.starts_with(picture) && line.ends_with(')')) {
      // The path keeps its slash and loses the bracket: "![](/a.png)" has 11 characters, and
      // substr(4, 6) gives "/a.png".
      const std::string path = line.substr(picture.size() - 1, line.size() - picture.size());
      // A blank in a large font keeps the room in the text over which the picture is laid.
      line = Format("<size={0}> </size>", pictureHeight * 0.9f);
      marked.Pictures.push_back({path, marked.Text.size(), marked.Text.size() + line.size()});
    }
    if (!line.starts_with("# ")) continue;
    // In "# Party {#party}" the name starts at 7 and the title is the 5 characters from 2 on.
    // Without a name the title runs to the line's end.
    const std::size_t name = std::min(line.rfind(" {#"), line.size());
    if (!place.empty() && line.substr(name) == " {#" + place + '}') marked.Start = marked.Text.size();
    line =
        Format("<size={0}><color=#{1}>{2}</color></size>", std::exchange(headingSize, 34), headingColor.ToHex(), line.substr(2, name - 2));
  }
  return marked;
}

}  // namespace

void WebView::Start(std::function<void(const std::string&)> messageHandler, std::function<void()> loadHandler) {
  onMessage = std::move(messageHandler);
  onLoaded = std::move(loadHandler);
  // A second call changes the handlers and keeps the panel.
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

void WebView::Show(const std::string& text, const std::string& url) {
  if (!page) return;
  const vec2 room = RectTransform::Of(panel)->Rect().Size();
  const float pictureHeight = (room.x - 2 * margin) / 3;
  const std::size_t end = std::min(url.find('#'), url.size());
  const MarkedPage marked = Marked(text, url.substr(std::min(end + 1, url.size())), headingColor, pictureHeight);
  // Measuring overwrites the label's text. The measurement of the whole text must therefore stay
  // the last one, as it leaves the page in the label.
  const auto heightOf = [&](const std::string& part) {
    page->SetText(part);
    return page->PreferredSize(room.x - 2 * margin).y;
  };
  // The text is cut before the line break that precedes the heading, or that break would count as
  // a further line.
  const float above = marked.Start > 0 ? heightOf(marked.Text.substr(0, marked.Start - 1)) : 0;
  for (Engine::Transform* old : page->Transform()->Children()) Destroy(Ref<SceneObject>(old->Host()));
  // Requests still under way hold the set they began with, so a new page does not pull it from
  // under them.
  pictures = std::make_shared<AssetSet>();
  for (const MarkedPage::Picture& picture : marked.Pictures) {
    // The picture is centred on its line: with top 100, bottom 310 and height 200 it begins at
    // 105.
    const float top = heightOf(marked.Text.substr(0, picture.Start - 1)), bottom = heightOf(marked.Text.substr(0, picture.End));
    ShowPicture(url.substr(0, url.find('/', url.find("//") + 2)) + picture.Path, (top + bottom - pictureHeight) / 2, pictureHeight);
  }
  // Also the last heading can stand at the top.
  const float height = std::max(heightOf(marked.Text) + margin, above + room.y);
  page->Rectangle()->SetSize({room.x - 2 * margin, height});
  // 1 is the top and 0 the bottom. With room 800, above 600 and a text of 1000, height is 1400 and
  // the position 1 - 600 / 600 = 0. The lower bound of 1 avoids dividing by zero when the page
  // just fills the panel.
  panel->GetComponent<ScrollRect>()->SetPosition({0.5f, 1 - above / std::max(height - room.y, 1.0f)});
}

void WebView::ShowPicture(const std::string& url, float below, float height) {
  const Ref<RawImage> image = NewObject("picture", Ref<Engine::Transform>(page->Transform()))->AddComponent<RawImage>();
  RectTransform& place = *image->Rectangle();
  place.SetAnchors(vec2(0, 1), vec2(0, 1));
  place.SetPivot(vec2(0, 1));
  place.SetAnchoredPosition(vec2(0, -below));
  place.SetSize(vec2(3, 1) * height);
  // The subscription hangs on the image and ends with it. After a failure the image stays without
  // a texture.
  Http::Send({.Url = url})
      .Subscribe(
          [image, set = pictures](const HttpResponse& answer) {
            const Ref<Texture> texture = set->Add(std::make_unique<Texture>());
            if (answer.Status == 200 && texture->LoadImage(answer.Body)) image->SetTexture(texture);
          },
          IgnoreErrors)
      .AddTo(image);
}

void WebView::SetVisible(bool isVisible) {
  StandIn::Get().Note("WebView.SetVisible", {isVisible ? "true" : "false"});
  if (panel) panel->SetActive(isVisible);
}

void WebView::SetMargins(int left, int top, int right, int bottom) {
  StandIn::Get().Note("WebView.SetMargins", {std::to_string(left), std::to_string(top), std::to_string(right), std::to_string(bottom)});
  if (!panel) return;
  RectTransform& place = *RectTransform::Of(panel);
  // Margins of 200 above and 100 below on a screen 2000 high give 100 to 1800: 1700 pixels,
  // centred at 950.
  const vec2 low(left, bottom), high(Screen::Width() - right, Screen::Height() - top);
  place.SetSize((high - low) / Screen::PixelsPerUnit());
  place.SetPosition(vec3(Screen::ToCanvas((low + high) * 0.5f), 0));
}

void WebView::Load(const std::string& url) {
  StandIn::Get().Note("WebView.Load", {url});
  Show(url, url);
  // The server knows pages, and no places on them.
  const std::size_t end = std::min(url.find('#'), url.size());
  // A status other than 200 shows the failure text over the address. Another content type, or a
  // request that fails altogether, leaves the address standing.
  Http::Send({.Url = url.substr(0, end)})
      .Subscribe(
          [this, url](const HttpResponse& answer) {
            if (answer.Status != 200)
              Show((failureText.empty() ? "" : Localize(failureText) + "\n\n") + url, url);
            else if (FindHeader(answer.Headers, "Content-Type").value_or("").starts_with("text/plain"))
              Show(std::string(AsText(answer.Body)), url);
          },
          IgnoreErrors)
      .AddTo(this);
  // This does not wait for the answer, so a failed request is reported as loaded too.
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
