#include <gmock/gmock.h>

#include "engine/core/Scenes.h"
#include "engine/data/Content.h"
#include "engine/data/Preferences.h"
#include "engine/data/WallClock.h"
#include "engine/device/App.h"
#include "engine/device/StandIn.h"
#include "engine/net/Http.h"
#include "engine/ui/Label.h"
#include "engine/ui/Screen.h"
#include "engine/ui/Slider.h"
#include "game/app/boot/AppInfo.h"
#include "game/app/boot/BackButton.h"
#include "game/app/boot/BootLoader.h"
#include "game/app/scenes/SceneRootManager.h"
#include "game/data/account/Users.h"
#include "game/foundation/PlayerPrefsSerializer.h"
#include "game/menus/TutorialManager.h"
#include "game/menus/inbox/MiniBanners.h"
#include "game/menus/options/OptionPopups.h"
#include "game/ui/IndicatorUI.h"
#include "game/ui/menu/GlobalMenuUI.h"
#include "game/ui/menu/HeaderUI.h"
#include "game/ui/menu/Rooms.h"
#include "game/ui/popup/PopupManager.h"
#include "server/GameServer.h"
#include "tests/support/Stage.h"
#include "tests/support/TemporaryFolders.h"

namespace Radez::QV::UI {
namespace {

using Models::Users;
using Popup::PopupManager;
using SceneManagements::SceneRootManager;
using Serialization::PlayerPrefsSerializer;
using Type = OptionPopupInitializeData::OpenType;

// The whole game without a window, against its local server.
class Evening : public testing::Test {
protected:
  Evening() { PlayerPrefsSerializer::SetInt("Tutorial.Progress", 1); }

  void Start() {
    const Engine::Path house(HOUSE_ROOT), packed = house / "build" / "content";
    Engine::Folders::Use(data, cache);
    Engine::Content::Open({house / "content", packed});
    server = std::make_shared<Server::GameServer>(Server::GameServer::Settings{data / "server" / "players.sqlite", packed});
    Engine::Http::SetTransport([this](const Engine::HttpRequest& request) {
      requests.push_back(request.Url);
      return Engine::Return(server->Answer(request));
    });
    Engine::Screen::Set(720, 1280);
    Booting::BootLoader::OnBeforeSceneLoad();
    Engine::Scenes::Load("TitleScene");
    Engine::FrameLoop::Step();
    Booting::BootLoader::OnAfterSceneLoad();
    Frames(100);
  }
  // All that is in memory goes.
  void Restart(int daysLater = 0) {
    Engine::Preferences::Flush();
    server = nullptr;
    Engine::ResetSingles();
    if (daysLater) Engine::WallClock::SetForTests(Engine::WallClock::Now().AddDays(daysLater));
    Start();
  }
  void ComeHome() {
    PlayerPrefsSerializer::SetString("Tutorial.UserName", "Aoi");
    PlayerPrefsSerializer::SetString("Tutorial.GachaToken", "first");
    Start();
    Tap("startButton");
    Frames(100);
    ASSERT_EQ(Scene(), "HomeScene");
  }

  void Tap(const char* name) {
    finger.Click(name);
    Frames(30);
  }
  static Ref<SceneObject> Find(const char* name) { return Engine::Finger::Target(name).Object; }
  static std::string Text(const char* name) { return Find(name)->GetComponentInChildren<Engine::Label>()->Text(); }
  static void Frames(int count) { Engine::FrameLoop::Steps(count, Engine::Seconds(1.0 / 30)); }
  static std::string Scene() { return SceneRootManager::Instance().NowSceneName().Value(); }
  static std::string Front() {
    const PopupManager& popups = PopupManager::Instance();
    if (!popups.IsOpened()) return "";
    for (const Ref<Popup::PopupBase>& popup : Engine::FindObjects<Popup::PopupBase>())
      if (popup->RegisterID() == popups.ForegroundPopupID() && popups.IsOpened(popup)) return popup->Category() + "/" + popup->Label();
    return "?";
  }
  long Count(std::string_view path) const {
    return std::ranges::count_if(requests, [&](const std::string& url) { return url.find(path) != std::string::npos; });
  }

