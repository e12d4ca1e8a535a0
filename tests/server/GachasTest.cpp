#include "protocol/api/Gachas.h"
#include "protocol/records/Items.h"

#include "protocol/api/Announces.h"
#include "protocol/api/Missions.h"
#include "server/gachas/Lottery.h"
#include "server/player/Heroes.h"
#include "tests/server/ServerTest.h"

namespace Radez::QV::Server {
namespace {

constexpr std::uint32_t heroGacha = 2, festival = 3, forge = 4, crates = 5;
constexpr std::uint32_t firstPlan = 11, oneHero = 21, tenHeroes = 22, dailyHero = 23, oneForPoints = 24, oneAtFestival = 31,
                        tenAtFestival = 32, oneEquip = 41, tenEquips = 42, oneCrate = 51, tenCrates = 52;

class GachasTest : public ServerWithContentTest {
protected:
  GachasLotResponse Lot(std::uint32_t plan, const std::string& callId = "") {
    return Send(GachasLotRequest{plan, 1}, [&](Engine::HttpRequest& call) { call.Headers.emplace_back("Idempotency-Key", callId); });
  }
  void Give(const Reward& reward) {
    server->AsPlayer(std::stoull(account), [&](Call& call) { Pay(call, reward); });
  }
  std::uint32_t Jewels() { return Records<UserJewel>().at(0).Amount; }
  const MasterData& Masters() { return server->Masters(); }

  int RarityOf(std::uint8_t type, std::uint32_t stage) {
    return type == NumberOf(PresentType::Hero) ? Masters().Get<Hero>(Masters().Get<HeroEvolution>(stage).HeroId).Rarity
                                               : Masters().Get<Equip>(Masters().Get<EquipEvolution>(stage).EquipId).Rarity;
  }
  int RarityOf(const GachaReward& reward) { return RarityOf(reward.PresentType, reward.PresentId); }
  std::string NameOf(const GachaReward& reward) {
    return reward.PresentType == NumberOf(PresentType::Hero) ? Masters().Get<HeroEvolution>(reward.PresentId).Name
                                                             : Masters().Get<EquipEvolution>(reward.PresentId).Name;
  }

  // The first share that the gacha's notice gives for a band or a reward.
  double ShownRate(std::uint32_t gacha, const std::string& name) {
    const std::string line = "<br>" + name + ": ";
    for (const AnnounceElement& part : Engine::Unpack<Announce>(*Masters().Get<Gacha>(gacha).Information).ArticleElements)
      if (const auto at = part.Body.find(line); at != std::string::npos) return std::stod(part.Body.substr(at + line.size())) / 100;
    ADD_FAILURE() << "the notice says nothing of " << name;
    return 0;
  }
  // Four standard deviations, and what the notice rounds away.
  static void ExpectShare(int count, int all, double share, const std::string& what) {
    EXPECT_NEAR(static_cast<double>(count) / all, share, 4 * std::sqrt(share * (1 - share) / all) + 0.00005) << what;
  }

