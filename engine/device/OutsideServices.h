#pragma once
// Services on the net that the game reports to or asks. An empty key means that one is off. Answers come a frame later at the earliest.
#include <map>
#include <optional>
#include <stdexcept>
#include <string>
#include <string_view>
#include <vector>

#include "engine/core/Operation.h"

namespace Engine {

using StringMap = std::map<std::string, std::string, std::less<>>;

struct Push {
  static Observable<std::string> Token();  // this device's, whenever it is given one
  static Observable<StringMap> Message();  // a link stands under "link"
};

struct LinkDescription {
  std::string Link, Domain;
  std::string Title, Text, Picture;  // what others see of it
  std::vector<std::string> AppIds;
};
struct Links {
  static Observable<std::string> Received();
  static Operation<std::string> Shorten(const LinkDescription& link);
};

struct Analytics {
  static void SetUserProperty(std::string_view name, std::string_view value);
  static void SetUser(std::string_view id);
  static void SetScreen(std::string_view name, std::string_view className);
  static void LogLogin();
  static void LogTutorialComplete();
  static void LogJoinGroup(std::string_view id);
  static void Log(std::string_view event);
};

// Which advertisement brought the player.
struct Attribution {
  static void Start(std::string_view key, std::string_view appId);
  static void SetUser(std::string_view id);
  static void Log(std::string_view event, const StringMap& values = {});
  static void SetUninstallToken(std::string_view token);
};

struct CrashReports {
  static void Start(std::string_view key);
  static void SetUser(std::string_view id);
  static void LeaveBreadcrumb(std::string_view text);
  static void SetExtra(std::string_view name, std::string_view value);
  static void TellPaused(bool isPaused);
  static void Log(std::string_view text, std::string_view trace, std::string_view type);
};

struct SocialAccount {
  std::int64_t Id = 0;
  std::string Name;
};
struct SocialError : std::runtime_error {
  SocialError(int code, const std::string& text) : std::runtime_error(text), Code(code) {}
  int Code;
};
struct SocialPosting {
  static std::optional<SocialAccount> Account();  // that is signed in
  static Operation<SocialAccount> SignIn();
  static void SignOut();
  // False when the player cancelled it. The picture is a file, or empty.
  static Operation<bool> Compose(std::string_view text, std::string_view picture, const std::vector<std::string>& tags);
};

}  // namespace Engine
