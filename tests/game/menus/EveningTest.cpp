/*
 * Plays whole stretches of the app as a player would, from the title to the home, its popups and
 * options. The tests hand the driver short scripts, one step to a line, and look in between at the
 * screen, the stored settings and the number of requests that reached a server path. Scripts and
 * direct calls work on the same driver, so each goes on where the last one stopped. The table at
 * the end needs no driver and checks how the tutorial's progress is read from the settings.
 */
#include <gmock/gmock.h>

#include "driver/Road.h"
#include "engine/device/App.h"
#include "engine/device/StandIn.h"
#include "engine/ui/controls/Slider.h"
#include "game/app/boot/AppInfo.h"
#include "game/data/account/Users.h"
#include "game/foundation/PlayerPrefsSerializer.h"
#include "game/menus/TutorialManager.h"
#include "game/menus/options/OptionPopups.h"
#include "game/ui/IndicatorUI.h"
#include "game/ui/menu/GlobalMenuUI.h"
#include "game/ui/menu/HeaderUI.h"
#include "game/ui/popup/OpenPopup.h"
#include "game/ui/popup/PopupManager.h"
#include "tests/support/TemporaryFolders.h"

namespace Radez::QV::UI {
namespace {

namespace Sight = Roads::Sight;
using Models::Users;
using Serialization::PlayerPrefsSerializer;
using Type = OptionPopupInitializeData::OpenType;

class Evening : public testing::Test {
protected:
  void Go(const std::string& steps) { Roads::Go(driver, steps); }

