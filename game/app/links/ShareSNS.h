#pragma once
#include "game/foundation/EngineNames.h"

namespace Radez::QV::Social {

// Hands a text to the other apps of the phone. Where the build has no such service, a toast says so.
struct ShareSNS {
  static void Line(std::string_view message);
  static void CopyLink(const std::string& link);  // for whatever the player likes
  static void Mail(std::string_view to, std::string_view subject, std::string_view body);

  struct TwitterConnector {
    static bool IsLogin();
    // One value when it is done, and the server knows the name. Both fail with the service's error, and give no
    // value in a build without the service.
    static Observable<Unit> Login();
    static Observable<Unit> Tweet(const std::string& message, const std::vector<std::string>& hashtags, const std::string& imagePath = {});
    static void Logout();
  };
};

}  // namespace Radez::QV::Social
