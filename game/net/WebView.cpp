/*
 * Shows a web page in a view that the caller supplies, and remembers the last one opened so that
 * Close and IsOpened need no argument. Open keeps the view hidden while the page loads; the second
 * callback then runs the script from ClientVariables and makes the view visible. Values reach that
 * script through Quoted, which turns each into a string literal.
 */
#include "game/net/WebView.h"

#include "engine/core/Single.h"
#include "engine/data/Crypto.h"
#include "engine/data/Text.h"
#include "engine/device/PhoneServices.h"
#include "game/app/boot/AppInfo.h"
#include "game/data/account/UserDevice.h"
#include "game/data/account/Users.h"
#include "game/foundation/PlayerPrefsSerializer.h"
#include "game/foundation/PrefsKeys.h"
#include "game/foundation/rendering/GraphicsQuality.h"

namespace Radez::QV::Networking {
namespace {

using Models::UserDevice;
using Serialization::PlayerPrefsSerializer;

struct Opened {
  Ref<Engine::WebView> view;
  bool isOpened = false;
};
Opened& Last() { return Engine::Single<Opened>(); }

// A text as the page's script reads it. Players choose their names: nothing in one may end the text, or the script.
std::string Quoted(std::string_view text) {
  constexpr std::string_view harmless = " -_.,:;()/+#@";
  std::string quoted = "'";
  for (const char32_t point : Engine::CodePoints(text)) {
    // JavaScript counts U+2028 and U+2029 as line ends, which older engines do not accept inside a
    // string.
    const bool isLineBreak = point == 0x2028 || point == 0x2029;
    // The test for ASCII stands first because std::isalnum is defined only for EOF and values that
    // fit an unsigned char.
    const bool isPlain =
        point < 0x80 && (std::isalnum(static_cast<int>(point)) || harmless.find(static_cast<char>(point)) != std::string_view::npos);
    if (isPlain || (point >= 0x80 && !isLineBreak))
      quoted += Engine::FromCodePoints({&point, 1});
    else
      quoted += "\\u" + Engine::Hex(std::array{std::byte(point >> 8), std::byte(point)});
  }
  return quoted + "'";
}

}  // namespace

std::string WebView::ClientVariables() {
  // Without a user the profile is not asked for: accountId then carries the advertising id, and
  // userName is empty.
  const auto user = Models::Users::My();
  const auto profile = user ? Models::UserProfiles::My() : nullptr;
  const int quality = PlayerPrefsSerializer::GetIntOrDefault(Serialization::PrefsKeys::GraphicQuality,
                                                             static_cast<int>(GraphicsQuality::GetDefaultQuality()));
  const std::pair<const char*, std::string> variables[] = {
      {"clientVersion", AppInfo::Version()},
      {"platform", std::string(AppInfo::Platform)},
      {"assetBundleKey", PlayerPrefsSerializer::GetString(Serialization::PrefsKeys::AssetBundleKey)},
      {"graphicsQuality", std::to_string(quality)},
      {"device", UserDevice::DeviceName()},
      {"accountId", user ? std::to_string(user->AccountId) : UserDevice::AdvertisingId()},
      {"userName", profile ? profile->Name : ""},
      {"operatingSystem", UserDevice::OperatingSystem()},
  };
  // For an unknown name typeof gives 'undefined' instead of throwing, so a page without the
  // function ignores the script.
  std::string script = "if (typeof OnClientVariablesChange === 'function') OnClientVariablesChange({";
  for (const auto& [name, value] : variables) script += std::string(name) + ": " + Quoted(value) + ", ";
  return script + "});";
}

void WebView::Open(const Ref<Engine::WebView>& view, const std::string& url, const Margins& margins) {
  Last() = {view, true};
  const auto onMessage = [](const std::string& message) {
    // Nothing else of a page reaches the system.
    if (message.starts_with("mailto:")) Engine::OpenUrl(message);
  };
  view->Start(onMessage, [view] {
    view->RunScript(ClientVariables());
    view->SetVisible(true);
  });
  view->SetVisible(false);
  view->SetMargins(margins.Left, margins.Top, margins.Right, margins.Bottom);
  view->Load(url);
}

void WebView::Close() {
  if (Last().view) Last().view->SetVisible(false);
  Last().isOpened = false;
}

bool WebView::IsOpened() { return Last().isOpened; }

}  // namespace Radez::QV::Networking
