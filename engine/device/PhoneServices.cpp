#include "engine/device/PhoneServices.h"

#include <spawn.h>
#include <sys/wait.h>

#include <thread>

#include "engine/core/Single.h"
#include "engine/data/Log.h"
#include "engine/device/StandIn.h"

extern char** environ;

namespace Engine {
namespace {

struct UrlOpening {
  bool isReal = false;
};

struct ClipboardState {
  std::string text;
  std::function<void(const std::string&)> outlet;
};

std::string SchemeOf(std::string_view url) {
  const auto colon = url.find(':');
  std::string scheme(url.substr(0, colon == std::string_view::npos ? 0 : colon));
  std::ranges::transform(scheme, scheme.begin(), [](char letter) { return letter >= 'A' && letter <= 'Z' ? letter + 32 : letter; });
  return scheme;
}

// As one argument of a program, so that no shell reads it.
bool OpenOnDesktop(const std::string& url) {
  char program[] = "xdg-open";
  char* arguments[] = {program, const_cast<char*>(url.c_str()), nullptr};
  pid_t id = 0;
  if (posix_spawnp(&id, program, nullptr, nullptr, arguments, environ) != 0) return false;
  std::thread([id] { waitpid(id, nullptr, 0); }).detach();
  return true;
}

}  // namespace

bool OpenUrl(std::string_view url) {
  const std::string scheme = SchemeOf(url);
  const bool hasControls = std::ranges::any_of(url, [](char letter) { return static_cast<unsigned char>(letter) < ' '; });
  if (hasControls || (scheme != "http" && scheme != "https" && scheme != "mailto")) {
    Log::Warn("An address was not opened: only http, https and mailto are");
    return false;
  }
  // A mail may hold a transfer code.
  StandIn::Get().Note("OpenUrl", {std::string(scheme == "mailto" ? url.substr(0, url.find('?')) : url)});
  return !Single<UrlOpening>().isReal || OpenOnDesktop(std::string(url));
}

void LetUrlsLeaveTheGame() { Single<UrlOpening>().isReal = true; }

void Clipboard::Copy(const std::string& text) {
  ClipboardState& state = Single<ClipboardState>();
  state.text = text;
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

bool LocalNotifications::IsPermitted() { return StandIn::Get().NotificationsArePermitted; }
void LocalNotifications::OpenSettings() { StandIn::Get().Note("LocalNotifications.OpenSettings"); }

LaunchIntent LaunchIntent::Current() { return StandIn::Get().LaunchIntent; }
void LaunchIntent::SetLink(std::string url) { StandIn::Get().LaunchIntent = {"android.intent.action.VIEW", std::move(url)}; }

}  // namespace Engine
