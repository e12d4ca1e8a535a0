/*
 * Does on a Linux desktop what a phone offers its apps: opening addresses, copying text, local
 * notifications and the intent that launched the game. Opened addresses and the calls for
 * notifications are noted in the StandIn, which also holds the notifications that still wait.
 * Until ReachTheDesktop has been called no other program is started, and OpenUrl and ShowDue only
 * leave their notes. A waiting notification appears at the first call of ShowDue after its time,
 * not by a timer.
 */
#include "engine/device/PhoneServices.h"

#include <fcntl.h>
#include <spawn.h>
#include <sys/wait.h>
#include <unistd.h>

#include <thread>

#include "engine/core/Single.h"
#include "engine/data/Log.h"
#include "engine/data/WallClock.h"
#include "engine/device/StandIn.h"

extern char** environ;

namespace Engine {
namespace {

struct Desktop {
  bool isReached = false;
  std::string appName, icon;
};

struct ClipboardState {
  std::string text;
  std::function<void(const std::string&)> outlet;
};

std::string SchemeOf(std::string_view url) {
  const auto colon = url.find(':');
  // Without a colon the scheme is empty, and OpenUrl refuses it.
  std::string scheme(url.substr(0, colon == std::string_view::npos ? 0 : colon));
  // Only the letters A to Z are changed, whatever the locale: "HTTPS" becomes "https".
  std::ranges::transform(scheme, scheme.begin(), [](char letter) { return letter >= 'A' && letter <= 'Z' ? letter + 32 : letter; });
  return scheme;
}

// No shell reads the arguments.
bool Run(const std::vector<std::string>& command) {
  std::vector<char*> arguments;
  // These pointers lead into the strings of command, which must stay unchanged until the program
  // is started.
  for (const std::string& each : command) arguments.push_back(const_cast<char*>(each.c_str()));
  arguments.push_back(nullptr);
  posix_spawn_file_actions_t files;
  posix_spawn_file_actions_init(&files);
  for (const int output : {STDOUT_FILENO, STDERR_FILENO}) posix_spawn_file_actions_addopen(&files, output, "/dev/null", O_WRONLY, 0);
  pid_t id = 0;
  const bool isRunning = posix_spawnp(&id, arguments[0], &files, nullptr, arguments.data(), environ) == 0;
  posix_spawn_file_actions_destroy(&files);
  // A child that has ended stays in the process table until somebody waits for it. A thread of its
  // own does so without holding up the caller.
  if (isRunning) std::thread([id] { waitpid(id, nullptr, 0); }).detach();
  return isRunning;
}

// As the desktop's messages write a text.
std::string Quoted(std::string_view text) {
  std::string quoted = "'";
  for (const char letter : text) {
    // "don't" becomes 'don\'t', so a quote within the text does not end it early.
    if (letter == '\'' || letter == '\\') quoted += '\\';
    quoted += letter;
  }
  return quoted + "'";
}

// The text is the headline: what stands below one may have markup. A desktop without notifications shows none.
void ShowOnDesktop(const Desktop& desktop, std::string_view text) {
  // The "--" ends the options, so no later argument is read as one. The 0 replaces no earlier
  // notification, and the -1 leaves it to the desktop how long this one stays.
  Run({"gdbus", "call", "--session", "--dest", "org.freedesktop.Notifications", "--object-path", "/org/freedesktop/Notifications",
       "--method", "org.freedesktop.Notifications.Notify", "--", Quoted(desktop.appName), "uint32 0", Quoted(desktop.icon), Quoted(text),
       "''", "@as []", "@a{sv} {}", "int32 -1"});
}

}  // namespace

bool OpenUrl(std::string_view url) {
  const std::string scheme = SchemeOf(url);
  // Where char is signed, the bytes of a letter such as "é" are negative and would count as
  // controls without the cast.
  const bool hasControls = std::ranges::any_of(url, [](char letter) { return static_cast<unsigned char>(letter) < ' '; });
  if (hasControls || (scheme != "http" && scheme != "https" && scheme != "mailto")) {
    Log::Warn("An address was not opened: only http, https and mailto are");
    return false;
  }
  // A mail may hold a transfer code.
  StandIn::Get().Note("OpenUrl", {std::string(scheme == "mailto" ? url.substr(0, url.find('?')) : url)});
  // Before the desktop is reached, a noted address counts as opened. After that, true says that
  // xdg-open was started, not that it succeeded.
  return !Single<Desktop>().isReached || Run({"xdg-open", std::string(url)});
}

void ReachTheDesktop(std::string appName, std::string icon) {
  // SDL reads these when it opens sound and video, so this has to be called before. The name is
  // moved from only in the last step.
  setenv("SDL_APP_NAME", appName.c_str(), 1);           // for the mixer of the system's sound server
  setenv("SDL_VIDEO_X11_WMCLASS", appName.c_str(), 1);  // for the taskbar
  Single<Desktop>() = {true, std::move(appName), std::move(icon)};
}

void Clipboard::Copy(const std::string& text) {
  ClipboardState& state = Single<ClipboardState>();
  state.text = text;
  // The text is kept first, so LastCopied is already right when the outlet runs, and also when
  // there is none.
  if (state.outlet) state.outlet(text);
}

const std::string& Clipboard::LastCopied() { return Single<ClipboardState>().text; }
void Clipboard::SetOutlet(std::function<void(const std::string&)> outlet) { Single<ClipboardState>().outlet = std::move(outlet); }

bool ServicesUpdater::ShowUpdateDialog() {
  StandIn::Get().Note("ServicesUpdater.ShowUpdateDialog");
  return StandIn::Get().ServicesAreUsable;
}

void LocalNotifications::CancelAll() {
  StandIn::Get().Note("LocalNotifications.CancelAll");
  StandIn::Get().Notifications.clear();
}

void LocalNotifications::Set(std::string_view text, std::int64_t unixSeconds) {
  StandIn::Get().Note("LocalNotifications.Set", {std::string(text), std::to_string(unixSeconds)});
  StandIn::Get().Notifications.push_back({std::string(text), unixSeconds});
}

void LocalNotifications::ShowDue() {
  const double now = WallClock::Now().ToUnixSeconds();
  // Each one that is due is shown and removed in the same pass, so it appears once. A time equal
  // to now is due.
  std::erase_if(StandIn::Get().Notifications, [now](const LocalNotification& each) {
    if (static_cast<double>(each.UnixSeconds) > now) return false;
    StandIn::Get().Note("LocalNotifications.Show", {each.Text});
    if (const Desktop& desktop = Single<Desktop>(); desktop.isReached) ShowOnDesktop(desktop, each.Text);
    return true;
  });
}

bool LocalNotifications::IsPermitted() { return StandIn::Get().NotificationsArePermitted; }
void LocalNotifications::OpenSettings() { StandIn::Get().Note("LocalNotifications.OpenSettings"); }

LaunchIntent LaunchIntent::Current() { return StandIn::Get().LaunchIntent; }
void LaunchIntent::SetLink(std::string url) { StandIn::Get().LaunchIntent = {"android.intent.action.VIEW", std::move(url)}; }

}  // namespace Engine
