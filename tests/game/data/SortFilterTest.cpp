/*
 * Checks how a list's sort and filter setting is changed, stored and applied to heroes, equipment
 * and stories. The setting tests work on the object alone or on its file, while the list tests
 * fill tables in the fixture, pass the rows with a setting to the extensions and compare the ids
 * that come back. Ties matter throughout, because the expected orders also fix which of two equal
 * rows comes first. The sorting routine underneath is compared with a plain stable sort.
 */
#include "game/data/sorting/SortFilterExtensions.h"

#include <gmock/gmock.h>

#include <numeric>
#include <random>

#include "game/data/equipment/UserEquips.h"
#include "game/data/heroes/Heroes.h"
#include "game/data/heroes/UserHeroes.h"
#include "game/data/sorting/Places.h"
#include "protocol/tables/Equips.h"
#include "tests/support/GameTables.h"

namespace Radez::QV::UI {
namespace {

using namespace Models;
using testing::ElementsAre;

// Keeps the order in which the filters are stored, so a result shows both which are on and where
// an added one went.
std::string On(const SortFilterSetting::Filters& filters) {
  std::string text;
  for (const auto& [key, isOn] : filters) text += isOn ? std::to_string(key) : "-";
  return text;
}

TEST(SortFilterSettingTest, TheFirstTapPicksOneAndTheLastOneStays) {
  SortFilterSetting setting;
  // While all are on, a tap leaves just the tapped one on and returns true. Later taps switch
  // single filters, but the last one cannot go off, so the second tap on 3 changes nothing.
  EXPECT_TRUE(setting.SetElementTypeEnable(3, false));
  EXPECT_EQ(On(setting.ElementFilters), "--3--");
  EXPECT_FALSE(setting.SetElementTypeEnable(3, false));
  EXPECT_EQ(On(setting.ElementFilters), "--3--");
  EXPECT_FALSE(setting.SetElementTypeEnable(1, true));
  EXPECT_FALSE(setting.SetElementTypeEnable(3, false));
  EXPECT_EQ(On(setting.ElementFilters), "1----");
  setting.RefreshefAllFilter();
  EXPECT_EQ(On(setting.ElementFilters), "12345");
}

TEST(SortFilterSettingTest, IsKeptOnTheDeviceForEachList) {
  const Engine::TemporaryFolders folders;
  const Engine::Path file = Engine::Folders::Data() / "PersistentCaches" / "SortFilterSettings" / "HeroTop";
  SortFilterSetting setting;
  setting.Load("HeroTop");
  setting.Save("HeroTop");
  // The first three values are bit sets by key: 62 is bits 1 to 5, 126 is bits 1 to 6 and 248 is
  // bits 3 to 7. After them come the favourites flag, the sort button and the descending flag.
  EXPECT_EQ(Engine::ReadText(file), R"({"Values":[62,126,248,0,6,1]})");

  setting.IsElementFiltersEnabled = false;
  // A rarity that the list does not offer is not added.
  Engine::WriteFile(file, R"({"Values":[4,2,384,1,0,0]})");
  // 384 is bits 7 and 8, and with no 8 in this list only rarity 7 comes on. The flag that enables
  // the element filters is not in the file, so it keeps the value set before loading.
  setting.Load("HeroTop");
  EXPECT_EQ(On(setting.ElementFilters) + On(setting.JobTypeFilters) + On(setting.RarityFilters), "-2---1---------7");
  EXPECT_TRUE(setting.IsFavoriteFilter);
  EXPECT_FALSE(setting.OrderByDesc);
  EXPECT_FALSE(setting.IsElementFiltersEnabled);
  EXPECT_EQ(setting.SortTypeName(), "Words/Attack");

  for (const std::string_view damaged : {"", "{", R"({"Values":[1,2,3]})", R"({"Values":"x"})"}) {
    Engine::WriteFile(file, damaged);
    SortFilterSetting fresh;
    fresh.Load("HeroTop");
    EXPECT_EQ(fresh.SortButtonId, 6) << damaged;
  }
}

TEST(SortFilterSettingTest, TakesOverAnotherAndKeepsItsOwnFilters) {
  SortFilterSetting edited, setting;
  edited.AddtRarityFiltersData(8, false);
  // Rarity 8 was added switched off, so not all are on any more. This tap therefore turns off 3
  // alone instead of picking it.
  edited.SetRarityEnable(3, false);
  edited.OrderByDesc = false;
  setting.AddtRarityFiltersData(2, true);
  EXPECT_THROW(setting.AddtRarityFiltersData(2, true), std::invalid_argument);
  setting.Apply(edited);
  // The filters of the other setting come first, 3 to 7 and then 8. Rarity 2, which only this
  // setting has, follows with its own state.
  EXPECT_EQ(On(setting.RarityFilters), "-4567-2");
  EXPECT_FALSE(setting.OrderByDesc);
}

class SortFilterTest : public testing::Test {
protected:
  // Heroes by id: attack, stage and hero.
  SortFilterTest() {
    tables.Give<Protocol::Hero>({{.Id = 1, .Rarity = 3, .JobType = 1, .ElementType = 2, .Cost = 9},
                                 {.Id = 2, .Rarity = 4, .JobType = 1, .ElementType = 1, .Cost = 5},
                                 {.Id = 3, .Rarity = 3, .JobType = 2, .ElementType = 6, .Cost = 5}});
    tables.Give(std::vector{StageOf(30, 1, 500), StageOf(10, 2, 700), StageOf(20, 3, 500)});
    Protocol::HeroLevelupExp curve;
    curve.MaxLevel = 10;
    tables.Give(std::vector{curve});
    tables.Give<Protocol::UserHero>({{.Id = 6, .HeroId = 1, .HeroEvolutionId = 30, .Level = 1},
                                     {.Id = 9, .HeroId = 2, .HeroEvolutionId = 10, .Level = 2, .Favorited = true},
                                     {.Id = 7, .HeroId = 3, .HeroEvolutionId = 20, .Level = 1},
                                     {.Id = 8, .HeroId = 3, .HeroEvolutionId = 20, .Level = 1}});
  }
  static Protocol::HeroEvolution StageOf(std::uint32_t id, std::uint16_t hero, std::uint32_t attack) {
    Protocol::HeroEvolution stage;
    stage.Id = id;
    stage.HeroId = hero;
    // With equal bounds the level does not change the attack, so heroes of level 1 and 2 can be
    // compared by their stages.
    stage.MinAttack = stage.MaxAttack = attack;
    return stage;
  }
  std::vector<std::uint64_t> SortedBy(std::int32_t type, bool isDescending) {
    SortFilterSetting setting;
    setting.SortButtonId = type;
    setting.OrderByDesc = isDescending;
    return Ids(SortFilterExtensions::OrderBySetting(UserHeroes::All(), setting));
  }
  GameTables tables;
};

TEST_F(SortFilterTest, OrdersByTheKeyAndThenAlwaysUpwardsByStage) {
  EXPECT_THAT(SortedBy(0, true), ElementsAre(9, 7, 8, 6));
  // Only the main key is turned round. Among the heroes with attack 500, stage 20 (7 and 8) stands
  // before stage 30 (6) in both directions.
  EXPECT_THAT(SortedBy(0, false), ElementsAre(7, 8, 6, 9));
  EXPECT_THAT(SortedBy(6, true), ElementsAre(9, 8, 7, 6));
  EXPECT_THAT(SortedBy(8, true), ElementsAre(6, 9, 7, 8));
  EXPECT_THAT(SortedBy(12, true), ElementsAre(6, 9, 7, 8)) << "by hero";
  SortFilterSetting setting;
  EXPECT_EQ(SortFilterExtensions::SortParameter(*UserHeroes::All()[1], setting), 0);
  setting.SortButtonId = 0;
  EXPECT_EQ(SortFilterExtensions::SortParameter(*UserHeroes::All()[1], setting), 700);
}

TEST_F(SortFilterTest, ShowsWhatPassesEveryEnabledFilter) {
  SortFilterSetting setting;
  setting.SortButtonId = 12;
  const auto shown = [&] { return Ids(SortFilterExtensions::BySortFilter(UserHeroes::All(), setting)); };
  EXPECT_THAT(shown(), ElementsAre(6, 9)) << "heroes without an element have no filter";
  setting.IsElementFiltersEnabled = false;
  EXPECT_THAT(shown(), ElementsAre(6, 9, 7, 8));
  setting.SetJobTypeEnable(2, false);
  EXPECT_THAT(shown(), ElementsAre(7, 8));
  setting.RefreshefAllFilter();
  setting.SetRarityEnable(4, false);
  EXPECT_THAT(shown(), ElementsAre(9));
  setting.RefreshefAllFilter();
  setting.IsFavoriteFilter = true;
  setting.IsFavoriteFilterEnabled = false;
  // The favourites filter still narrows the list while its enabled flag is off, unlike the element
  // filter above.
  EXPECT_THAT(shown(), ElementsAre(9));
}

TEST_F(SortFilterTest, AListShowsTheStatsOfTheHeroesAlsoWhenTheirStagesAreSentAnew) {
  Protocol::HeroEvolution stage = StageOf(10, 2, 100);
  stage.EnhanceCurveCoefficient = 1.3f;
  stage.MaxAwakeningLevel = 10;
  stage.AwakeningCalcParameterC = 1;
  tables.Give<Protocol::UserHero>({{.Id = 1, .HeroId = 2, .HeroEvolutionId = 10, .Level = 7, .AwakeningLevel = 4}});
  for (const std::uint32_t most : {900u, 2000u}) {
    stage.MaxAttack = most, stage.MaxDefense = most + 100, stage.MaxBlast = most + 200, stage.MaxSmash = most + 300,
    stage.MaxHp = most + 400;
    stage.AwakeAttack = stage.AwakeHp = most / 10;
    // The player's hero is not given again, so the second round fails if figures worked out from
    // the old stage are still in use. The maxima lie 100 apart, which also shows up two stats
    // being swapped.
    tables.Give(std::vector{stage});
    SortFilterSetting setting;
    for (setting.SortButtonId = 0; setting.SortButtonId <= static_cast<int>(Stat::HP); ++setting.SortButtonId)
      EXPECT_EQ(SortFilterExtensions::SortParameter(*UserHeroes::All()[0], setting),
                UserHeroes::All()[0]->StatOf(static_cast<Stat>(setting.SortButtonId)));
  }
}

TEST(OrderedPlacesTest, LongListsComeOutLikeShortOnes) {
  // The spread of the two numbers: none, one digit, several, all that fits beside the place, and more than that.
  const std::pair<int, int> spreads[] = {{0, 0}, {3, 0}, {0, 5}, {2, 2}, {13, 12}, {54, 0}, {27, 27}, {55, 0}, {64, 64}};
  std::mt19937_64 random(7);
  // Shifting a 64-bit number by 64 is undefined, so 0 bits need their own case.
  const auto within = [&](int bits) { return bits == 0 ? 0 : random() >> (64 - bits); };
  // 1000 places take 10 bits, which leaves 54 of 64 for the keys. {54, 0} and {27, 27} just fit,
  // and {55, 0} is the first that does not.
  for (const auto& [firstBits, secondBits] : spreads) {
    std::vector<SortKey> keys(1000);
    // The complement puts the first number near the top of its range and 4000 lifts the second off
    // zero, so small spreads are also tried on large values.
    for (SortKey& key : keys) key = {~within(firstBits), within(secondBits) + 4000};
    std::vector<std::uint32_t> expected(keys.size());
    std::iota(expected.begin(), expected.end(), 0u);
    // Equal keys must keep their places in rising order. With a spread of {0, 0} the answer is
    // simply 0 to 999.
    std::ranges::stable_sort(expected, {}, [&](std::uint32_t place) { return keys[place]; });
    EXPECT_EQ(OrderedPlaces(keys), expected) << firstBits << " and " << secondBits << " bits";
  }
}

TEST_F(SortFilterTest, EquipmentKnowsNoCostAndNoFavourites) {
  tables.Give<Protocol::Equip>({{.Id = 2, .Rarity = 3, .EquipType = 1}, {.Id = 1, .Rarity = 3, .EquipType = 99}});
  Protocol::EquipEvolution weapon, ring;
  weapon.Id = weapon.EquipId = 2;
  ring.Id = ring.EquipId = 1;
  tables.Give(std::vector{weapon, ring});
  tables.Give<Protocol::UserEquip>({{.Id = 5, .EquipEvolutionId = 2}, {.Id = 4, .EquipEvolutionId = 1}, {.Id = 3, .EquipEvolutionId = 2}});
  SortFilterSetting setting;
  setting.IsFavoriteFilter = true;
  setting.SortButtonId = 8;
  EXPECT_THAT(Ids(SortFilterExtensions::BySortFilter(UserEquips::All(), setting)), ElementsAre(5, 3));
  setting.IsJobTypeFiltersEnabled = false;
  // Without a cost the keys are all equal, so stage 1 comes before stage 2, and 5 stays ahead of 3
  // as in the table. Type 99 has no filter of its own, which is why 4 was hidden until now.
  EXPECT_THAT(Ids(SortFilterExtensions::BySortFilter(UserEquips::All(), setting)), ElementsAre(4, 5, 3));
  EXPECT_EQ(SortFilterExtensions::SortParameter(*UserEquips::All()[0], setting), 0);
}

TEST_F(SortFilterTest, StoriesAreSortedByWhatThePlayerHasOpened) {
  tables.Give<Protocol::HeroScenario>({{.Id = 1, .HeroId = 1}, {.Id = 2, .HeroId = 2}, {.Id = 3, .HeroId = 2}});
  tables.Give<Protocol::UserHeroScenario>(
      {{.HeroScenarioId = 1, .Status = 1}, {.HeroScenarioId = 2, .Status = 2}, {.HeroScenarioId = 3, .Status = 2}});
  const auto shown = [](ScenarioSortSetting setting) { return Ids(SortFilterExtensions::BySortFilter(UserHeroes::All(), setting)); };
  // The orders fit a count of stories: button 0 takes both statuses, 1 those in status 1, and 2
  // those in status 2. Hero 9 has two in status 2, hero 6 one in status 1, and 7 and 8 have none.
  // Ties keep the order of the table, not that of the stages.
  EXPECT_THAT(shown({.SortButtonId = 0}), ElementsAre(9, 6, 7, 8));
  EXPECT_THAT(shown({.IsAllowNoneScenarioHero = false, .SortButtonId = 1}), ElementsAre(6, 9));
  EXPECT_THAT(shown({.SortButtonId = 2, .OrderByDesc = false}), ElementsAre(6, 7, 8, 9));
  EXPECT_THAT(shown({.SortButtonId = 7}), ElementsAre(6, 9, 7, 8)) << "as they come";
}

}  // namespace
}  // namespace Radez::QV::UI
