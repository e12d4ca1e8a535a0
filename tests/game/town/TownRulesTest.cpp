/*
 * Checks the town's sums and rules on plain records, with no town running. Most tests feed one
 * rule a row of cases around its borders. The buffer is taken through a whole report instead, and
 * the last test fills the tables step by step, so its later expectations rest on the rows given
 * before.
 */
#include <gtest/gtest.h>

#include "game/data/town/ResourceBuffer.h"
#include "game/data/town/Town.h"
#include "game/data/town/Zadezedes.h"
#include "game/foundation/rendering/TimeZoneSettings.h"
#include "game/town/home/TownCamera.h"
#include "game/town/zadezede/ZadezedeSettings.h"
#include "protocol/records/Account.h"
#include "protocol/tables/Account.h"
#include "tests/support/GameTables.h"

namespace Radez::QV::Home {
namespace {

// Local keeps what is on its way until the report is complete: after the start it holds 35 mana,
// of which 30 are requested, so 5 can be asked for. Completing takes the 30 off. The double 7 is
// reported once, yet both go.
TEST(TownRules, TheBufferHandsNothingOutTwice) {
  UserData::ResourceBuffer buffer;
  buffer.Local() = {30, 10, 2, {7, 7}};
  const auto first = buffer.Requestable();
  EXPECT_EQ(first.ZadezedeIds, std::vector<std::uint32_t>{7});
  buffer.OnStartRequest(first);
  buffer.Local().Addition({5, 0, 1, {9}});
  const auto second = buffer.Requestable();
  EXPECT_EQ(std::tie(second.Mana, second.Gold, second.ZadezedeCount), std::tuple(5u, 0u, 1));
  EXPECT_EQ(second.ZadezedeIds, std::vector<std::uint32_t>{9});
  buffer.OnCompleteRequest(first);
  EXPECT_EQ(buffer.Local().Mana, 5u);
  EXPECT_EQ(buffer.Local().ZadezedeIds, std::vector<std::uint32_t>{9});
  EXPECT_EQ(buffer.Requesting().ZadezedeCount, 0);
}

TEST(TownRules, EveryBegunBlockOfTimeCostsAJewel) {
  // Seconds are divided by the block and rounded up: 60 of 60 cost 1, 61 cost 2. Time already past
  // costs nothing, and a block of 0 counts as one second.
  const std::tuple<std::uint32_t, double, std::uint32_t> cases[] = {{60, 1, 1}, {60, 60, 1}, {60, 61, 2}, {60, -5, 0}, {0, 7, 7}};
  for (const auto& [block, seconds, jewels] : cases)
    EXPECT_EQ(Protocol::Placement{.ShorteningPerCost = block}.ShorteningCost(seconds), jewels);
}

TEST(TownRules, TheHitsOfOneLifeReleaseExactlyTheDrop) {
  const ZadezedeSystems::ZadezedeStatusSettings::ZadezedeRegulation rule{.blastAttackDropResource = 10};
  // Three hits share 10 as 3, 3 and 4, the last taking what division left over. A smash pays all
  // that is still due: 10 at first, 7 after one hit.
  const std::tuple<int, bool, int> cases[] = {{3, false, 3}, {2, false, 3}, {1, false, 4}, {0, false, 0}, {3, true, 10}, {2, true, 7}};
  for (const auto& [left, isSmash, drop] : cases) EXPECT_EQ(rule.DropOf(Protocol::JobType::Saber, left, isSmash), drop);
  EXPECT_EQ(rule.DropOf(Protocol::JobType::Npc, 3, false), 0);
}

TEST(TownRules, TheNightReachesPastMidnight) {
  // The first hour is later than the last, so the span wraps round midnight; both ends, 19 and 5,
  // belong to it.
  for (const auto& [hour, isNight] : {std::pair(18, false), {19, true}, {0, true}, {5, true}, {6, false}})
    EXPECT_EQ(TimeZoneSettings::IsBetween({19, 5}, hour), isNight) << hour;
}

TEST(TownRules, TheCameraZoomsOnlyWithinItsBands) {
  TownCameraSettings camera;
  // The field of view stays at 36 up to 29 and is halfway to 45 at 31.
  for (const auto& [distance, fov] : {std::pair(0.f, 36.f), {20, 36}, {29, 36}, {31, 40.5f}, {50, 45}})
    EXPECT_EQ(camera.PoseAt(distance).Fov, fov);
  camera.InsideZoomSetting.EndDistance = 8;
  EXPECT_EQ(camera.PoseAt(12).Fov, 33);
}

TEST(TownRules, TablesThatAreShortOrOutOfOrderStillAnswer) {
  using namespace Models;
  GameTables tables;
  EXPECT_EQ(Carpenters::LimitCarpenterAmount(), 0);
  EXPECT_FALSE(UserZadezedeSchedule::MaxZadezedeTime());

  // The rows are out of order on purpose: the next and the highest are found by number, not by
  // place.
  tables.Give<Protocol::Carpenter>({{3, 5}, {1, 1}, {2, 2}});
  tables.Give<Protocol::UserParam>({{.CarpenterId = 2}});
  EXPECT_EQ(Carpenters::NextCarpenter(), Carpenters::LimitCarpenter());
  EXPECT_EQ(Carpenters::LimitCarpenterAmount(), 5);

  const auto noon = Engine::DateTime::Of(2027, 1, 6, 12, 0, 0, Engine::ClockKind::Universal);
  // Of 4 allowed creatures one is there, so 3 are missing at 600 seconds each: 30 minutes after
  // noon.
  tables.Give<Protocol::GlobalLimit>({{.KeyId = 1, .Value = 4}, {.KeyId = 2, .Value = 600}});
  tables.Give<Protocol::UserZadezede>({{1, 1}});
  tables.Give<Protocol::UserZadezedeSchedule>({{.AppearedAt = noon}});
  EXPECT_EQ(UserZadezedeSchedule::MaxZadezedeTime()->ToUniversal(), noon + 30min);

  // Each buff is cut to a whole number before adding, 1 + 2 + 3, where the plain sum would be 8.7.
  tables.Give<Protocol::UserTownBuff>({{1013, 3004, 1.9f}, {1013, 3005, 2.9f}, {1013, 3006, 3.9f}});
  EXPECT_EQ(UserTownBuffs::HeroEnhanceItemAmount(), 6);
}

}  // namespace
}  // namespace Radez::QV::Home
