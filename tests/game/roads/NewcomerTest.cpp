// What a new player meets that a road cannot tell: how soon he fights, what is remembered of the picture books, and long lists of friends.
#include "driver/Road.h"
#include "engine/data/WallClock.h"
#include "game/foundation/PlayerPrefsSerializer.h"
#include "game/menus/tutorial/MiniTutorial.h"
#include "game/net/ApiRequest.h"
#include "protocol/api/Friends.h"
#include "tests/support/TemporaryFolders.h"

namespace Radez::QV::Roads {
namespace {

class Newcomer : public testing::Test {
protected:
  // The next call of this address gets a plain no, after which nothing is tried again.
  void RefuseOnce(std::string path) {
    refusedPath = std::move(path);
    Engine::Http::SetTransport([this](const Engine::HttpRequest& request) {
      if (refusedPath.empty() || request.Url.find(refusedPath) == std::string::npos)
        return Engine::Return(driver.LocalServer().Answer(request));
      refusedPath.clear();
      Protocol::ResponseBase refusal;
      refusal.Error = {.Action = Protocol::ErrorAction::Popup, .Message = "No"};
      return Engine::Return(Engine::HttpResponse{.Status = 200, .Headers = {}, .Body = Engine::Pack(refusal), .Error = ""});
    });
  }

  std::string refusedPath;
  const Engine::TemporaryFolders folders;
  Driver driver{HOUSE_ROOT};
};

TEST_F(Newcomer, WhoSkipsFightsAfterTwoTapsAndWithinTenSeconds) {
  driver.Start();
  const auto start = Engine::WallClock::Now().ToUnixSeconds();
  Go(driver, "tap skipButton\ntap @Words/Yes\nwait Playing\nwait @Messages/TapGuide");
  const auto seconds = Engine::WallClock::Now().ToUnixSeconds() - start;  // of the game's own time
  RecordProperty("seconds", std::to_string(seconds));
  EXPECT_LT(seconds, 10);
}

TEST_F(Newcomer, ABookOpensOnceWhateverWasStored) {
  using Serialization::PlayerPrefsSerializer;
  using Tutorial::MiniTutorial;
  constexpr std::string_view key = "MiniTutorial.Progress";
  constexpr auto town = MiniTutorial::TutorialType::Town;
  driver.Start();
  EXPECT_FALSE(MiniTutorial::Instance().IsViewable(town)) << "not during the first steps";

  Follow(driver, "common/account");
  const std::pair<const char*, const char*> cases[] = {
      {"", "0,0,0,0,1,0"}, {"1,1", "1,1,0,0,1,0"}, {"x,1,,99999999999,what", "0,1,0,0,1,0"}, {"0,0,0,0,0,0,7", "0,0,0,0,1,0,7"}};
  for (const auto& [before, after] : cases) {
    SCOPED_TRACE(before);
    PlayerPrefsSerializer::SetString(key, before);
    MiniTutorial::Instance().OpenIfNeeded(town);
    MiniTutorial::Instance().OpenIfNeeded(town);
    EXPECT_EQ(PlayerPrefsSerializer::GetString(key), after);
    Go(driver, "wait Tutorial/MiniTutorial\nback\ngone Tutorial/MiniTutorial 2");
  }
}

TEST_F(Newcomer, FriendListsStayAsTheyWereWhenTheServerSaysNo) {
  Follow(driver, "common/home");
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
