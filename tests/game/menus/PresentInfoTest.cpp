/*
 * Checks how rewards are turned into the entries a player is shown. The fixture puts two items
 * into the game's tables; the tests then pass whole reward lists, or one kind, id and amount, to
 * the generator and compare names, amounts, order and icons. What the tables hold decides the
 * result, so a row has to be given before the call that needs it.
 */
#include "game/ui/icons/PresentInfo.h"

#include <gmock/gmock.h>

#include "game/data/account/Currencies.h"
#include "game/data/account/Items.h"
#include "protocol/AssetNamingConventions.h"
#include "tests/support/GameTables.h"

namespace Radez::QV::Present {
namespace {

using AssetManagements::AssetNamingConventions;
using UI::Icons::IconTypes;

class PresentInfoTest : public testing::Test {
protected:
  PresentInfoTest() {
    Protocol::Item first, second;
    first.Id = 10, first.Name = "Herb", first.Description = "Green";
    second.Id = 20, second.Name = "Ore", second.Rarity = 3;
    tables.Give<Protocol::Item>({first, second});
  }
  GameTables tables;
};

TEST_F(PresentInfoTest, ListsComeByKindAndThenInTheOrderOfTheTable) {
  // Kind 1 comes before kind 5, and within it Herb (10) before Ore (20) as in the table. The two
  // Ore entries are not added up and keep their order, x1 before x3. Kind 9 and item 99 yield
  // nothing.
  const Protocol::FirstQuestRewardViewModelData reward{2, {{1, 20, 1}, {5, 0, 50}, {1, 10, 2}, {9, 1, 1}, {1, 20, 3}, {1, 99, 1}}};
  std::string found;
  for (const PresentInfo& info : PresentInfoGenerator::Generate(reward)) found += info.Name + " x" + std::to_string(info.Amount) + ", ";
  EXPECT_EQ(found, "Herb x2, Ore x1, Ore x3, Words/Jewel x50, ");

  Protocol::GachasLotResponse draw;
  // The narrowing to eight bits loses nothing here, as the largest amount is 50.
  for (const auto& each : reward.Rewards)
    draw.Payload.GachaRewards.push_back({each.PresentType, each.PresentId, static_cast<std::uint8_t>(each.Amount)});
  EXPECT_EQ(CreatePresentInfos(draw), PresentInfoGenerator::Generate(reward));
}

TEST_F(PresentInfoTest, ShowsWhatTheIdMeansForEachKind) {
  // An item's id picks its row; the jewels' 37 leaves the icon at texture 1, while the 2 of kind 6
  // picks texture 2.
  const auto item = PresentInfoGenerator::Generate(1, 20, 7), jewels = PresentInfoGenerator::Generate(5, 37, 100),
             exp = PresentInfoGenerator::Generate(6, 2, 500);
  ASSERT_TRUE(item && jewels && exp);
  EXPECT_EQ(item->IconInfo.Rarity, 3);
  EXPECT_EQ(item->IconInfo.Value, "7");
  EXPECT_EQ(jewels->IconInfo.AssetBundleName, AssetNamingConventions::JewelIconTexture(1));
  EXPECT_EQ(exp->IconInfo.AssetBundleName, AssetNamingConventions::UserExpIconTexture(2));
  EXPECT_EQ(exp->IconInfo.ValueType, IconTypes::ValueType::Amount);
  for (const std::uint8_t unknown : {0, 8}) EXPECT_FALSE(PresentInfoGenerator::Generate(unknown, 10, 1));
  EXPECT_FALSE(PresentInfoGenerator::Generate(1, 99, 1));
}

TEST_F(PresentInfoTest, ShowsPointsOnlyToWhoHasAPurseForThem) {
  // The same sale yields no entry at first and one of 30 points once a wallet of the matching type
  // is in the tables.
  const Protocol::GachaHeroAutoSellViewModelData sold{.AwakeSellPoint = 30};
  EXPECT_TRUE(PresentInfoGenerator::Generate(sold).empty());
  Protocol::UserWallet purse;
  purse.WalletType = static_cast<std::uint8_t>(Protocol::WalletType::AwakeSellPoint);
  tables.Give<Protocol::UserWallet>({purse});
  ASSERT_EQ(PresentInfoGenerator::Generate(sold).size(), 1u);
  EXPECT_EQ(PresentInfoGenerator::Generate(sold)[0].Amount, 30u);
}

}  // namespace
}  // namespace Radez::QV::Present
