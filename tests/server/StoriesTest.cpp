/*
 * Completes hero stories through the protocol and compares the player's records before and after,
 * to see what is rewarded and when stories open.
 */
#include "protocol/api/Parties.h"
#include "protocol/records/Heroes.h"
#include "tests/server/ServerTest.h"

namespace Radez::QV::Server {
namespace {

using StoriesTest = ServerWithContentTest;

TEST_F(StoriesTest, OnlyAnOpenStoryIsRewardedAndOnlyOnce) {
  const auto presents = [this] { return Records<UserParam>().front().PresentCount; };
  const auto before = presents();
  EXPECT_EQ(Refusal(Send(HeroScenariosCompleteRequest{22})), "NotOwned") << "Milia has not reached her last level";
  EXPECT_EQ(Send(HeroScenariosCompleteRequest{21}).Payload.Rewards.size(), 1u);
  const auto again = Send(HeroScenariosCompleteRequest{21});
  EXPECT_EQ(Refusal(again), "");
  EXPECT_TRUE(again.Payload.Rewards.empty());
  // One more, not two or three: neither the refused story 22 nor the repeat of 21 added a present.
  EXPECT_EQ(presents(), before + 1);
}

TEST_F(StoriesTest, ThatAreYoungerThanTheAccountOpenAtTheNextLogin) {
  const std::size_t open = Records<UserHeroScenario>().size();
  // Saving an empty list clears the rows, as if the account were older than its stories; the login
  // has to put them back.
  server->AsPlayer(std::stoull(account), [](Call& call) { call.Save(std::vector<UserHeroScenario>()); });
  EXPECT_EQ(Refusal(Send(UsersLoginRequest{})), "");
  EXPECT_EQ(Records<UserHeroScenario>().size(), open);
}

}  // namespace
}  // namespace Radez::QV::Server
