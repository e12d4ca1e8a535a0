#include <gmock/gmock.h>

#include "engine/core/Scenes.h"
#include "engine/data/Crypto.h"
#include "engine/device/App.h"
#include "engine/device/Device.h"
#include "engine/device/StandIn.h"
#include "engine/net/Http.h"
#include "game/data/account/UserDevice.h"
#include "game/data/account/Users.h"
#include "game/net/BattleMasterValidator.h"
#include "game/net/Hosts.h"
#include "game/net/Keychain.h"
#include "game/net/Trackings.h"
#include "game/net/WebLinks.h"
#include "game/net/WebView.h"
#include "tests/support/GameTables.h"

namespace Radez::QV::Networking {
namespace {

using Engine::FrameLoop;
using Engine::StandIn;
using testing::Contains;
using testing::ElementsAre;
using testing::HasSubstr;

class ServicesTest : public testing::Test {
protected:
  // The account id and the name live in two tables, and the web page's variables below need both.
  void LogIn(std::uint64_t account, std::string name) {
    Protocol::User user;
    user.AccountId = account;
    tables.Give(std::vector{user});
    Protocol::UserProfile profile;
    profile.Name = std::move(name);
    tables.Give(std::vector{profile});
  }
  GameTables tables;
};

TEST_F(ServicesTest, HearWhoPlaysAndHowFarHeComes) {
  LogIn(42, "me");
  Trackings::ServiceKeys() = {.CrashReports = "c", .Attribution = "a"};
  Trackings::Setup();
  // Setup makes other calls as well, so only these two are asked for; taking them also clears the
  // record for the exact list below.
  EXPECT_THAT(StandIn::Get().TakeCalls(), testing::IsSupersetOf({"Analytics.SetUserProperty environment Staging", "Analytics.SetUser 42"}));
  Engine::App::SetPaused(true);
  Engine::App::SetPaused(false);
  Trackings::SetScene("HomeScene", "HomeScene");
  Trackings::LogLogin();
  Trackings::LogMultiPlay("0042");
  // Of these two neighbouring ids only one counts as clearing the first island: the event appears
  // below once for each of the two services, not twice.
  Trackings::LogQuestClear(110110312);
  Trackings::LogQuestClear(110110313);
  Trackings::LogTutorialEvent("tutorial_title");  // without tutorial quests it is completed
  // A custom event goes to analytics alone, unlike the login, which attribution gets too.
  Trackings::LogCustomEvent("own");
  Trackings::LogTutorialComplete();
  EXPECT_THAT(StandIn::Get().TakeCalls(),
              ElementsAre("CrashReports.TellPaused true", "CrashReports.TellPaused false", "CrashReports.LeaveBreadcrumb HomeScene",
                          "Analytics.SetScreen HomeScene HomeScene", "Attribution.Log af_login", "Analytics.LogLogin",
                          "Attribution.Log join_group group_id=0042", "Analytics.LogJoinGroup 0042", "Attribution.Log first_island_clear",
                          "Analytics.Log first_island_clear", "Analytics.Log own", "Attribution.Log af_tutorial_completion af_success=true",
                          "Analytics.LogTutorialComplete"));
}

TEST_F(ServicesTest, AWebPageShowsOnceItKnowsThePlayer) {
  // Before there is an account, the advertising id takes its place and the name is empty.
  Models::UserDevice::AdvertisingId() = "ad-1";
  EXPECT_THAT(WebView::ClientVariables(), testing::AllOf(HasSubstr("accountId: 'ad-1'"), HasSubstr("userName: ''")));
  LogIn(42, "a'b\\</script>\n\u2028\u3042");
  EXPECT_THAT(
      WebView::ClientVariables(),
      testing::AllOf(HasSubstr("accountId: '42'"), HasSubstr("userName: 'a\\u0027b\\u005c\\u003c/script\\u003e\\u000a\\u2028\u3042'")));

  const auto view = Engine::NewObject("web")->AddComponent<Engine::WebView>();
  WebView::Open(view, "https://www.example/help", {1, 2, 3, 4});
  EXPECT_TRUE(WebView::IsOpened());
  EXPECT_THAT(StandIn::Get().TakeCalls(),
              ElementsAre("WebView.SetVisible false", "WebView.SetMargins 1 2 3 4", "WebView.Load https://www.example/help"));
  // The view stays hidden until the page has its variables: the script runs first, and only then
  // is the view shown.
  FrameLoop::Steps(2);
  EXPECT_THAT(StandIn::Get().TakeCalls(), ElementsAre("WebView.RunScript", "WebView.SetVisible true"));
  // This foreign address leads to no call at all. The mail address is passed to the system, but
  // without its query, so nothing a page adds there gets out.
  view->Send("https://elsewhere.example");
  view->Send("mailto:help@qv.example?subject=$(x)");
  EXPECT_THAT(StandIn::Get().TakeCalls(), ElementsAre("OpenUrl mailto:help@qv.example"));
  WebView::Close();
  EXPECT_THAT(StandIn::Get().TakeCalls(), ElementsAre("WebView.SetVisible false"));
}

TEST_F(ServicesTest, AVideosIdStaysOneSegment) {
  Hosts::Get().Videos = "https://v";
  EXPECT_EQ(WebLinks::GenerateYouTubeURL("dQ-_4w"), "https://v/embed/dQ-_4w?autoplay=1&modestbranding=1&playsinline=0&rel=0&showinfo=0");
  // Slash, question mark and equals sign are escaped while the dots stay, so the whole id remains
  // one piece of the path and cannot add a parameter.
  EXPECT_THAT(WebLinks::GenerateYouTubeURL("../x?a=b"), testing::StartsWith("https://v/embed/..%2Fx%3Fa%3Db?autoplay"));
}

TEST_F(ServicesTest, TheDeviceIsReportedWithoutAWord) {
  // The report is sent in the player's name and cannot be signed without a key.
  Security::Keychain::SetUserKey(Protocol::PackUserKey(Engine::Bytes(256, std::byte{1})), 1);
  std::string form;
  Engine::Http::SetTransport([&](const Engine::HttpRequest& request) {
    form = Engine::AsText(request.Body);
    // The request fails on purpose; what counts is the form that was sent and that the failure
    // goes no further.
    return Engine::Return(Engine::HttpResponse{.Error = "cut"});
  });
  Engine::Device::Facts().Model = "PC";
  Engine::Device::Facts().System = "Linux";
  Models::UserDevice::PushToken() = "p";
  Models::UserDevice::Send();
  FrameLoop::Steps(3);
  EXPECT_EQ(form, "aid=&pid=p&name=PC&version=Linux");
}

TEST_F(ServicesTest, ABattleBeginsOnlyWithTheServersTables) {
  std::vector<std::string_view> names(Protocol::BattleTables().begin(), Protocol::BattleTables().end());
  Models::SyncableVersion versions{std::string(Models::SyncableVersions::MasterKey)};
  Engine::Bytes digest;
  for (const std::string_view name : names) {
    // Each cached file holds just its table's name, so its digest is the SHA-256 of that name.
    Engine::WriteFile(Models::SyncableFile(name), name);
    versions.Set(name, "1");
    const Engine::Bytes own = Engine::Sha256(Engine::AsBytes(name));
    // The digests are joined without separators in the order of BattleTables, 32 bytes each, so
    // table n begins at byte n * 32.
    digest.insert(digest.end(), own.begin(), own.end());
  }
  Models::SyncableVersions::Install(Models::SyncableVersions::MasterKey, versions);
  EXPECT_TRUE(Security::BattleMasterValidator::ValidateCaches(digest));
  // A digest one byte short is refused, and so is an empty one.
  EXPECT_FALSE(Security::BattleMasterValidator::ValidateCaches(std::span(digest).first(digest.size() - 1)));
  EXPECT_FALSE(Security::BattleMasterValidator::ValidateCaches({}));

  // Byte 128 begins the digest of names[4] and byte 192 that of names[6], so two tables are wrong
  // at once. The check stops at the first and forgets only its version, so the next sync fetches
  // that table again.
  digest[4 * 32] ^= std::byte{1};
  digest[6 * 32] ^= std::byte{1};
  EXPECT_FALSE(Security::BattleMasterValidator::ValidateCaches(digest));
  EXPECT_FALSE(Models::SyncableVersions::Master().Get(names[4])) << "it is asked for again";
  EXPECT_TRUE(Models::SyncableVersions::Master().Get(names[6])) << "those behind it were not looked at";
}

}  // namespace
}  // namespace Radez::QV::Networking
