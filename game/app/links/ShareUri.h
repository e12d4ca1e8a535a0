#pragma once
#include "game/foundation/EngineNames.h"

namespace Radez::QV::Social {

// Links that players send each other. What they lead to in the game is encrypted, so that nobody can make one up.
struct ShareUri {
  static Observable<std::string> GeneratePvEUri(const std::string& roomId, const std::string& questId);
  static Observable<std::string> GenerateInviteFriendUri();

  // "https://share/n/payload": the number of the key, and the encrypted text.
  static std::string EncryptDeepLink(std::string_view schemaParameter);
  static std::string DecryptDeepLink(std::string_view deepLink);  // raises for what is no such link

private:
  static Observable<std::string> GetShortLinkAsync(const std::string& schemaParameter, const std::string& imageFile);
};

}  // namespace Radez::QV::Social
