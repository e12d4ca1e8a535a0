// A player never loses his game: whatever happened to his files, he gets back in, or is told what to do.
#include <fstream>

#include "driver/Road.h"
#include "engine/data/WallClock.h"
#include "game/app/boot/AppInfo.h"
#include "game/app/bundles/AssetBundleManager.h"
#include "game/app/scenes/SceneArguments.h"
#include "game/app/scenes/SceneRootManager.h"
#include "game/data/account/Currencies.h"
#include "game/foundation/time/Times.h"
#include "game/menus/TutorialManager.h"
#include "protocol/tables/Heroes.h"

namespace Radez::QV::Roads {
namespace {

using Engine::Path;
using Models::SyncableFile;

void Damage(const Path& file) { Engine::WriteFile(file, "damaged beyond all reading"); }
void DamageAllIn(const Path& folder) { std::ranges::for_each(Engine::FilesIn(folder), Damage); }
void Halve(const Path& file) { std::filesystem::resize_file(file, std::filesystem::file_size(file) / 2); }
// Turns the lowest bit of a single byte, so the length stays the same. With -3 and a file of 100
// bytes it is byte 97 that changes. The place must lie within the file, for it is not checked.
void TurnByte(const Path& file, int place) {  // counted from the end when it is below 0
  Engine::Bytes content = Engine::ReadFile(file);
  content[static_cast<std::size_t>(place < 0 ? place + std::ssize(content) : place)] ^= std::byte{1};
  Engine::WriteFile(file, content);
}
void Empty(const Path& file) { std::filesystem::resize_file(file, 0); }
Path ServerFolder() { return Engine::Folders::Data() / "server"; }

class Survival : public testing::Test {
protected:
  // Each test begins with an account that has reached the home and got 777 on top of what a new
  // one owns; that surplus tells the old game from a fresh one.
  Survival() { Go(driver, "follow common/home\ngive wallet 1 777"); }
  void StartAfter(const std::function<void()>& mishap) {
    // The mishap strikes between End and Start, when no running game can write the files again
    // from memory.
    driver.End();
    mishap();
    driver.Start();
  }

  void ExpectANewGameToBeOffered() {
    Go(driver, R"(tap startButton
                  wait @Messages/UnknownAccount
                  tap @Words/Yes
                  seconds 2)");
    EXPECT_FALSE(Tutorial::TutorialManager::Instance().IsFinishedGacha()) << "he has no name yet, and no hero";
    // The first creation was that of the constructor, so a count of 2 means that a new account was
    // really made.
    Go(driver, R"(follow common/account
                  expect /users/create == 2)");
  }

