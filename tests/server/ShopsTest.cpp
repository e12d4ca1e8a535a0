#include "protocol/api/Shops.h"

#include "protocol/api/Parties.h"
#include "server/player/Rewards.h"
#include "tests/server/ServerTest.h"

namespace Radez::QV::Server {
namespace {

using ShopsTest = ServerWithContentTest;

TEST_F(ShopsTest, SellOnlyWhatIsOfferedAndPaidFor) {
  const auto buy = [this](std::uint32_t product) { return Refusal(Send(ShopsBuyRequest{product})); };
  EXPECT_EQ(buy(301), "TooFewItems");
  server->AsPlayer(std::stoull(account), [](Call& call) { Pay(call, Reward::Item(701, 100)); });
  EXPECT_EQ(buy(302), "SoldOut") << "it follows 301";
  EXPECT_EQ(buy(301), "");
  EXPECT_EQ(buy(301), "SoldOut");
  EXPECT_EQ(buy(302), "");
  EXPECT_EQ(buy(999), "SoldOut");

  // Three a week; this one began on a Monday, and today is Friday.
  for (int trade = 0; trade < 3; ++trade) EXPECT_EQ(buy(303), "");
  Engine::WallClock::Advance(std::chrono::hours(63));
  EXPECT_EQ(buy(303), "SoldOut");
  Engine::WallClock::Advance(std::chrono::hours(1));
  EXPECT_EQ(buy(303), "");

  const std::vector<UserItem> items = Records<UserItem>();
  EXPECT_EQ(Refusal(Send(StaminasGainRequest{FindRow(items, &UserItem::ItemId, 701)->Id})), "BadCall") << "tickets are no food";
}

}  // namespace
}  // namespace Radez::QV::Server
