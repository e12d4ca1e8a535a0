// With the game's own tables. A new player has 5000 gold, the stacks 2 (five red drops), 3 (a rainbow drop) and 4 (five whetstones), and
// nine plain weapons, of which the first is worn.
#include "protocol/api/Equips.h"
#include "protocol/records/Equips.h"
#include "protocol/records/Heroes.h"
#include "protocol/records/Items.h"
#include "server/player/Rewards.h"
#include "server/quests/Fighters.h"
#include "tests/server/ServerTest.h"

namespace Radez::QV::Server {
namespace {

class ServerGrowthTest : public ServerWithContentTest {
protected:
  // Pays straight into the player's possessions, past the box.
  void Give(const std::vector<Reward>& rewards) {
    server->AsPlayer(std::stoull(account), [&](Call& call) {
      for (const Reward& reward : rewards) Pay(call, reward);
    });
  }
  static Reward Pieces(std::uint32_t stage, std::uint32_t amount) { return {NumberOf(PresentType::Equip), stage, amount}; }
  std::uint64_t StackOf(std::uint32_t itemId) {
    const std::vector<UserItem> items = Records<UserItem>();
    // The player must own the item, as the row is used without a check for null.
    return FindRow(items, &UserItem::ItemId, itemId)->Id;
  }
  std::uint32_t Gold() { return Records<UserWallet>().at(0).Amount; }
  // All that a growth may change.
  auto Possessions() {
    // Packed rows compare as bytes, so a change in whatever field of items, heroes or equipment
    // shows.
    return std::tuple(Engine::PackRows(Records<UserItem>()), Engine::PackRows(Records<UserHero>()), Engine::PackRows(Records<UserEquip>()),
                      Gold());
  }
};

TEST_F(ServerGrowthTest, RefusesWhatIsNotOwnedSuitedOrPaidForAndTakesNothing) {
  // Three pieces get the numbers 10 to 12 and the other one 13, after the nine plain weapons. The
  // gold is now 6000.
  Give({Pieces(990010, 3), Pieces(990020, 1), Reward::Item(602, 5), Reward::Item(402, 1), Reward::Item(202, 500),
        Reward::Money(WalletType::Gold, 1000)});
  const auto before = Possessions();
  // The calls are sent in this order while the array is filled. (1ull << 32) + 1 would pass as 1
  // if it were cut to 32 bits. Stack 2 named twice asks for 3 + 3 of its five drops. Of item 202
  // there are 500, so 298 fail for want of gold alone. A piece may be neither its own material nor
  // used twice.
  const std::pair<std::string, const char*> cases[] = {
      {Refusal(Send(HeroesEnhanceRequest{99, {2}, {1}})), "NotOwned"},
      {Refusal(Send(HeroesEnhanceRequest{1, {99}, {1}})), "NotOwned"},
      {Refusal(Send(HeroesEnhanceRequest{1, {}, {}})), "BadCall"},
      {Refusal(Send(HeroesEnhanceRequest{1, {2, 3}, {1}})), "BadCall"},
      {Refusal(Send(HeroesEnhanceRequest{1, {2, 4}, {1, 1}})), "WrongMaterial"},
      {Refusal(Send(HeroesEnhanceRequest{1, {2}, {(1ull << 32) + 1}})), "TooFewItems"},
      {Refusal(Send(HeroesEnhanceRequest{1, {2, 2}, {3, 3}})), "TooFewItems"},
      {Refusal(Send(HeroesEnhanceRequest{1, {StackOf(202)}, {298}})), "TooLittleMoney"},
      {Refusal(Send(HeroesAwakeRequest{1, {StackOf(402)}, {1}})), "WrongMaterial"},
      {Refusal(Send(HeroesEvolveRequest{1})), "LevelTooLow"},
      {Refusal(Send(EquipsEvolveRequest{1, {}})), "LevelTooLow"},
      {Refusal(Send(EquipsEvolveRequest{10, {11}})), "WrongMaterial"},
      {Refusal(Send(EquipsEvolveRequest{10, {11, 13}})), "WrongMaterial"},
      {Refusal(Send(EquipsEvolveRequest{10, {11, 11}})), "NotOwned"},
      {Refusal(Send(EquipsEvolveRequest{10, {10, 11}})), "WrongMaterial"},
      {Refusal(Send(EquipsSellRequest{{10, 1}})), "StillWorn"},
      {Refusal(Send(EquipsSellRequest{{10, 10}})), "NotOwned"},
      {Refusal(Send(EquipsExchangeRequest{1, {10}})), "WrongMaterial"},
      {Refusal(Send(EquipsExchangeRequest{3, {9}})), "BadCall"},
  };
  for (const auto& each : cases) EXPECT_EQ(each.first, each.second) << "case " << &each - cases;
  EXPECT_EQ(Possessions(), before);

  // The same target with two fitting pieces succeeds and costs all 6000 gold, which shows that the
  // refusals above had other causes.
  EXPECT_EQ(Refusal(Send(EquipsEvolveRequest{10, {12, 11}})), "");
  EXPECT_EQ(Gold(), 0u);
  EXPECT_EQ(Refusal(Send(EquipsEvolveRequest{10, {}})), "FullyGrown");
  // The jewels of a new player pay for two upgrades and not for the third.
  for (const char* expected : {"", "", "TooFewJewels"}) EXPECT_EQ(Refusal(Send(InventoriesUpgradeRequest{})), expected);
}

TEST_F(ServerGrowthTest, GivesWhatWasPromisedOrWithLuckMoreAndStopsAtTheCaps) {
  Give({Pieces(10020, 60), Reward::Item(501, 100), Reward::Item(206, 9), Reward::Item(401, 12), Reward::Money(WalletType::Gold, 9000)});
  // A whetstone gives 225, and level 2 begins at 115 and level 3 at 242.
  std::set<std::tuple<int, std::uint32_t, std::uint32_t>> outcomes;
  // The sixty new pieces have the numbers 10 to 69. Each takes one whetstone from stack 4.
  for (std::uint64_t piece = 10; piece < 70; ++piece) {
    const auto told = Send(EquipsEnhanceRequest{piece, {4}, {1}}).Payload;
    outcomes.emplace(told.LotResult, told.AfterLevel, told.AfterExp);
  }
  // Usually 225 - 115 leaves 110 at level 2. With luck it is half as much again, 337 without the
  // fraction, and 337 - 242 leaves 95 at level 3. Sixty tries must show both outcomes and no
  // third.
  EXPECT_EQ(outcomes, (decltype(outcomes){{1, 2, 110}, {2, 3, 95}}));
  // 5000 and 9000 gold make 14000, and each of the sixty calls costs 60.
  EXPECT_EQ(Gold(), 14000u - 60 * 60);

  const auto topped = Send(HeroesEnhanceRequest{1, {3}, {5}}).Payload;
  // At the cap of level 20 the surplus is dropped, so no experience is left over.
  EXPECT_EQ(std::tuple(topped.BeforeLevel, topped.AfterLevel, topped.AfterExp), std::tuple(1u, 20u, 0u));
  EXPECT_EQ(Refusal(Send(HeroesEnhanceRequest{1, {3}, {1}})), "FullyGrown");
  // Eleven are offered but the level stops at 10. With twelve given, the next refusal comes from
  // the cap and not from an empty stack.
  EXPECT_EQ(Send(HeroesAwakeRequest{1, {StackOf(401)}, {11}}).Payload.AfterAwakeningLevel, 10u);
  EXPECT_EQ(Refusal(Send(HeroesAwakeRequest{1, {StackOf(401)}, {1}})), "FullyGrown");

  const std::vector<StoredMission> missions = Records<StoredMission>();
  for (const std::uint32_t done : {51, 54, 55}) {
    const StoredMission* mission = FindRow(missions, &StoredMission::MissionId, done);
    EXPECT_TRUE(mission && mission->Amount >= 1) << done;
  }
}

TEST_F(ServerGrowthTest, AGrownHeroFightsHarderAndInHisNewLooks) {
  Give({Reward::Item(206, 30), Reward::Item(301, 17), Reward::Item(306, 1), Reward::Money(WalletType::Gold, 40000)});
  const auto leader = [this] {
    Protocol::Battle::Hero hero;
    server->AsPlayer(std::stoull(account), [&](Call& call) { hero = FighterOf(call, call.Account).Heroes.at(0); });
    return hero;
  };
  const auto before = leader();
  // Each round must bring the hero to the cap of his stage, or the evolution is refused as
  // "LevelTooLow". The later stage needs more: 15 drops instead of 3, out of 31.
  for (const std::uint64_t drops : {3, 15}) {
    Send(HeroesEnhanceRequest{1, {3}, {drops}});
    EXPECT_EQ(Refusal(Send(HeroesEvolveRequest{1})), "");
  }
  // An evolution starts again at level 1, and yet the attack must exceed that of the first stage
  // at level 1.
  EXPECT_EQ(Records<UserHero>().at(0).Level, 1);
  EXPECT_GT(leader().NormalStatus.Attack, before.NormalStatus.Attack);
  EXPECT_NE(leader().SelectedHeroSkinId, before.SelectedHeroSkinId);
}

TEST_F(ServerGrowthTest, ACallThatComesAgainIsPaidOnce) {
  const auto enhance = [this](const char* key) {
    return Send(HeroesEnhanceRequest{1, {2}, {1}}, [key](Engine::HttpRequest& call) { call.Headers.emplace_back("Idempotency-Key", key); });
  };
  EXPECT_EQ(enhance("first").Payload.BeforeLevel, 1u);
  EXPECT_EQ(enhance("first").Payload.BeforeLevel, 1u);
  // Five red drops less one: the repeated call got the stored answer and took nothing. A new key
  // is a new call, which finds the level already raised.
  EXPECT_EQ(Records<UserItem>().at(1).Amount, 4u);
  EXPECT_GT(enhance("second").Payload.BeforeLevel, 1u);
}

}  // namespace
}  // namespace Radez::QV::Server
