// What the lobby makes of the tables.
#include <gmock/gmock.h>

#include "engine/data/Localization.h"
#include "game/foundation/time/Times.h"
#include "game/screens/gacha/draw/AnimationPackages.h"
#include "game/screens/gacha/lobby/Previews.h"
#include "protocol/api/Announces.h"
#include "tests/support/GameTables.h"

namespace Radez::QV::UI {
namespace {

using testing::ElementsAre;

// Holds one gacha with id 1; each test lays the rows it needs around it and reads them back
// through the models.
class GachaRules : public testing::Test {
protected:
  GachaRules() { tables.Give<Protocol::Gacha>({{.Id = 1}}); }
  static GachaPtr TheGacha() { return Models::Gachas::All().First(); }
  // A daily limit of 0 makes a plan without a limit; any other value also changes the limit type.
  static Protocol::GachaPlan Plan(std::uint32_t id, std::uint8_t amount, std::uint16_t price = 5, std::uint8_t dailyLimit = 0) {
    return {.Id = id,
            .GachaId = 1,
            .LotAmount = amount,
            .CostType = 2,
            .CostAmount = price,
            .LotLimitType = static_cast<std::uint8_t>(dailyLimit ? 2 : 1),
            .LotLimit = dailyLimit};
  }

  GameTables tables;
};

TEST_F(GachaRules, EachButtonOffersTheCheapestPlanThatIsLeft) {
  // Plans 8 and 9 have been drawn once. With a limit of 1 in the cases below, both are spent.
  tables.Give<Protocol::UserGachaCount>({{.Id = 1, .GachaPlanId = 8, .Count = 1}, {.Id = 2, .GachaPlanId = 9, .Count = 1}});
  struct Case {
    const char* what;
    std::vector<Protocol::GachaPlan> plans;
    std::uint32_t left, right;
  } const cases[] = {
      {"a third amount is not offered", {Plan(3, 11), Plan(2, 10), Plan(1, 1)}, 1, 2},
      {"ten alone stand on the right", {Plan(2, 10)}, 0, 2},
      {"one alone stands on the left", {Plan(1, 1)}, 1, 0},
      {"the bargain comes first", {Plan(1, 1, 25), Plan(7, 1, 10, 1)}, 7, 0},
      {"and gives way when it is spent", {Plan(1, 1, 25), Plan(8, 1, 10, 1)}, 1, 0},
      {"all are spent", {Plan(9, 1, 20, 1), Plan(8, 1, 10, 1)}, 8, 0},
  };
  // An id of 0 stands for a button without a plan. When every plan is spent, the cheapest is still
  // shown: 8 for 10 rather than 9 for 20.
  for (const Case& each : cases) {
    tables.Give(each.plans);
    const GachaPositionBundle buttons = GachaSceneModel::GetCostBundle(*TheGacha()).at(0).PositionBundle;
    EXPECT_EQ(buttons.LeftGacha() ? buttons.LeftGacha()->Id : 0, each.left) << each.what;
    EXPECT_EQ(buttons.RightGacha() ? buttons.RightGacha()->Id : 0, each.right) << each.what;
  }
  // Goes by the plans of the last case, so it has to follow the loop.
  EXPECT_TRUE(Models::Gachas::InSessionDisplayGachas().empty()) << "nothing of it can be drawn any more";
}

TEST_F(GachaRules, AGuaranteeThatWasReachedIsPassedAndRatesCountWithinATenth) {
  tables.Give(std::vector{Plan(1, 1), Plan(2, 10), Plan(3, 0)});
  // Draws count by their amount: 5 * 1 + 3 * 10 = 35. That reaches the guarantee at 35, so the
  // next one is 50, although the rows are not in order.
  tables.Give<Protocol::UserGachaCount>({{.Id = 1, .GachaPlanId = 1, .Count = 5}, {.Id = 2, .GachaPlanId = 2, .Count = 3}});
  tables.Give<Protocol::GachaFixWeight>(
      {{.Id = 1, .GachaId = 1, .Count = 80}, {.Id = 2, .GachaId = 1, .Count = 50}, {.Id = 3, .GachaId = 1, .Count = 35}});
  const auto guarantee = TheGacha()->GetFixWeight();
  EXPECT_EQ(guarantee.CurrentCount, 35);
  EXPECT_EQ(guarantee.GachaFixWeight->Count, 50u);
  EXPECT_FALSE(TheGacha()->GachaPlans()[2]->LotFixRewardText()) << "a plan of no rewards never gets there";
  EXPECT_EQ(TheGacha()->GachaPlans()[0]->WeightBonusText(), "") << "there is no bonus";

  tables.Give<Protocol::GachaWeightBonus>({{.Id = 1, .GachaId = 1, .MaxAddRate = 2}});
  // A rate counts as raised from 0.1 above 1, so 1.05 shows nothing and 1.1 does. It counts as
  // full within 0.1 of the maximum: 1.95 of 2 is, 1.5625 is not. Texts have at most two decimals
  // here.
  for (const auto& [rate, text, isAtMax] :
       {std::tuple(1.05f, "", false), {1.1f, "1.1", false}, {1.5625f, "1.56", false}, {1.95f, "1.95", true}}) {
    tables.Give<Protocol::UserGachaAddRate>({{.Id = 1, .GachaWeightBonusId = 1, .AddRate = rate}});
    const auto raised = TheGacha()->GachaWeightBonus()->RaisedRate();
    EXPECT_EQ(raised ? raised->AddRateText() : "", text);
    EXPECT_EQ(raised && TheGacha()->GachaWeightBonus()->IsAtMax(*raised), isAtMax) << rate;
  }
}

TEST_F(GachaRules, OnlyTheLatestThreeOfTheLastThreeDaysAreNew) {
  constexpr double now = 1'800'000'000;
  TimeManagements::Times::SetServerUnixTime(now);
  // Ids follow the order of the list, starting at 1, and a negative number of hours lies in the
  // future.
  const auto newOnes = [&](std::vector<double> hoursAgo) {
    std::vector<Protocol::Gacha> gachas;
    for (const double hours : hoursAgo)
      gachas.push_back(
          {.Id = static_cast<std::uint32_t>(gachas.size() + 1), .PublishedAt = Engine::DateTime::FromUnixSeconds(now - hours * 3600)});
    tables.Give(gachas);
    std::vector<std::uint32_t> ids;
    for (const auto gacha : Models::Gachas::InSessionGachas().Where(std::mem_fn(&Models::Gacha::IsNew))) ids.push_back(gacha->Id);
    return ids;
  };
  // 72 hours are already too old, which leaves two.
  EXPECT_THAT(newOnes({24, 48, 72, 96}), ElementsAre(1, 2));
  // The third is not published yet and must not use up one of the three places. Of the other four
  // the oldest, id 1, falls out.
  EXPECT_THAT(newOnes({4, 3, -1, 2, 1}), ElementsAre(2, 4, 5));
}

TEST_F(GachaRules, HeroesPoseInOrderAndBadRowsAreLeftOut) {
  tables.Give<Protocol::Gacha>({{.Id = 1, .Information = Engine::Bytes{std::byte{0xc1}}}});
  tables.Give<Protocol::Hero>({{.Id = 1}, {.Id = 2}});
  // The id holds both numbers: 21 is hero 2 at evolution level 1.
  const auto stage = [](std::uint32_t id, std::uint16_t skin) {
    Protocol::HeroEvolution row{.Id = id, .HeroId = static_cast<std::uint16_t>(id / 10), .DefaultHeroSkinId = skin};
    row.EvolutionLevel = id % 10;
    return row;
  };
  tables.Give(std::vector{stage(10, 1), stage(11, 2), stage(20, 3), stage(21, 4)});
  tables.Give<Protocol::EquipEvolution>({{.Id = 7}});
  tables.Give<Protocol::GachaRewardRarity>({{.Id = 1, .GachaId = 1}});
  // Rewards 1 and 2 lead to the stages 10 and 20; 999 is a stage that does not exist.
  tables.Give<Protocol::GachaReward>({{1, 2, 10}, {2, 2, 20}, {3, 2, 999}});
  // The second hero first; the first one twice; one that no table knows; and a reward that is missing.
  tables.Give<Protocol::GachaRewardWeight>({{1, 1, 1, 1, 2}, {2, 1, 2, 1, 1}, {3, 1, 1, 1, 3}, {4, 1, 3, 1, 4}, {5, 1, 44, 1, 5}});
  tables.Give<Protocol::GachaRewardPreviewEquip>({{1, 1, 7}});
  tables.Give<Protocol::GachaPlan>({{.Id = 1, .GachaId = 1, .LotAmount = 1, .CostType = 1, .CostId = 404}, Plan(2, 1)});

  GachaHeroListAlignData previews(TheGacha());
  std::vector<std::tuple<std::uint32_t, bool, bool>> seen;
  // Each hero takes two turns, first the stage that can be drawn and then his other one. Two
  // heroes make four turns, and the fifth begins again with 20. The equipment stays with the first
  // hero through both of his.
  for (int turn = 0; turn < 5; ++turn, previews.NextModel())
    seen.emplace_back(previews.Focused()->Id, previews.IsCurrentOriginal(), static_cast<bool>(previews.FocusedHerosEquipEvolution()));
  EXPECT_THAT(seen, ElementsAre(std::tuple(20, true, false), std::tuple(21, false, false), std::tuple(10, true, true),
                                std::tuple(11, false, true), std::tuple(20, true, false)));
  // Its information is a single byte that does not make an announcement, which must yield nothing
  // rather than fail.
  EXPECT_FALSE(TheGacha()->Announce());
  // The plan whose cost item is in no table is left out, and the other one remains.
  EXPECT_EQ(GachaSceneModel::GetCostBundle(*TheGacha()).size(), 1u);

  GachaEquipListAlignData nothing(TheGacha());
  // Turning an empty list must be harmless and leave nothing focused.
  nothing.NextModel();
  EXPECT_FALSE(nothing.Focused());
}

// Only the entry {2, 1} reaches a floor of 2, and it stands at index 1. By weight alone it would
// come about once in 101 draws, so fifty in a row show that the floor is kept. Nothing reaches 3,
// hence -1.
TEST(GachaOmens, TheSecondNeverPromisesLessThanTheFirst) {
  const RankWeightSetting second{{{0, 50}, {2, 1}, {1, 50}}};
  for (int draw = 0; draw < 50; ++draw) EXPECT_EQ(second.GetCutNumber(2), 1);
  EXPECT_EQ(second.GetCutNumber(3), -1);
}

}  // namespace
}  // namespace Radez::QV::UI