  const Engine::TemporaryFolders folders;
  const Engine::Path data = Engine::Folders::Data(), cache = Engine::Folders::Cache();
  std::shared_ptr<Server::GameServer> server;
  std::vector<std::string> requests;
  Engine::Finger finger;
};

TEST_F(Evening, ATapMakesOneAccountAndLeadsHomeAndTheNextEveningItLogsIn) {
  PlayerPrefsSerializer::SetString("Tutorial.UserName", "Aoi");
  PlayerPrefsSerializer::SetString("Tutorial.GachaToken", "first");
  Start();
  EXPECT_FALSE(Users::IsLogin());
  const vec2 middle(360, 400);
  for (int tap = 0; tap < 2; ++tap) {
    finger.Press(middle);
    finger.Release();
  }
  Frames(100);
  EXPECT_EQ(Count("/users/create"), 1);
  EXPECT_EQ(Scene(), "HomeScene");
  EXPECT_TRUE(GlobalMenuUI::Instance()->Header()->IsEnable());
  const std::uint64_t account = Users::My()->AccountId;

  Restart();
  EXPECT_EQ(Text("accountId"), std::to_string(account));
  server->Break({.Status = 500});
  Tap("startButton");
  EXPECT_EQ(Scene(), "TitleScene");
  EXPECT_EQ(Front().substr(0, 6), "Common");
  PopupManager::Instance().CloseAll();
  Frames(10);
  Tap("startButton");
  Frames(60);
  EXPECT_EQ(Scene(), "HomeScene");
  EXPECT_EQ(Count("/users/create"), 1);
}

TEST_F(Evening, TheNextDayTheLoginBonusWaitsBeforeTheHome) {
  ComeHome();
  EXPECT_EQ(Front(), "");
  Restart(1);
  Tap("startButton");
  Frames(100);
  EXPECT_EQ(Front(), "Reward/LoginBonus");
  EXPECT_FALSE(GlobalMenuUI::Instance()->Header()->IsEnable());
  Frames(200);  // the stamp comes down
  Tap("backButton");
  Frames(60);
  EXPECT_EQ(Front(), "");
  EXPECT_TRUE(GlobalMenuUI::Instance()->Header()->IsEnable());
  EXPECT_EQ(Count("/users/dawn"), 1);

  // What is on right now leads to where it is on.
  const auto banners = Engine::FindObjects<MiniBannerCellView>();
  ASSERT_EQ(banners.size(), 1u);
  finger.Click(Ref<SceneObject>(banners.front()->Host()));
  Frames(30);
  EXPECT_EQ(Front(), "Mission/GeneralMission");
}

TEST_F(Evening, TheMenuLeadsToTheOptionsAndBackToTheTitle) {
  ComeHome();
  Tap("menuButton");
  EXPECT_EQ(Front(), "Menu/HeaderMenu");
  Tap("settingButton");
  Tap("graphicButton");
  EXPECT_EQ(Front(), "Option/Graphic");

  // The picture changes when the page is left.
  const auto& quality = UserOptionParameter::Instance().GraphicQualityType;
  Tap("highQuality");
  EXPECT_EQ(quality.Value(), GraphicQuality::Middle);
  Android::BackButtonController::OnClickedBackButton();
  Frames(30);
  EXPECT_EQ(quality.Value(), GraphicQuality::High);
  EXPECT_EQ(PlayerPrefsSerializer::GetInt("Option.Graphic.Quality"), 2);
  EXPECT_EQ(Front(), "Option/Top");

  Tap("soundButton");
  Find("bgmSlider")->GetComponent<Engine::Slider>()->SetValue(0.25f);
  EXPECT_EQ(UserOptionParameter::Instance().BgmVolume.Value(), 0.25f);
  EXPECT_EQ(PlayerPrefsSerializer::GetFloat("Option.Sound.BGM"), 0.25f);
  PopupManager::Instance().CloseAll();

  Tap("menuButton");
  Tap("titleButton");
  Tap("button1");
  EXPECT_EQ(Front(), "Menu/HeaderMenu");
  Tap("titleButton");
  Tap("button2");
  Frames(60);
  EXPECT_EQ(Scene(), "TitleScene");
  EXPECT_EQ(Front(), "");
}

TEST_F(Evening, NotificationsFollowTheirSwitchesAndThePhone) {
  ComeHome();
  Engine::StandIn::Get().NotificationsArePermitted = false;
  Rooms::OpenPopup(OptionPopupInitializeData::NotificationOptionPopup(Type::Header));
  Frames(30);
  EXPECT_TRUE(Find("disableCover")->ActiveSelf());
  Engine::App::SetPaused(true);
  Engine::StandIn::Get().NotificationsArePermitted = true;
  Engine::App::SetPaused(false);
  EXPECT_FALSE(Find("disableCover")->ActiveSelf());
  finger.Click(Find("zadezedeSwitch")->FindBelow("offButton"));
  EXPECT_FALSE(PlayerPrefsSerializer::GetBool("Option.Push.ZadezedeSpawned"));
  EXPECT_TRUE(PlayerPrefsSerializer::GetBool("Option.Push.Stamina"));
}

TEST_F(Evening, FromWhereTheOptionsAreOpenedDecidesWhatTheyOffer) {
  Start();
  const auto offered = [](Type type) {
    Rooms::OpenPopup(OptionPopupInitializeData::OptionTopPopup(type));
    Frames(20);
    std::string names;
    for (const char* name : {"soundButton", "graphicButton", "notificationButton", "snsButton", "backupButton", "batchDownloadButton"})
      if (Find(name)->ActiveSelf()) names += name[0] == 's' && name[1] == 'n' ? 'S' : name[1] == 'a' && name[2] == 't' ? 'd' : name[0];
    PopupManager::Instance().CloseAll();
    Frames(2);
    return names;
  };
  EXPECT_EQ(offered(Type::Header), "sgnSbd");
  EXPECT_EQ(offered(Type::Title), "sgd");
  EXPECT_EQ(offered(Type::Ingame), "sg");
}

TEST_F(Evening, FreeingStorageKeepsTheAccount) {
  ComeHome();
  const std::uint64_t account = Users::My()->AccountId;
  Restart();
  const Engine::Path bundles = AppInfo::PersistentAssetBundleCachePath();
  for (int i = 0; i < 25; ++i) Engine::WriteFile(bundles / std::to_string(i), "x");
  Tap("titleMenuButton");
  Tap("cacheClearButton");
  Tap("button2");
  Frames(30);
  EXPECT_TRUE(std::filesystem::is_empty(bundles));
  EXPECT_FALSE(IndicatorUI::IsEnabledFilter(IndicatorUI::UseType::CacheClear));
  Tap("closeButton");
  Tap("startButton");
  Frames(100);
  EXPECT_EQ(Scene(), "HomeScene");
  EXPECT_EQ(Users::My()->AccountId, account);
  EXPECT_EQ(Count("/users/create"), 1);
}

// What the settings of a player without an account say about his way.
TEST(TutorialManagerTest, GoesOnWhereThePlayerStopped) {
  using Tutorial::TutorialManager;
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
    Engine::ResetSingles();
  }
}

}  // namespace
}  // namespace Radez::QV::UI