  Driver driver{HOUSE_ROOT};
};

TEST_F(Survival, WhatIsLostOnTheDeviceComesBackFromTheServer) {
  const std::uint64_t gold = Models::UserWallets::All().First()->Amount;
  // The cases run one after another on the same driver, so each mishap strikes what the recovery
  // from the one before has left behind.
  const std::pair<const char*, std::function<void()>> cases[] = {
      {"the account's table is damaged", [] { Damage(SyncableFile("u")); }},
      {"the wallets are gone", [] { Engine::DeleteIfThere(SyncableFile("uw")); }},
      {"the key is gone", [] { Engine::DeleteIfThere(SyncableFile("User")); }},
      {"a byte of the key is another", [] { TurnByte(SyncableFile("User"), 40); }},
      {"a byte of the account's number is another", [] { TurnByte(SyncableFile("User"), -3); }},
      {"key and tables are damaged, as after a build with other keys", [] { DamageAllIn(AppInfo::PersistentSyncableCachePath()); }},
      {"the bundles and their list are damaged", [] { DamageAllIn(AppInfo::PersistentAssetBundleCachePath()); }},
      {"the list of bundles is cut short", [] { Halve(AssetManagements::AssetBundleManifestLoader::PersistentCacheFilePath()); }},
      {"the bundles are cut short, and their list is whole",
       [] {
         // The list is spared, so it still names the right bundles and the fault has to be noticed
         // in the bundles themselves.
         for (const Path& file : Engine::FilesIn(AppInfo::PersistentAssetBundleCachePath()))
           if (file != AssetManagements::AssetBundleManifestLoader::PersistentCacheFilePath()) Halve(file);
       }},
      {"a power cut has emptied key and tables",
       [] { std::ranges::for_each(Engine::FilesIn(AppInfo::PersistentSyncableCachePath()), Empty); }},
      {"the table of the heroes is cut short", [] { Halve(SyncableFile(Protocol::Hero::ShortName)); }},
      {"the settings are gone", [] { std::ranges::for_each(Engine::FilesIn(Engine::Folders::Data()), Engine::DeleteIfThere); }},
      {"the settings are damaged", [] { DamageAllIn(Engine::Folders::Data()); }},
      {"all caches are gone", [] { Engine::DeleteTree(AppInfo::PersistentCachePath()); }},
  };
  // Must stand before the first case: an error in the log counts as a mishap of the driver unless
  // it was allowed.
  driver.AllowInLog("The preferences cannot be read");
  for (const auto& [what, mishap] : cases) {
    SCOPED_TRACE(what);
    StartAfter(mishap);
    // With his settings he may have lost what he has read.
    Go(driver, "setting Tutorial.Progress 1\nsetting MiniTutorial.Progress \"1,1,1,1,1,1\"\ntap startButton");
    // What stands between the start and the home differs from case to case: a failed load asks for
    // a retry, and lost settings can bring back the notices. Both are answered whenever they show,
    // in whatever order they come.
    driver.WaitUntil("the home", [&] {
      if (Sight::FindTouch("@Words/Retry").Point) driver.Tap("@Words/Retry");
      if (Sight::Shows("Menu/Announce")) driver.PressBack();
      return Sight::Shows("HomeTopScreen");
    });
    EXPECT_EQ(Models::UserWallets::All().First()->Amount, gold);
  }
  // Still the one account of the constructor: no case was mended by quietly beginning a new game.
  EXPECT_EQ(driver.CountRequests("/users/create"), 1);
}

TEST_F(Survival, EveryRoomOffersToFetchItsDamagedBundlesAgain) {
  // Bundles that are not on the device yet get a damaged file in their place, so the rooms entered
  // below find something in the cache that cannot be read. Files that are already there stay as
  // they are.
  const auto& manifest = AssetManagements::AssetBundleManager::Instance().ManifestCache();
  for (const std::string& name : manifest.GetAllAssetBundles())
    if (const Path file = manifest.GetManifestCache(name)->PersistentAssetBundleCacheFilePath; !std::filesystem::exists(file))
      std::ofstream(file) << "damaged";

  const auto tryAgainUntil = [this](const char* goal) {
    SCOPED_TRACE(goal);
    // The message must be seen first, or a room that never met a damaged bundle would pass as
    // well.
    driver.WaitFor("@Messages/LoadingError_Message");
    // Retry is tapped as often as it is offered, since one room can need several bundles. Seeing
    // the goal is not enough: loading must also have ended, or a late failure would fall into the
    // next room.
    driver.WaitUntil(goal, [&] {
      if (Sight::FindTouch("@Words/Retry").Point) driver.Tap("@Words/Retry");
      return Sight::Shows(goal) && !AssetManagements::AssetBundleManager::Instance().IsLoadingAssetBundles().Value();
    });
  };
  auto& scenes = SceneManagements::SceneRootManager::Instance();
  scenes.LoadNextScene("TalkScene", std::make_shared<SceneManagements::PlayTalkArgument>(1001));
  tryAgainUntil("storySkipButton");
  for (const auto& [scene, screen] :
       {std::pair("QuestScene", "AreaScreen"), {"HeroScene", "HeroTopScreen"}, {"GachaScene", "GachaTopScreen"}}) {
    scenes.LoadNextSceneAndWaitOtherLoading(scene, {}, false);
    tryAgainUntil(screen);
  }
  Go(driver, "quest 110110101");
  tryAgainUntil("Playing");
}

TEST_F(Survival, WithoutTheServersRecordsANewGameIsOffered) {
  // The device keeps its key and tables, so the game comes to the server with an account that the
  // server no longer knows.
  StartAfter([] { DamageAllIn(ServerFolder()); });
  EXPECT_GT(Engine::FilesIn(ServerFolder()).size(), 3u) << "the damaged file is kept";
  ExpectANewGameToBeOffered();
}

TEST_F(Survival, DamagedRecordsAreThoseOfTheDayBefore) {
  const std::uint64_t gold = Models::UserWallets::All().First()->Amount;
  const Path records = ServerFolder() / "players.sqlite";
  // The copy holds gold as it is now. What the loop gives comes later, so a return to the copy has
  // to undo it.
  Server::DailyCopy::Make(records);
  // As often saved on the lost day as by the one who goes back: both must not pass for the same.
  for (const auto& mishap : {Damage, Empty, +[](const Path& file) { Engine::DeleteIfThere(file); }}) {
    // Play that has to be lost: after the mishap the wallet must show gold and not gold + 100. As
    // every round falls back on the same copy, the expected amount is the same in all three.
    Go(driver, "give wallet 1 100\npresents 1 item 101 5");
    StartAfter([&] { mishap(records); });
    Go(driver, "tap startButton\nwait HomeTopScreen");
    EXPECT_EQ(Models::UserWallets::All().First()->Amount, gold);
    Go(driver, "tap presentButton\nwait \"Sorry, a day of play was lost\"");
  }
}

TEST_F(Survival, WithTheServersRecordsGoneNothingOfTheOldGameStays) {
  StartAfter([] { Engine::DeleteTree(ServerFolder()); });
  // Read after the start but before the login, while the device still has the old account's
  // tables; the 777 of the constructor are in it.
  const std::uint64_t oldGold = Models::UserWallets::All().First()->Amount;
  ExpectANewGameToBeOffered();
  // A new account has what the old one began with, so the difference is exactly the gift. If
  // anything of the old wallet had stayed, the amounts would be closer.
  EXPECT_EQ(Models::UserWallets::All().First()->Amount, oldGold - 777);
}

TEST_F(Survival, AWrongClockIsSetByTheRefusal) {
  driver.Restart();
  // Puts the game's idea of the server's time ten minutes behind. The road taps nothing but
  // startButton, so the login has to be repeated after the refusal without a question to the
  // player.
  TimeManagements::Times::SetServerUnixTime(Engine::WallClock::Now().ToUnixSeconds() - 600);
  Go(driver, "tap startButton\nwait HomeTopScreen\nexpect /users/login == 3");
}

TEST_F(Survival, AHomeThatCannotBeEnteredLeadsToTheTitle) {
  driver.Restart();
  driver.WaitFor("TitleScreen");
  driver.Press(driver.Reach("startButton"));
  driver.Frames();
  driver.Release();
  // The server may break only once the login was asked for. Any earlier, the login would fail, and
  // not the way into the home that follows it.
  driver.WaitUntil("the login", [&] { return driver.CountRequests("/users/login") == 1; });
  driver.LocalServer().Break({.Status = 500});
  driver.WaitFor("@Words/Retry");
  // Takes the question away without an answer; the game must then find its own way back to the
  // title, from where a new start succeeds.
  UI::Popup::PopupManager::Instance().CloseAll();
  Go(driver, "wait TitleScreen\ntap startButton\nwait HomeTopScreen");
}

}  // namespace
}  // namespace Radez::QV::Roads
