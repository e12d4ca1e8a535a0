// What a new player meets that a road cannot tell: how soon and how safely he fights, a download that fails, what is
// remembered of notices and picture books, and long lists of friends.
#include "driver/Dojo.h"
#include "driver/Road.h"
#include "engine/data/WallClock.h"
#include "game/app/boot/AppInfo.h"
#include "game/app/bundles/AssetBundleManager.h"
#include "game/battle/status/ActorStatus.h"
#include "game/data/account/UserParams.h"
#include "game/foundation/PlayerPrefsSerializer.h"
#include "game/menus/notices/Announces.h"
#include "game/menus/tutorial/MiniTutorial.h"
#include "game/net/ApiRequest.h"
#include "protocol/api/Friends.h"
#include "tests/support/TemporaryFolders.h"

namespace Radez::QV::Roads {
namespace {

// Plays against the driver's local server in folders of its own. A test that needs a failing
// server puts its own transport in front of that server, and passes on what is not meant to fail.
class Newcomer : public testing::Test {
protected:
  // The next call of this address gets a plain no, after which nothing is tried again.
  void RefuseOnce(std::string path) {
    refusedPath = std::move(path);
    // The transport stays in place after the refusal: with refusedPath empty it hands requests on
    // to the local server. It holds this, so it is of use only as long as the fixture lives.
    Engine::Http::SetTransport([this](const Engine::HttpRequest& request) {
      if (refusedPath.empty() || request.Url.find(refusedPath) == std::string::npos)
        return Engine::Return(driver.LocalServer().Answer(request));
      // Cleared before the answer goes out, so that the same address is served normally when the
      // player tries again.
      refusedPath.clear();
      Protocol::ResponseBase refusal;
      refusal.Error = {.Action = Protocol::ErrorAction::Popup, .Message = "No"};
      // The status is 200 and the no stands in the packed body, so the connection counts as sound
      // and the refusal is the server's own word.
      return Engine::Return(Engine::HttpResponse{.Status = 200, .Headers = {}, .Body = Engine::Pack(refusal), .Error = ""});
    });
  }