  std::mt19937_64 luck{2027};
};

TEST_F(GachasTest, AHundredThousandDrawsKeepTheRatesThatAreShown) {
  constexpr int draws = 100'000;
  for (const auto& [gacha, plan] : {std::pair(heroGacha, oneHero), {forge, oneEquip}, {crates, oneCrate}}) {
    Lottery lottery(Masters(), gacha, luck);
    std::map<std::uint32_t, int> byReward;
    for (int draw = 0; draw < draws; ++draw) {
      Lottery::Standing newcomer;
      ++byReward[lottery.Draw(Masters().Get<GachaPlan>(plan), newcomer).at(0).Id];
    }
    std::map<std::string, int> byName;
    for (const auto& [id, count] : byReward) {
      byName[NameOf(Masters().Get<GachaReward>(id))] += count;
      byName["★" + std::to_string(RarityOf(Masters().Get<GachaReward>(id)))] += count;
    }
    for (const auto& [name, count] : byName) ExpectShare(count, draws, ShownRate(gacha, name), name);
  }
}

TEST_F(GachasTest, GuaranteesNeverFailAndTheBonusHoldsWhatItSays) {
  for (const auto& [gacha, plan] : {std::pair(heroGacha, tenHeroes), {crates, tenCrates}}) {
    Lottery ten(Masters(), gacha, luck);
    for (int draw = 0; draw < 1000; ++draw) {
      Lottery::Standing standing;
      ASSERT_GE(RarityOf(ten.Draw(Masters().Get<GachaPlan>(plan), standing).at(9)), 4);
    }
  }

  // Players who mix single draws with tens: 100,000 rewards in all.
  Lottery lottery(Masters(), festival, luck);
  std::map<float, std::pair<int, int>> bestOfAllByRate;
  for (int player = 0; player < 1000; ++player)
    for (Lottery::Standing standing; standing.Drawn < 100;) {
      float rate = standing.Rate.AddRate;
      std::int64_t number = standing.Drawn;
      for (const GachaReward& reward : lottery.Draw(Masters().Get<GachaPlan>(luck() % 4 == 0 ? tenAtFestival : oneAtFestival), standing)) {
        const bool isBest = RarityOf(reward) == 5;
        if (++number % 30 == 0) {
          ASSERT_TRUE(isBest) << number;
        } else {
          bestOfAllByRate[rate].first += isBest;
          ++bestOfAllByRate[rate].second;
        }
        rate = isBest ? 1 : std::min(rate * 1.25f, 3.0f);
      }
      ASSERT_FLOAT_EQ(standing.Rate.AddRate, rate);
    }
  for (const auto& [rate, counts] : bestOfAllByRate)
    ExpectShare(counts.first, counts.second, rate * ShownRate(festival, "★5"), std::to_string(rate));
}

TEST_F(GachasTest, TheGuaranteeCountsOverAllCallsAndPlans) {
  Give(Reward::Jewels(1000));
  for (int single = 0; single < 7; ++single) Lot(oneEquip);
  Lot(tenEquips);
  const GachaRewardViewModelData twentieth = Lot(tenEquips).Payload.GachaRewards.at(2);
  EXPECT_EQ(RarityOf(twentieth.RewardType, twentieth.RewardId), 5);
  EXPECT_EQ(Jewels(), 1050u - 7 * 25 - 2 * 250);
}

TEST_F(GachasTest, ARefusedDrawCostsNothingAndALostAnswerIsNotPaidTwice) {
  EXPECT_EQ(Refusal(Lot(tenHeroes)), "TooFewJewels");
  EXPECT_EQ(Refusal(Lot(oneForPoints)), "TooLittleMoney");
  EXPECT_EQ(Refusal(Lot(firstPlan)), "GachaClosed");
  EXPECT_EQ(Refusal(Lot(999)), "GachaClosed");
  EXPECT_EQ(Refusal(Send(GachasLotRequest{oneHero, 2})), "BadCall");
  EXPECT_EQ(Jewels(), 50u);

  const std::uint32_t drawn = Lot(dailyHero, "a").Payload.GachaRewards.at(0).RewardId;
  EXPECT_EQ(Lot(dailyHero, "a").Payload.GachaRewards.at(0).RewardId, drawn);
  EXPECT_EQ(Refusal(Lot(dailyHero, "b")), "GachaLimit");
  EXPECT_EQ(Jewels(), 40u);
  Engine::WallClock::Advance(std::chrono::hours(24));
  EXPECT_EQ(Table<UserGachaCount>(Send(GachasInitRequest{})).at(0).Count, 0u);
  EXPECT_EQ(Refusal(Lot(dailyHero)), "");
}

TEST_F(GachasTest, ACopyAwakensTheHeroUntilHeIsFullyAwakeAndThenBringsPoints) {
  constexpr std::uint32_t sion = 50;
  std::vector<GachaRewardWeight> onlySion = Masters().Rows<GachaRewardWeight>();
  for (GachaRewardWeight& weight : onlySion) weight.GachaRewardId = sion;
  server->Masters().Give(onlySion);
  Give(Reward::Jewels(200));

  const auto rewards = Lot(tenHeroes).Payload.GachaRewards;
  EXPECT_TRUE(rewards.at(0).FirstGained && !rewards[0].HeroAutoAwake);
  for (std::uint32_t copy = 1; copy < 10; ++copy) {
    EXPECT_FALSE(rewards[copy].FirstGained);
    EXPECT_EQ(rewards[copy].HeroAutoAwake.value_or(GachaHeroAutoAwakeViewModelData{}).AfterAwakeningLevel, copy <= 5 ? 2 * copy : 0);
    EXPECT_EQ(rewards[copy].HeroAutoSell.has_value(), copy > 5);
  }
  EXPECT_EQ(Records<UserHero>().size(), 5u);
  EXPECT_EQ(Records<UserHero>().back().AwakeningLevel, 10);
  EXPECT_EQ(Records<UserWallet>().at(3).Amount, 4 * 30u);
  constexpr std::uint32_t awakenAHero = 54;
  const auto missions = Send(MissionsListRequest{}).Payload.Missions;
  EXPECT_TRUE(FindRow(missions, &MissionViewModelData::MissionId, awakenAHero)->Acceptable);
}

TEST_F(GachasTest, EquipmentThatFindsNoRoomWaitsInThePresentBox) {
  Give(Reward::Jewels(200));
  Give({NumberOf(PresentType::Equip), 10010, static_cast<std::uint32_t>(96 - Records<UserEquip>().size())});
  const std::size_t presents = Records<StoredPresent>().size();
  EXPECT_TRUE(Lot(tenEquips).Payload.SentPresentBox);
  EXPECT_EQ(Records<UserEquip>().size(), 100u);
  EXPECT_EQ(Records<StoredPresent>().size(), presents + 6);
}

TEST_F(GachasTest, TheTokenOfTheFirstDrawBringsItsHeroIntoTheAccount) {
  const auto first = Send(GachasTutorialRequest{}).Payload;
  Send(GachasTutorialRequest{});  // somebody else's
  EXPECT_GE(RarityOf(first.GachaRewards.at(0).RewardType, first.GachaRewards[0].RewardId), 4);
  const auto heroes = Table<UserHero>(Send(UsersCreateRequest{"Aoi", first.ExtraTutorial->Token}));
  ASSERT_EQ(heroes.size(), 5u);
  EXPECT_EQ(heroes.back().HeroEvolutionId, first.GachaRewards[0].RewardId);
  EXPECT_EQ(Table<UserHero>(Send(UsersCreateRequest{"Aoi", "made up"})).size(), 4u);
}

}  // namespace
}  // namespace Radez::QV::Server