  Roads::Driver driver{HOUSE_ROOT};
};

TEST_F(Evening, TwoTapsMakeOneAccountAndAFailedLoginCanBeTriedAgain) {
  Go(R"(setting Tutorial.Progress 1
        setting Tutorial.UserName "Aoi"
        setting Tutorial.GachaToken "first"
        start)");
  // The point is looked up once and tapped twice without a wait, so the second tap comes while the
  // first is still being worked on.
  const vec2 middle = driver.Reach("startButton");
  for (int tap = 0; tap < 2; ++tap) {
    driver.Press(middle);
    driver.Release();
  }
  Go("wait RegionScreen\nrestart\nwait TitleScreen");
  EXPECT_EQ(Sight::Find("accountId").at(0)->GetComponent<Engine::Label>()->Text(), std::to_string(Users::My()->AccountId));
  // The failed login is repeated from the popup by button1, without another tap on the start
  // button. The count covers the whole test: double tap, restart and retry together made one
  // account.
  Go(R"(fail 500
        tap startButton
        tap button1
        wait RegionScreen
        expect /users/create == 1)");
}

TEST_F(Evening, ATapEndsTheTitlesEntranceEvenWhileItsWorldLoads) {
  Go("follow common/home\nrestart");
  driver.WaitUntil("the title's button", [] { return Sight::Shows("startButton"); });
  // Time is taken from the driver just before the tap, so loading before the button appeared is
  // not counted in the 0.4 seconds.
  const Seconds tapped = driver.Played();
  driver.Press({360, 640});
  driver.Release();
  driver.WaitFor("TitleScreen");
  EXPECT_LT(driver.Played() - tapped, 0.4s);
}

TEST_F(Evening, ALoginThatWasLeftLeadsNowhere) {
  // The lag keeps the login's answer under way while the scene is changed. The second wait, three
  // seconds later, shows that the late answer did not lead away from the title.
  Go(R"(follow common/home
        restart
        wait TitleScreen
        lag 60
        tap startButton
        scene TitleScene
        wait TitleScreen
        seconds 3
        wait TitleScreen
        expect /users/login == 2)");
}

TEST_F(Evening, TheNextDayTheLoginBonusWaitsBeforeTheHome) {
  // The clock is moved before the restart, so that the login falls on a new day. The header must
  // stay off until the bonus has been closed.
  Go("follow common/home\nclock 1 day\nrestart\ntap startButton\nwait Reward/LoginBonus");
  EXPECT_FALSE(GlobalMenuUI::Instance()->Header()->IsEnable());
  Go("seconds 7\ntap backButton\nseconds 7\ntap backButton\nwait HomeTopScreen\nexpect /users/dawn == 1");
  EXPECT_TRUE(GlobalMenuUI::Instance()->Header()->IsEnable());
  // What is on right now leads to where it is on.
  Go("tap miniBanners/cell\nwait Mission/GeneralMission");
}

TEST_F(Evening, TheMenuLeadsToTheOptionsAndBackToTheTitle) {
  Go("follow common/home\ntap menuButton\ntap settingButton\ntap graphicButton\ntap highQuality");
  // The picture changes when the page is left.
  const auto& quality = UserOptionParameter::Instance().GraphicQualityType;
  // The reference is bound once and read again after each step: Middle while the page is open,
  // High once it is left. Only then is the choice stored.
  EXPECT_EQ(quality.Value(), GraphicQuality::Middle);
  Go("back\nwait Option/Top");
  EXPECT_EQ(quality.Value(), GraphicQuality::High);
  EXPECT_EQ(PlayerPrefsSerializer::GetInt("Option.Graphic.Quality"), 2);

  Go("tap soundButton\nwait Option/Sound");
  // Unlike the picture, the volume is taken over and stored as soon as the slider moves, before
  // the page is left.
  Sight::Find("bgmSlider").at(0)->GetComponent<Engine::Slider>()->SetValue(0.25f);
  EXPECT_EQ(UserOptionParameter::Instance().BgmVolume.Value(), 0.25f);
  EXPECT_EQ(PlayerPrefsSerializer::GetFloat("Option.Sound.BGM"), 0.25f);
  // No leaves the player where he was, so the title button can be tapped again. Yes leads to the
  // title, and no popup may be left in front of it.
  Go("back\nback\ntap titleButton\ntap @Words/No\ntap titleButton\ntap @Words/Yes\nwait TitleScreen");
  EXPECT_EQ(Sight::FrontPopup(), "");
}

TEST_F(Evening, NotificationsFollowTheirSwitchesAndThePhone) {
  Go("follow common/home");
  Engine::StandIn::Get().NotificationsArePermitted = false;
  Go("tap menuButton\ntap settingButton\ntap notificationButton\nwait disableCover");
  // The permission changes while the page is open. The page notices when the app comes back from
  // the background, and then lifts its cover.
  Engine::StandIn::Get().NotificationsArePermitted = true;
  Go("away 5 seconds\ngone disableCover\ntap zadezedeSwitch/offButton");
  EXPECT_FALSE(PlayerPrefsSerializer::GetBool("Option.Push.ZadezedeSpawned"));
  EXPECT_TRUE(PlayerPrefsSerializer::GetBool("Option.Push.Stamina"));
}

TEST_F(Evening, FromWhereTheOptionsAreOpenedDecidesWhatTheyOffer) {
  Go("setting Tutorial.Progress 1\nstart\nservices\nwait TitleScreen");
  // Opens the top page for one origin and keeps the names whose button is on the screen, in the
  // order of the list. It closes the page again, so that the next call does not see the old one.
  const auto offered = [this](Type type) {
    Popup::Open(OptionPopupInitializeData::OptionTopPopup(type));
    driver.WaitFor("Option/Top");
    std::vector<std::string> pages{"sound", "graphic", "notification", "sns", "backup", "batchDownload"};
    std::erase_if(pages, [](const std::string& page) { return !Sight::Shows(page + "Button"); });
    Go("back\ngone Option/Top");
    return pages;
  };
  EXPECT_THAT(offered(Type::Header), testing::SizeIs(6));
  EXPECT_THAT(offered(Type::Title), testing::ElementsAre("sound", "graphic", "batchDownload"));
  EXPECT_THAT(offered(Type::Ingame), testing::ElementsAre("sound", "graphic"));
}

TEST_F(Evening, FreeingStorageKeepsTheAccount) {
  Go("follow common/home\nrestart\ntap titleMenuButton\ntap cacheClearButton\ntap @Words/Yes\nwait @Messages/ClearedCache 60");
  // The folder itself has to survive the clearing, since is_empty throws for a path that does not
  // exist.
  EXPECT_TRUE(std::filesystem::is_empty(AppInfo::PersistentAssetBundleCachePath()));
  EXPECT_FALSE(IndicatorUI::IsEnabledFilter(IndicatorUI::UseType::CacheClear));
  Go("tap closeButton\ntap startButton\nwait HomeTopScreen\nexpect /users/create == 1");
}

// What the settings of a player without an account say about his way.
TEST(TutorialManagerTest, GoesOnWhereThePlayerStopped) {
  using Tutorial::TutorialManager;
  // One row holds the settings before the start, the steps that count as done, and the progress
  // stored afterwards. A name without its PushToken does not count as registered, and progress 3
  // without the GachaToken falls back to 1.
  struct Case {
    int progress;
    std::vector<const char*> stored;
    const char* way;
    int progressAfter;
  };
  const Case cases[] = {
      {0, {}, "", 0},
      {1, {}, "title", 1},
      {1, {"UserName"}, "title", 1},
      {1, {"UserName", "PushToken"}, "title name", 1},
      {1, {"UserName", "PushToken", "GachaToken"}, "title name draw", 1},
      {3, {"UserName", "PushToken", "GachaToken"}, "title name draw", 3},
      {3, {"UserName", "PushToken"}, "title name", 1},  // what is lost has to be done again
  };
  for (const Case& each : cases) {
    // Each row gets its own folders, and a progress of 0 is not written at all, as on a first
    // start.
    const Engine::TemporaryFolders folders;
    if (each.progress) PlayerPrefsSerializer::SetInt("Tutorial.Progress", each.progress);
    for (const char* key : each.stored) PlayerPrefsSerializer::SetString(std::string("Tutorial.") + key, "x");
    TutorialManager manager;
    manager.Initialize();
    std::string way;
    if (manager.CanOpenTitleScene()) way += "title";
    if (manager.IsFinishedUserNameRegister()) way += " name";
    if (manager.IsFinishedGacha()) way += " draw";
    EXPECT_EQ(way, each.way) << each.progress << ' ' << each.stored.size();
    EXPECT_EQ(PlayerPrefsSerializer::GetInt("Tutorial.Progress"), each.progressAfter);
    // Drops the shared instances, so that no row sees what an earlier one left in memory.
    Engine::ResetSingles();
  }
}

}  // namespace
}  // namespace Radez::QV::UI
