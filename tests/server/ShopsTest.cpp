/*
 * Trades in the shops and then looks at the answers, the present box and the player's records.
 * Each test begins with a new player, puts things into his account through AsPlayer and sends
 * calls as a game would. The clock is moved between calls, in one test also back, so the steps
 * depend on those before them.
 */
#include "protocol/api/Shops.h"
#include "protocol/records/Items.h"

#include "protocol/api/Gachas.h"
#include "protocol/api/Parties.h"
#include "protocol/api/Presents.h"
#include "protocol/tables/Shops.h"
#include "server/player/Rewards.h"
#include "tests/server/ServerTest.h"

namespace Radez::QV::Server {
namespace {

using ShopsTest = ServerWithContentTest;

TEST_F(ShopsTest, SellOnlyWhatIsOfferedAndPaidFor) {
  const auto buy = [this](std::uint32_t product) { return Refusal(Send(ShopsBuyRequest{product})); };
  EXPECT_EQ(buy(301), "TooFewItems");
  // Pay with a reward gives it to the player: these 100 tickets turn TooFewItems into a sale
  // below.
  server->AsPlayer(std::stoull(account), [](Call& call) { Pay(call, Reward::Item(701, 100)); });
  EXPECT_EQ(buy(302), "SoldOut") << "it follows 301";
  EXPECT_EQ(buy(301), "");
  EXPECT_EQ(buy(301), "SoldOut");
  EXPECT_EQ(buy(302), "");
  EXPECT_EQ(buy(999), "SoldOut");

  // Three a week; this one began on a Monday, and today is Friday.
  for (int trade = 0; trade < 3; ++trade) EXPECT_EQ(buy(303), "");
  // From Friday 12:00, 63 hours lead to Monday 03:00 UTC, which is still the old week. One hour
  // more makes it 04:00, and 303 can be bought again, so the week does not turn at midnight UTC.
  Engine::WallClock::Advance(std::chrono::hours(63));
  EXPECT_EQ(buy(303), "SoldOut");
  Engine::WallClock::Advance(std::chrono::hours(1));
  EXPECT_EQ(buy(303), "");

  const std::vector<UserItem> items = Records<UserItem>();
  // The request takes the Id of the player's record, not the number of the item, so the row has to
  // be found first.
  EXPECT_EQ(Refusal(Send(StaminasGainRequest{FindRow(items, &UserItem::ItemId, 701)->Id})), "BadCall") << "tickets are no food";
}

TEST_F(ShopsTest, AClockThatWasAheadTakesNothingAway) {
  constexpr std::chrono::hours ahead(60 * 24);
  constexpr std::uint32_t dailyHero = 23;
  const auto countPresents = [this] { return Send(PresentsAcceptableRequest{.Page = 1, .PresentFilter = 1}).Payload.Presents.size(); };
  server->AsPlayer(std::stoull(account), [](Call& call) {
    Pay(call, Reward::Item(701, 100));
    for (int each = 0; each < 3; ++each) PutIntoBox(call, Reward::Jewels(1), PresentReason::StartCampaign);
  });
  const std::size_t presents = countPresents();

  Engine::WallClock::Advance(ahead);
  Send(UsersLoginRequest{});
  EXPECT_EQ(countPresents(), 0u);
  EXPECT_EQ(Refusal(Send(GachasLotRequest{dailyHero, 1})), "");
  for (int trade = 0; trade < 3; ++trade) EXPECT_EQ(Refusal(Send(ShopsBuyRequest{303})), "");
  server->AsPlayer(std::stoull(account), [](Call& call) { ChangeStamina(call, -10); });

  Engine::WallClock::Advance(-ahead);
  Send(UsersLoginRequest{});
  // The presents that were out of date 60 days ahead are back, so they were only hidden, not
  // deleted. The three trades of 303 add three.
  EXPECT_EQ(countPresents(), presents + 3) << "with what was traded meanwhile";
  // The draw and the three trades made 60 days ahead do not count against today.
  EXPECT_EQ(Refusal(Send(GachasLotRequest{dailyHero, 1})), "");
  EXPECT_EQ(Refusal(Send(ShopsBuyRequest{303})), "");
  const std::uint16_t stamina = Records<UserParam>().at(0).Stamina;
  Engine::WallClock::Advance(std::chrono::seconds(SecondsPerStamina));
  // A change of 0 lets the server apply the time that has passed. One SecondsPerStamina must give
  // one point, although the last change was made at a time 60 days later.
  server->AsPlayer(std::stoull(account), [](Call& call) { ChangeStamina(call, 0); });
  EXPECT_EQ(Records<UserParam>().at(0).Stamina, stamina + 1);
}

TEST_F(ShopsTest, KeepForTheirOwnerWhatHePaidFor) {
  server->AsPlayer(std::stoull(account), [](Call& call) {
    for (const PresentReason reason : {PresentReason::Shop, PresentReason::LoginBonus}) PutIntoBox(call, Reward::Jewels(1), reason);
  });
  Engine::WallClock::Advance(std::chrono::hours(24 * 500));
  const auto presents = Send(PresentsAcceptableRequest{.Page = 1, .PresentFilter = 1}).Payload.Presents;
  // Ends the test before presents[0] is read from an empty list.
  ASSERT_EQ(presents.size(), 1u);
  EXPECT_EQ(presents[0].ReasonType, NumberOf(PresentReason::Shop));
}

TEST_F(ShopsTest, TakeWhatTheShelfShowsAlsoFromCarelessTables) {
  // The first product and its step follow what is not there, and it has a stray price of another kind. The second has no price.
  MasterData& masters = server->Masters();
  constexpr auto inItems = NumberOf(ShopCurrency::Item), item = NumberOf(PresentType::Item);
  masters.Give<ShopProduct>({{.Id = 1, .ShopId = 3, .FromShopProductId = 77, .PresentType = item, .PresentId = 101, .Amount = 1},
                             {.Id = 2, .ShopId = 3, .PresentType = item, .PresentId = 101, .Amount = 1}});
  masters.Give<ShopPrice>(
      {{.Id = 1, .ShopProductId = 1, .FromShopPriceId = 77, .PriceType = inItems}, {.Id = 2, .ShopProductId = 2, .PriceType = inItems}});
  masters.Give<ShopPriceItem>({{.Id = 1, .ShopPriceId = 1, .ItemId = 701, .Amount = 5}});
  masters.Give<ShopPriceJewel>({{.Id = 1, .ShopPriceId = 1, .JewelType = 1, .Amount = 10}});
  server->AsPlayer(std::stoull(account), [](Call& call) { Pay(call, Reward::Item(701, 5)); });
  const std::uint32_t jewels = Records<UserJewel>().at(0).Amount;

  // Without an amount to pay, the product is refused rather than given away.
  EXPECT_EQ(Refusal(Send(ShopsBuyRequest{2})), "SoldOut");
  EXPECT_EQ(Refusal(Send(ShopsBuyRequest{1})), "");
  // Price 1 is in items, so the five tickets pay for it. Had the jewel row counted as well, 10
  // jewels would be missing.
  EXPECT_EQ(Records<UserJewel>().at(0).Amount, jewels);
}

}  // namespace
}  // namespace Radez::QV::Server