  std::string refusedPath;
  // Declared before driver, and so made before it and destroyed after it: the driver never
  // outlives the folders.
  const Engine::TemporaryFolders folders;
  Driver driver{HOUSE_ROOT};
};

TEST_F(Newcomer, WhoSkipsFightsAfterTwoTapsAndWithinTenSeconds) {
  driver.Start();
  // Read after Start, so that the launch itself does not count towards the ten seconds.
  const auto start = Engine::WallClock::Now().ToUnixSeconds();
  Go(driver, "tap skipButton\ntap @Words/Yes\nwait Playing\nwait @Messages/TapGuide");
  const auto seconds = Engine::WallClock::Now().ToUnixSeconds() - start;  // of the game's own time
  RecordProperty("seconds", std::to_string(seconds));
  EXPECT_LT(seconds, 10);
}

TEST_F(Newcomer, NoBlowFellsHimInTheFirstBattleAndAFallWouldNotEndHisWay) {
  Go(driver, "start\ntap skipButton\ntap @Words/Yes\nwait Playing\nwait @Messages/TapGuide");
  const Ref<Actor> hero = Dojo::Hero(), enemy = Dojo(driver).Dummy(2);
  // The hero must be back at full HP after each of the three blows, not merely alive; the 4 s
  // between them leave time for a blow to take effect.
  for (int blow = 0; blow < 3; ++blow) {
    Dojo::Deal(Dojo::Blow(1e6f), enemy, hero);
    driver.Pass(4s);
    EXPECT_EQ(hero->Status()->RemainHP(), hero->Status()->HP());
  }
  // As no blow brings him down, the fall is forced by writing his HP. Ten seconds are then enough
  // for a popup of defeat to show itself, and none may.
  hero->Status()->SetRemainHP(0);
  driver.Pass(10s);
  EXPECT_EQ(Sight::FrontPopup(), "");
  Go(driver, "tap skipButton\ntap @Words/Yes\nwait PlayOpeningBScreen\nexpect /quests/retire == 0");
}

TEST_F(Newcomer, ADownloadOfEverythingThatFailsAsksAndGoesOn) {
  Go(driver, "start\nsetting Tutorial.Progress 1\nrestart\ntap titleMenuButton\ntap optionButton");
  // Counts down with each bundle that is asked for: the first 30 are served, the 31st and those
  // after it get a 503 until the number is raised again. Other requests do not touch it, since the
  // address is compared first.
  int bundlesToCome = 30;
  Engine::Http::SetTransport([&](const Engine::HttpRequest& request) {
    if (request.Url.find("/assetbundles/") != std::string::npos && bundlesToCome-- <= 0)
      return Engine::Return(Engine::HttpResponse{.Status = 503, .Headers = {}, .Body = {}, .Error = ""});
    return Engine::Return(driver.LocalServer().Answer(request));
  });
  // The first Retry is tapped while the server still fails. Waiting until the question is gone,
  // and then for it to return, shows that a second failure asks again instead of hanging or giving
  // up.
  Go(driver, R"(tap batchDownloadButton
                tap @Words/Yes
                tap @Words/Retry
                gone @Words/Retry
                wait @Words/Retry)");
  // From here on the countdown cannot run out, so the next Retry fetches what is still to come.
  bundlesToCome = std::numeric_limits<int>::max();
  Go(driver, "tap @Words/Retry\nwait Option/BatchDownload\nwait Option/Top 120");
  const std::filesystem::directory_iterator kept(AppInfo::PersistentAssetBundleCachePath());
  const auto all = AssetManagements::AssetBundleManager::Instance().ManifestCache().GetAllAssetBundles();
  // Counts files against the names in the manifest: with 200 names, 199 files are enough. More
  // files than that do no harm, as the folder may hold other things than bundles.
  EXPECT_GE(std::distance(begin(kept), end(kept)), std::ssize(all) - 1) << "all but the battle's tuning";
}

TEST_F(Newcomer, OnlyAnImportantNoticeComesAgainOnTheSameDayAndOnlyInItsTime) {
  // Enters the game twice without moving the clock in between. The first time it goes back through
  // the popups as far as the notices; the second time it stops right after the tap on start, so
  // that the caller's next wait decides what has to come up.
  const auto comeHomeTwice = [this](int daysLater) {
    Go(driver, Engine::Format(R"(clock {0} days
                                 restart
                                 tap startButton
                                 wait Reward/LoginBonus
                                 back until Menu/Announce
                                 restart
                                 tap startButton)",
                              daysLater));
  };
  Go(driver, "follow common/home\nsetting Announce.NextShowAnnounceTime \"\"");
  comeHomeTwice(1);
  Go(driver, "wait HomeTopScreen");
  comeHomeTwice(51);
  // Of the three calls, the one before this line is the one after which the notice must come a
  // second time; after the other two the home follows directly.
  Go(driver, "wait \"The traders cast off\"\ntap @Words/Close\nwait HomeTopScreen");
  comeHomeTwice(2);
  Go(driver, "wait HomeTopScreen");
}

TEST_F(Newcomer, ABookOpensOnceWhateverWasStored) {
  using Serialization::PlayerPrefsSerializer;
  using Tutorial::MiniTutorial;
  constexpr std::string_view key = "MiniTutorial.Progress";
  constexpr auto town = MiniTutorial::TutorialType::Town;
  driver.Start();
  EXPECT_FALSE(MiniTutorial::Instance().IsViewable(town)) << "not during the first steps";

  Follow(driver, "common/account");
  // Each pair is the stored text before and after the book was opened. Town has the fifth place,
  // so "1,1" is filled up with zeros to six places and becomes "1,1,0,0,1,0". What is no number,
  // or too large a one, counts as 0, as with x, the empty place and 99999999999. A seventh value
  // is kept as it was.
  const std::pair<const char*, const char*> cases[] = {
      {"", "0,0,0,0,1,0"}, {"1,1", "1,1,0,0,1,0"}, {"x,1,,99999999999,what", "0,1,0,0,1,0"}, {"0,0,0,0,0,0,7", "0,0,0,0,1,0,7"}};
  for (const auto& [before, after] : cases) {
    SCOPED_TRACE(before);
    PlayerPrefsSerializer::SetString(key, before);
    MiniTutorial::Instance().OpenIfNeeded(town);
    // The second call must not open the book again: a second one would still be there after the
    // single back below.
    MiniTutorial::Instance().OpenIfNeeded(town);
    Go(driver, "wait Tutorial/MiniTutorial");
    EXPECT_EQ(PlayerPrefsSerializer::GetString(key), after);
    Go(driver, "back\ngone Tutorial/MiniTutorial 2");
  }
}

TEST_F(Newcomer, FriendListsStayAsTheyWereWhenTheServerSaysNo) {
  Follow(driver, "common/home");
  // Sent through the network layer and not by way of the screens; the twelve make the list long
  // enough for a second page.
  for (std::uint64_t resident = 900'000'001; resident <= 900'000'012; ++resident) {
    Networking::Send(Protocol::FriendsFollowRequest{.AccountId = resident}).Subscribe();
    driver.Frames(5);
  }
  // The newest stand first, so the second page holds the two with whom he began.
  Go(driver, R"(tap menuButton
                tap friendButton
                wait Menu/FriendTop
                tap followButton
                wait "1 / 2")");
  // Set after the first page has come, so that the refusal meets the turn to the second. After
  // Stop the list must still stand at "1 / 2", and the same button must then work.
  RefuseOnce("/friends/follows");
  Go(driver, R"(tap nextButton
                tap @Words/Stop
                wait Friend/List
                wait "1 / 2"
                tap nextButton
                wait "2 / 2"
                wait @Residents/Name_1
                gone nextButton
                tap previousButton
                wait @Residents/Name_12
                back
                wait Menu/FriendTop)");
  // A follower whose removal is refused is a follower still, and can be removed again.
  RefuseOnce("/friends/remove_follower");
  // The count stays at 9 after the refusal and falls to 8 after the removal that is granted, so it
  // follows the server's answer and not the tap.
  Go(driver, R"(tap followerButton
                tap removeButton
                tap @Words/Yes
                tap @Words/Stop
                wait Friend/List
                expect UserParams.FollowersCount == 9
                tap removeButton
                tap @Words/Yes
                wait @Messages/FollowerReleased
                expect UserParams.FollowersCount == 8)");
}

}  // namespace
}  // namespace Radez::QV::Roads
