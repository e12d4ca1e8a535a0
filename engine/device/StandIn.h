#pragma once
// On the desktop there is no phone and no outside service behind the game's calls. They are written down here, where tests read them, and
// get the answers that stand here. Keys and tokens are left out.
#include <deque>
#include <optional>
#include <set>
#include <string>
#include <string_view>
#include <vector>

#include "engine/device/OutsideServices.h"
#include "engine/device/PhoneServices.h"
#include "engine/reactive/Subject.h"

namespace Engine {

struct StandIn {
  static StandIn& Get();

  // "Analytics.SetUser 42", since the last call; of many the latest.
  std::vector<std::string> TakeCalls();
  void Note(std::string_view call, const std::vector<std::string>& arguments = {});

  // --- Answers ---
  bool ServicesAreUsable = true;
  bool NotificationsArePermitted = true;
  Engine::LaunchIntent LaunchIntent;
  std::string LinkError;                     // why no short link is made; empty: it is
  std::optional<SocialError> SocialProblem;  // of the next sign-in or post
  bool IsPostCancelled = false;

  // --- What comes from outside ---
  Subject<std::string> PushToken;
  Subject<StringMap> PushMessage;
  Subject<std::string> ReceivedLink;

  // --- What the stand-in keeps ---
  std::vector<LocalNotification> Notifications;
  std::optional<SocialAccount> Account;
  std::set<std::string, std::less<>> Off{"Attribution", "CrashReports"};  // services without a key

private:
  std::deque<std::string> calls;
};

}  // namespace Engine
