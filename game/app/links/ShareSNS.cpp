/*
 * Passes texts on to a messenger, the clipboard, the mail app or a social service. What cannot be
 * opened ends in one common toast. Posting runs through Login first, so that an account is there
 * and a newly signed-in one is known to the server.
 */
#include "game/app/links/ShareSNS.h"

#include "engine/data/Localization.h"
#include "engine/device/OutsideServices.h"
#include "engine/device/PhoneServices.h"
#include "game/net/ApiRequest.h"
#include "game/net/Hosts.h"
#include "game/ui/toast/Toaster.h"
#include "protocol/api/Friends.h"

namespace Radez::QV::Social {
namespace {

using Engine::PercentEncode;
using Engine::SocialPosting;

void TellOfNoService() { Toast::Toaster::RegisterSystemToastMessage(Engine::Localize("Messages/NoSharingService")); }

}  // namespace

void ShareSNS::Line(std::string_view message) {
  const std::string& host = Networking::Hosts::Get().Messenger;
  // An empty host means that there is no messenger, and OpenUrl is then not tried.
  if (host.empty() || !Engine::OpenUrl(host + "/R/msg/text/?" + PercentEncode(message))) TellOfNoService();
}

void ShareSNS::CopyLink(const std::string& link) {
  Engine::Clipboard::Copy(link);
  Toast::Toaster::RegisterSystemToastMessage(Engine::Localize("Messages/Room_LinkCopied"));
}

void ShareSNS::Mail(std::string_view to, std::string_view subject, std::string_view body) {
  // Each part is encoded by itself: a subject "A&B" becomes "A%26B" and cannot begin another
  // parameter.
  const std::string address =
      Engine::Format("mailto:{0}?subject={1}&body={2}", PercentEncode(to), PercentEncode(subject), PercentEncode(body));
  if (!Engine::OpenUrl(address)) TellOfNoService();
}

bool ShareSNS::TwitterConnector::IsLogin() { return SocialPosting::Account().has_value(); }

Observable<Unit> ShareSNS::TwitterConnector::Login() {
  // Deferred, so the account is looked up at each subscription and not when Login is called.
  return Engine::Defer([] {
    if (IsLogin()) return Engine::Return(Unit{});
    if (!Networking::Hosts::Get().HasPosts) {
      TellOfNoService();
      // Gives no value, so the SelectMany in Tweet composes nothing.
      return Engine::Empty<Unit>();
    }
    return SocialPosting::SignIn().AsObservable().SelectMany([](const Engine::SocialAccount& account) {
      return Networking::Send(Protocol::ProfilesTwitterRequest{.UserId = account.Id, .ScreenName = account.Name}).AsUnit();
    });
  });
}

Observable<Unit> ShareSNS::TwitterConnector::Tweet(const std::string& message, const std::vector<std::string>& hashtags,
                                                   const std::string& imagePath) {
  // Captured by copy, because the player may take his time to sign in and the caller's references
  // may be gone by then.
  return Login().SelectMany([=] { return SocialPosting::Compose(message, imagePath, hashtags).AsObservable().AsUnit(); });
}

void ShareSNS::TwitterConnector::Logout() {
  if (IsLogin()) SocialPosting::SignOut();
}

}  // namespace Radez::QV::Social
