#pragma once
#include "engine/core/Component.h"
#include "engine/maths/Colour.h"

namespace Engine {

class AssetSet;
class Label;

// A web page over the game. The desktop shows a page of plain text, and of any other its address, on whatever lies behind it.
// A line that begins with "# " is a heading, the first one larger; one that ends in "{#name}" is where an address with "#name" leads.
// "![](/webassets/help/party.png)" is a picture of the same server, three times as wide as high.
class WebView : public Component {
  FIELDS(WebView, (Colour, textColor, Colour::White), (Colour, headingColor, Colour::White), (std::string, failureText))

public:
  // What the page sends goes to the first, the end of each load to the second.
  void Start(std::function<void(const std::string&)> onMessage, std::function<void()> onLoaded);
  void SetVisible(bool isVisible);
  void SetMargins(int left, int top, int right, int bottom);  // in pixels of the screen
  void Load(const std::string& url);
  void RunScript(const std::string& script);

  void Send(const std::string& message);  // what tests do in place of the page

private:
  void Show(const std::string& text, const std::string& url);
  void ShowPicture(const std::string& url, float below, float height);

  std::function<void(const std::string&)> onMessage;
  std::function<void()> onLoaded;
  Ref<SceneObject> panel;
  Ref<Label> page;
  std::shared_ptr<AssetSet> pictures;
};

}  // namespace Engine
