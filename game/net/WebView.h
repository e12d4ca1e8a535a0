#pragma once
#include "engine/device/WebView.h"
#include "game/foundation/EngineNames.h"

namespace Radez::QV::Networking {

// One of the game's web pages over the screen. It shows once it has loaded and knows who looks at it.
struct WebView {
  struct Margins {
    int Left = 0, Top = 0, Right = 0, Bottom = 0;  // in pixels of the screen
  };
  static void Open(const Ref<Engine::WebView>& view, const std::string& url, const Margins& margins);
  static void Close();
  static bool IsOpened();
  // The script that tells the page about the game and its player, if it wants to know.
  static std::string ClientVariables();
};

}  // namespace Radez::QV::Networking
