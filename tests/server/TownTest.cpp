#include "protocol/api/Town.h"
#include "protocol/records/Items.h"
#include "protocol/records/Town.h"

#include "server/player/Rewards.h"
#include "server/town/Town.h"
#include "tests/server/ServerTest.h"

namespace Radez::QV::Server {
namespace {

using namespace std::chrono_literals;

class Towns : public ServerWithContentTest {
protected:
  // Of a new town.
  static constexpr std::uint64_t house = 1, fountain = 3, tree = 4, statue = 5, hall = 6;

  Towns() { Send(TownInitRequest{}); }

  static void Wait(std::chrono::seconds time) { Engine::WallClock::SetForTests(Engine::WallClock::Now() + time); }
  void As(const std::function<void(Call&)>& work) { server->AsPlayer(std::stoull(account), work); }
  std::uint32_t Held(WalletType type) {
    const auto wallets = Records<UserWallet>();
    return FindRow(wallets, &UserWallet::WalletType, NumberOf(type))->Amount;
  }
  float ManaBuff() {
    float amount = 0;
    As([&](Call& call) { amount = TownBuff(call, TownBuffTarget::Resource, TownBuffParameter::Mana); });
    return amount;
  }
  std::string Build(std::uint64_t plot) { return Refusal(Send(TownBuildRequest{plot})); }
  std::string Enhance(std::uint64_t plot) { return Refusal(Send(TownEnhanceRequest{plot})); }
  std::string Complete(std::uint64_t plot) { return Refusal(Send(TownCompleteRequest{plot})); }
};

TEST_F(Towns, ABuildingIsPaidOnceTakesItsTimeAndGrantsItsBuffWhenItStands) {
  EXPECT_EQ(Build(fountain), "");
  EXPECT_EQ(Build(fountain), "PlotChanged");
  EXPECT_EQ(Held(WalletType::Gold), 4700u);
  EXPECT_EQ(Held(WalletType::Mana), 2800u);
  EXPECT_EQ(Complete(fountain), "StillBuilding");
  EXPECT_EQ(ManaBuff(), 0);
  Wait(10s);
  EXPECT_EQ(Complete(fountain), "");
  EXPECT_EQ(Complete(fountain), "PlotChanged");
  EXPECT_EQ(ManaBuff(), 10);

  EXPECT_EQ(Enhance(fountain), "RankTooLow");
  As([](Call& call) { call.Change<User>([](User& user) { user.Rank = 3; }); });
  EXPECT_EQ(Enhance(fountain), "");
  Send(TownInitRequest{});
  EXPECT_EQ(ManaBuff(), 10) << "it serves while it is being enhanced";
  const std::uint32_t jewels = Records<UserJewel>().at(0).Amount;
  EXPECT_EQ(Refusal(Send(TownShortenRequest{fountain})), "");
  EXPECT_EQ(Records<UserJewel>().at(0).Amount, jewels - 1);
  EXPECT_EQ(ManaBuff(), 20);
}

TEST_F(Towns, WorkNeedsACarpenterRoomAndMoney) {
  As([](Call& call) { call.Change<User>([](User& user) { user.Rank = 5; }); });
  EXPECT_EQ(Build(99), "NotOwned");
  EXPECT_EQ(Enhance(tree), "PlotChanged");
  EXPECT_EQ(Build(tree), "");
  EXPECT_EQ(Build(statue), "NoCarpenter");
  EXPECT_EQ(Refusal(Send(CarpentersUpgradeRequest{})), "TooFewJewels");
  As([](Call& call) { Pay(call, Reward::Jewels(400)); });
  for (const char* refusal : {"", "", "TopLevel"}) {
    Wait(1s);
    EXPECT_EQ(Refusal(Send(CarpentersUpgradeRequest{})), refusal);
  }
  EXPECT_EQ(Build(statue), "");
  EXPECT_EQ(Build(hall), "TownFull");

  As([&](Call& call) { Charge(call, Reward::Money(WalletType::Mana, 2000)); });
  const std::uint32_t gold = Held(WalletType::Gold);
  EXPECT_EQ(Enhance(house), "TooLittleMoney");
  EXPECT_EQ(Held(WalletType::Gold), gold);
}

TEST_F(Towns, AReportIsBelievedAsFarAsTheTownCanHaveGrown) {
  const std::uint32_t before = Held(WalletType::Gold);
  Send(ZadezedeGatherRequest{.Mana = 30, .Gold = 20, .Count = 1});
  EXPECT_EQ(Held(WalletType::Gold), before + 20);
  Send(ZadezedeGatherRequest{.Gold = 4'000'000'000, .Count = 1});
  EXPECT_EQ(Held(WalletType::Gold), before + 9600);
  Wait(10s);
  Send(ZadezedeGatherRequest{.Gold = 1000, .Count = 1});
  EXPECT_EQ(Held(WalletType::Gold), before + 9960);
  Wait(-24h);
  Send(ZadezedeGatherRequest{.Gold = 1000, .Count = 1});
  EXPECT_EQ(Held(WalletType::Gold), before + 9960);
}

TEST_F(Towns, VisitorsComeByTheClockAndEachLeavesItsItemsOnce) {
  ASSERT_EQ(Records<UserZadezede>().size(), 2u);
  Wait(45min);
  Send(TownInitRequest{});
  EXPECT_EQ(Records<UserZadezede>().size(), 3u);
  Wait(15min);
  Send(TownInitRequest{});
  EXPECT_EQ(Records<UserZadezede>().size(), 4u) << "the begun half hour counted";
  Wait(48h);

  EXPECT_EQ(Send(ZadezedeGatherRequest{.ZadezedeIds = {5, 5, 77}, .Count = 2}).Payload.Rewards.size(), 1u);
  Wait(30min);
  EXPECT_TRUE(Send(ZadezedeGatherRequest{.ZadezedeIds = {5}, .Count = 1}).Payload.Rewards.empty());
  EXPECT_EQ(Records<UserZadezede>().size(), 5u);
}

TEST_F(Towns, ATreeDrawsVisitorsWithAsManyDropsAsItsLevelGrants) {
  // Breaks all who come in ten nights, and says how much of each drop they left at a time.
  const auto gatherDrops = [this] {
    std::set<std::pair<std::uint32_t, std::uint32_t>> drops;
    for (int night = 0; night < 10; ++night) {
      Wait(8h);
      Send(TownInitRequest{});
      ZadezedeGatherRequest request;
      for (const UserZadezede& visitor : Records<UserZadezede>()) request.ZadezedeIds.push_back(visitor.Id);
      const ZadezedeGatherResponse response = Send(request);
      for (const RewardViewModelData& loot : response.Payload.Rewards)
        if (loot.PresentId / 100 == 2) drops.emplace(loot.PresentId, loot.Amount);
    }
    return drops;
  };
  EXPECT_TRUE(gatherDrops().empty());
  Build(tree);
  Wait(1min);
  Complete(tree);
  const auto drops = gatherDrops();
  EXPECT_GT(drops.size(), 1u) << "of several colours";
  for (const auto& [item, amount] : drops) EXPECT_TRUE(item != 206 && amount == 2) << amount << " of " << item;
}

TEST_F(Towns, AClockThatIsSetBackDoesNotStopTheCarpenters) {
  Build(fountain);
  Wait(-24h * 365);
  Send(TownInitRequest{});
  Wait(10s);
  EXPECT_EQ(Complete(fountain), "");
}

}  // namespace
}  // namespace Radez::QV::Server
