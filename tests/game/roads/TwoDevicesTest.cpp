// Two phones and one server.
#include "driver/Road.h"
#include "game/app/links/SchemaController.h"
#include "game/app/links/ShareUri.h"
#include "game/data/account/Currencies.h"
#include "game/data/account/UserParams.h"
#include "game/data/account/Users.h"
#include "game/data/town/ResourceBuffer.h"
#include "game/ui/menu/GlobalMenuUI.h"
#include "game/ui/menu/HeaderUI.h"
#include "tests/support/TemporaryFolders.h"

namespace Radez::QV::Roads {
namespace {

using Engine::Format;

// Two devices share one server object and so one set of records. The tests end the one before they
// start the other, since Models::Users::My() and the other singletons speak for whichever game is
// running.
class TwoDevices : public testing::Test {
protected:
  TwoDevices() {
    first.SetServer(server);
    second.SetServer(server);
    Go(first, "follow common/home");
    // Noted while first is running; later the same call may answer for second.
    account = Models::Users::My()->AccountId;
  }

  const Engine::TemporaryFolders folders;
  // The members are made in the order in which they stand here: the folders come first, because
  // Folders::Data() is read for the path of the records, and the server comes before the drivers
  // that get it.
  const std::shared_ptr<Server::GameServer> server = std::make_shared<Server::GameServer>(
      Server::GameServer::Settings{Engine::Folders::Data() / "players.sqlite", Engine::Path(HOUSE_ROOT) / "build/content"});
  Driver second{HOUSE_ROOT}, first{HOUSE_ROOT};
  std::uint64_t account = 0;
};

TEST_F(TwoDevices, ASharedLinkLetsAnotherPlayerFollow) {
  std::string link;
  // The shared text may have words in front of the address, so what comes before "https:" is cut
  // off. The link may arrive some frames later, hence the wait before first is ended.
  Social::ShareUri::GenerateInviteFriendUri().Subscribe([&](const std::string& shared) { link = shared.substr(shared.find("https:")); });
  first.WaitUntil("the link", [&] { return !link.empty(); });
  first.End();

  second.Start();
  Follow(second, "common/account");
  UriSchema::SchemaController::Instance().Forward(link);
  Go(second, "wait Friend/SearchResult\ntap followButton\nwait @Words/Unfollow");
  second.End();

  Go(first, R"(start
               tap startButton
               wait HomeTopScreen
               expect UserParams.FollowersCount == 4
               tap menuButton
               tap friendButton
               tap followerButton
               wait "Aoi"
               tap removeButton
               tap @Words/Yes
               wait @Messages/FollowerReleased)");
  first.End();
  // The follow was ended by the one who was followed; the follower's own count must have come down
  // with it.
  Go(second, "start\ntap startButton\nwait HomeTopScreen\nexpect UserParams.FollowsCount == 0");
}

TEST_F(TwoDevices, TheCodeMovesTheAccountAndCannotBeGuessedAt) {
  Go(first, "give jewel 0 1234\ntap menuButton\ntap settingButton\ntap backupButton\ntap passwordButton\nseconds 1");
  const std::string code = Models::UserTransfers::My()->Code;
  first.End();

  Go(second, "follow common/home");
  // The game is restarted for each attempt, so the number of wrong codes has to be kept across
  // restarts. The account's number is always the right one; the typed code is what varies.
  const auto enter = [&](const std::string& typed) {
    Go(second, Format(R"(setting Tutorial.Progress 1
                         restart
                         tap titleMenuButton
                         tap takeOverButton
                         tap id
                         type "{0}"
                         tap password
                         type "{1}"
                         tap takeoverButton
                         tap @Words/Yes)",
                      account, typed));
  };
  for (int guess = 0; guess < 5; ++guess) {
    enter("aaaaaaaa");
    Go(second, R"(wait "the code is wrong")");
  }
  // After five wrong codes even the right one is refused, and it works only when the clock has
  // moved on by 11 minutes.
  enter(code);
  Go(second, "wait \"Too many wrong codes\"\nclock 11 minutes");
  enter(code);
  // What was gathered for the old account, and never reported, is not the new one's.
  const Ref<UI::HeaderUI> header = UI::GlobalMenuUI::Instance()->Header();
  // The move is confirmed, but until the return to the title the old account is still the one in
  // use. That is the moment in which something gathered could be carried over into the new one.
  ASSERT_NE(Models::Users::My()->AccountId, account);
  UserData::ResourceBuffer::Instance().Local().Addition({.Mana = 77, .ZadezedeCount = 1});
  header->RefreshManaLocal(77, true);
  Go(second, "tap @Messages/BackToTitle\nwait TitleScreen");
  EXPECT_EQ(Models::Users::My()->AccountId, account);
  Go(second, "tap startButton\nwait HomeScene\nexpect UserJewels.Amount > 1234");
  // Six seconds at home give a report of gathered mana the time to go out; none may, for the 77
  // belonged to the account that was left.
  Go(second, "wait HomeTopScreen\nseconds 6\nexpect /zadezede/gather == 0");
  // With the local part at 0 the header has to show the wallet's own count, with nothing left of
  // the 77.
  header->RefreshManaLocal(0, true);
  Go(second, Format("wait \"{0}\" 1", Models::UserWallets::ManaCount()));
  second.End();

  // The old device is told, and may begin anew.
  Go(first, R"(clock 11 minutes
               start
               tap startButton
               wait @Messages/MovedAccount
               tap @Words/No
               tap startButton
               wait @Messages/MovedAccount
               tap @Words/Yes
               seconds 2
               follow common/account)");
  // The road first answered No, and the next start asked the same question again; it took a Yes to
  // get a new account.
  EXPECT_NE(Models::Users::My()->AccountId, account);
}

}  // namespace
}  // namespace Radez::QV::Roads
