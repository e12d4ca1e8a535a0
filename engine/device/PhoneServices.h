#pragma once
// What the phone's system does for the game.
#include <cstdint>
#include <functional>
#include <string>
#include <string_view>

namespace Engine {

// Opens an address in the browser, the store or the mail program: http, https and mailto only.
bool OpenUrl(std::string_view url);
// Without this, addresses and notifications are only noted, as tests and pictures want it. Called once by a game with a window that a
// player sees. The desktop shows the name and the picture file beside a notification.
void ReachTheDesktop(std::string appName, std::string icon);

struct Clipboard {
  static void Copy(const std::string& text);
  static const std::string& LastCopied();
  // Who hands a text on to the other programs. Without one it stays in the game.
  static void SetOutlet(std::function<void(const std::string&)> outlet);
};

struct ServicesUpdater {
  // Whether the phone's services are usable. If not, the player sees a dialog that brings them up to date; ask again later.
  static bool ShowUpdateDialog();
};

struct LocalNotification {
  std::string Text;
  std::int64_t UnixSeconds = 0;
};
struct LocalNotifications {
  static void CancelAll();
  static void Set(std::string_view text, std::int64_t unixSeconds);
  // Shows those whose time has come; to be called now and then while the game is in the background.
  static void ShowDue();
  static bool IsPermitted();
  static void OpenSettings();
};

// Why the game was started or brought back: by a link, for instance. Asked at each return.
struct LaunchIntent {
  std::string Action;  // "android.intent.action.VIEW" for a link
  std::string Data;

  static LaunchIntent Current();
  static void SetLink(std::string url);  // --link
};

}  // namespace Engine
