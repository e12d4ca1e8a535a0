/*
 * Checks what the quest and event tables work out from a handful of rows: enemy drops, missions,
 * linked events, rewards, unlocked areas and opening times. The tests give rows through the
 * fixture and then read them back through static lookups. Giving a table again replaces its rows,
 * which the loops here rely on. The event tests also put the device clock and the server time at
 * one moment, which has to happen before an event is asked whether it is open.
 */
#include "game/data/quests/Quests.h"
#include "game/data/quests/UserQuests.h"
#include "game/data/quests/UserWorlds.h"

#include <gmock/gmock.h>

#include "engine/data/WallClock.h"
#include "game/data/battle/Enemies.h"
#include "game/data/quests/EventQuests.h"
#include "game/data/quests/Worlds.h"
#include "game/foundation/time/Times.h"
#include "tests/support/GameTables.h"

namespace Radez::QV::Models {
namespace {

using Engine::DateTime;
using testing::ElementsAre;
using testing::IsEmpty;

class QuestsTest : public testing::Test {
protected:
  static RowPtr<Quest> QuestOf(std::uint32_t id) { return Quests::First<&Quest::Id>(id); }
  GameTables tables;
};

TEST_F(QuestsTest, EveryPlayerDrawsTheSameDrops) {
  // At level 0 nothing is added to the upper bound, so gold comes from the 10 values 10 to 19. The
  // expected drops fit a remainder: 3499211612 % 10 is 2, which gives 12.
  Protocol::Enemy slime{.Id = 7, .BaseMinGold = 10, .BaseMaxGold = 19, .GrowMaxGold = 2.5f, .BaseMinMana = 5, .BaseMaxMana = 5};
  Protocol::Enemy ghost{.Id = 8, .BaseMinGold = 4, .BaseMaxGold = 3, .GrowMaxMana = -2};  // ranges turned round: nothing is drawn
  tables.Give(std::vector{slime, ghost});
  tables.Give<Protocol::Quest>({{.Id = 1}});
  // Enemy, rank and level make the key. Rows 1 and 5 share {7, 1, 0}, so that queue holds 2 + 1 =
  // 3 drops, while row 4 belongs to quest 2 and must stay out.
  tables.Give<Protocol::QuestEnemy>({{.Id = 1, .QuestId = 1, .EnemyId = 7, .EnemyRank = 1, .Amount = 2, .Level = 0},
                                     {.Id = 2, .QuestId = 1, .EnemyId = 8, .EnemyRank = 1, .Amount = 1, .Level = 2},
                                     {.Id = 3, .QuestId = 1, .EnemyId = 99, .EnemyRank = 4, .Amount = 1, .Level = 1},
                                     {.Id = 4, .QuestId = 2, .EnemyId = 7, .EnemyRank = 1, .Amount = 9, .Level = 1},
                                     {.Id = 5, .QuestId = 1, .EnemyId = 7, .EnemyRank = 1, .Amount = 1, .Level = 0}});
  // The generator's well-known first numbers: 3499211612, 581869302, 3890346734, 3586334585, 545404204.
  for (const std::uint64_t seed : {5489ull, 5489ull + (7ull << 32)}) {
    // The two seeds differ only above the low 32 bits, so equal drops show that those bits alone
    // count.
    const QuestEnemies::DropsByKey drops = QuestEnemies::PrecalculateDrops(Quests::FindEnemies(1), seed);
    ASSERT_EQ(drops.size(), 3u);
    // Gold and mana take turns, and mana uses up a number even though 5 is its one possible value.
    // Gold therefore gets the first, third and fifth number, ending in 2, 4 and 4. The fifth
    // reaches row 5 only if the rows between draw nothing.
    const auto& slimes = drops.at({7, 1, 0});
    EXPECT_THAT(slimes.Golds, ElementsAre(12, 14, 14)) << "two rows of one key share its queue";
    EXPECT_THAT(slimes.Manas, ElementsAre(5, 5, 5));
    // A range turned round gives its upper bound, here 3, instead of failing.
    EXPECT_THAT(drops.at({8, 1, 2}).Golds, ElementsAre(3));
    EXPECT_THAT(drops.at({8, 1, 2}).Manas, ElementsAre(0));
    EXPECT_THAT(drops.at({99, 4, 1}).Golds, ElementsAre(0));
  }
  // The level has to fit 16 bits. 65536 throws rather than wrapping to 0, which would be the key
  // of another enemy.
  EXPECT_EQ(QuestEnemies::EnemyKey::GetFromStatus(7, 1, 65535), (QuestEnemies::EnemyKey{7, 1, 65535}));
  EXPECT_THROW(QuestEnemies::EnemyKey::GetFromStatus(7, 1, 65536), std::overflow_error);
  EXPECT_THROW(QuestEnemies::EnemyKey::GetFromStatus(-1, 1, 1), std::overflow_error);
}

TEST_F(QuestsTest, MissionsComeInThrees) {
  tables.Give<Protocol::QuestMission>({{.Id = 1}, {.Id = 2}, {.Id = 3}});
  tables.Give<Protocol::Quest>({{.Id = 1, .QuestMission1Id = 3, .QuestMission2Id = 1, .QuestMission3Id = 2},
                                {.Id = 2, .QuestMission1Id = 3, .QuestMission2Id = 9, .QuestMission3Id = 2},
                                {.Id = 3, .QuestMission1Id = 3, .QuestMission2Id = 1, .QuestMission3Id = 3}});
  EXPECT_TRUE(QuestOf(1)->HasMission());
  EXPECT_FALSE(QuestOf(2)->HasMission());
  // The missing second mission does not hide the third, so a mission that is found says nothing
  // about HasMission.
  EXPECT_EQ(QuestOf(2)->Mission3()->Id, 2);
  EXPECT_FALSE(QuestOf(3)->HasMission()) << "one of them is there twice";
  EXPECT_FALSE(QuestOf(3)->Mission3());
}

TEST_F(QuestsTest, LeadToTheirEventOnTheMapOrPastIt) {
  tables.Give<Protocol::EventQuest>({{.Id = 50}, {.Id = 51}});
  tables.Give<Protocol::NoAreaEventQuestLevel>({{.Id = 5, .EventQuestId = 50}});
  tables.Give<Protocol::Area>({{.Id = 1, .EventQuestId = 51}, {.Id = 2}});
  tables.Give<Protocol::AreaLevel>({{.Id = 10, .AreaId = 1}, {.Id = 20, .AreaId = 2}, {.Id = 30, .AreaId = 9}});
  tables.Give<Protocol::Location>({{.Id = 100, .AreaLevelId = 10}, {.Id = 200, .AreaLevelId = 20}, {.Id = 300, .AreaLevelId = 30}});
  // Each call leaves a single quest in the table, so index 0 is the one just given. Its id stays
  // 0, which is how QuestOf(0) finds the last of them below.
  const auto eventOf = [&](Protocol::Quest quest) -> std::uint32_t {
    tables.Give<Protocol::Quest>({quest});
    const RowPtr<EventQuest> event = Quests::All()[0]->TryGetEventQuest();
    return event ? event->Id : 0;
  };
  // Both ways lead to an event here: the level without an area names 50, and location 100 goes
  // through level 10 and area 1 to 51. The level without an area wins.
  EXPECT_EQ(eventOf({.LocationId = 100, .NoAreaEventQuestLevelId = 5}), 50u);
  EXPECT_EQ(eventOf({.LocationId = 100}), 51u);
  EXPECT_EQ(eventOf({.LocationId = 200}), 0u);
  EXPECT_EQ(eventOf({.LocationId = 300}), 0u) << "its level has no area";
  EXPECT_EQ(eventOf({.LocationId = 400}), 0u);
  EXPECT_EQ(QuestOf(0)->WinConditionText(), "");
}

TEST_F(QuestsTest, GiveTheirFirstRewardsOnce) {
  const auto reward = [](std::uint64_t id, std::uint32_t quest, Protocol::RewardReason reason) {
    return Protocol::QuestReward{.Id = id, .QuestId = quest, .RewardReason = static_cast<std::uint8_t>(reason)};
  };
  using enum Protocol::RewardReason;
  tables.Give<Protocol::Quest>({{.Id = 1}, {.Id = 2}});
  tables.Give(std::vector{reward(11, 1, QuestRoundClear), reward(12, 1, QuestFirstClear), reward(13, 1, QuestMission1Clear),
                          reward(1ull << 40, 2, QuestRoundClear)});
  struct Case {
    std::uint32_t quest;
    std::uint8_t status;
    std::vector<std::uint64_t> rewards;
  };
  // Statuses 1 and 2 give the first-clear reward, 3 and 4 the round reward. Quest 2 has no
  // first-clear row, so its round reward is expected even in status 1. Quest 9 has no rewards and
  // gives an empty list.
  for (const Case& each : {Case{1, 1, {12}}, {1, 2, {12}}, {1, 3, {11}}, {1, 4, {11}}, {2, 1, {1ull << 40}}, {9, 1, {}}}) {
    tables.Give<Protocol::UserQuest>({{.QuestId = each.quest, .Status = each.status, .MissionStatuses = 5}});
    const RowPtr<UserQuest> progress = UserQuests::All()[0];
    EXPECT_EQ(Ids(progress->ClearRewards()), each.rewards) << each.quest << " in status " << int{each.status};
    EXPECT_EQ(progress->NowRewardType() == UserQuests::RewardType::FirstClear, each.status < 3);
    // The statuses are bits: 5 is binary 101, so the first and third are set and the second is
    // not.
    EXPECT_TRUE(progress->Mission1() && !progress->Mission2() && progress->Mission3());
  }
}

TEST_F(QuestsTest, AreasAreUnlockedByAnyOfTheirLevels) {
  tables.Give<Protocol::Area>({{.Id = 1}, {.Id = 2}});
  tables.Give<Protocol::AreaLevel>({{.Id = 10, .AreaId = 1}, {.Id = 11, .AreaId = 1}, {.Id = 20, .AreaId = 2}});
  // Level 99 has no row and must not get in the way. Level 11 is enough for area 1, although level
  // 10 is not among the player's rows.
  tables.Give<Protocol::UserAreaLevel>({{.AreaLevelId = 99}, {.AreaLevelId = 11}});
  EXPECT_TRUE(UserAreaLevels::IsMatch(*Areas::All()[0]));
  EXPECT_FALSE(UserAreaLevels::IsMatch(*Areas::All()[1]));
}

class EventsTest : public QuestsTest {
protected:
  static void SetNow(int day, int hour, int minute = 0, int second = 0) {  // of January 2025, which began on a Wednesday, in Tokyo
    // Tokyo is nine hours ahead of universal time, so 10:00 becomes 01:00. Hours before 9 land on
    // the previous day: midnight on the 5th is 15:00 on the 4th.
    const DateTime now = DateTime::Of(2025, 1, day, hour, minute, second, Engine::ClockKind::Universal) - std::chrono::hours(9);
    Engine::WallClock::SetForTests(now, "Asia/Tokyo");
    TimeManagements::Times::SetServerUnixTime(now.ToUnixSeconds());
  }
};

TEST_F(EventsTest, OpenOnceAWeekByThePlayersClock) {
  SetNow(1, 10);
  tables.Give<Protocol::EventQuest>({{.Id = 1}});
  struct Case {
    int day, hour, minute, second;
    int openDay;  // of the window that counts at that moment
    bool isOpen;
  };
  const auto check = [&](Protocol::EventQuestOpenTerm term, std::initializer_list<Case> cases) {
    term.EventQuestId = 1;
    tables.Give<Protocol::EventQuestOpenTerm>({term});
    for (const Case& each : cases) {
      SetNow(each.day, each.hour, each.minute, each.second);
      const RowPtr<EventQuest> event = EventQuests::All()[0];
      const RowPtr<EventQuestOpenTerm> nearest = event->NearestOpenTerm();
      EXPECT_EQ(nearest->NearestStartedAt(), DateTime::Of(2025, 1, each.openDay, term.FromHour)) << each.day << ' ' << each.hour;
      EXPECT_EQ(event->IsOpen(), each.isOpen) << each.day << ' ' << each.hour;
    }
  };
  // Day 3 is Wednesday, the 1st. At 14:00:00 the window is closed but still the nearest, and one
  // second later the window of the 8th takes its place.
  check({.DayOfWeek = 3, .FromHour = 12, .ToHour = 14}, {{1, 10, 0, 0, 1, false},
                                                         {1, 12, 0, 0, 1, true},
                                                         {1, 14, 0, 0, 1, false},
                                                         {1, 14, 0, 1, 8, false},
                                                         {7, 23, 0, 0, 8, false},
                                                         {2, 9, 0, 0, 8, false}});
  // Until midnight; one that goes on after it closes there all the same.
  check({.DayOfWeek = 6, .FromHour = 20, .ToHour = 24}, {{4, 23, 59, 59, 4, true}, {5, 0, 0, 0, 11, false}});
  check({.DayOfWeek = 6, .FromHour = 22, .ToHour = 26}, {{4, 23, 0, 0, 4, true}, {5, 1, 0, 0, 11, false}});
  // What is no day is a Sunday.
  check({.DayOfWeek = 0, .FromHour = 1, .ToHour = 2}, {{5, 1, 30, 0, 5, true}});
}

TEST_F(EventsTest, StandInTheirListsByPeriodAndRank) {
  SetNow(1, 12);
  const DateTime yesterday = DateTime::Of(2024, 12, 31), tomorrow = DateTime::Of(2025, 1, 2);
  tables.Give<Protocol::EventQuest>({{.Id = 1, .EventCategory = 3, .TopicOrder = 1, .EventOrder = 1},
                                     {.Id = 2, .EventCategory = 2, .TopicOrder = 2, .EventOrder = 5},
                                     {.Id = 3, .EventCategory = 4, .EventOrder = 9},  // closed today
                                     {.Id = 4, .EventCategory = 3, .StartedAt = tomorrow, .TopicOrder = 9, .EventOrder = 9},
                                     {.Id = 5, .EventCategory = 3, .EndedAt = yesterday},
                                     {.Id = 6, .EventCategory = 51, .StartedAt = yesterday, .EndedAt = tomorrow, .TopicOrder = 3},
                                     {.Id = 7, .EventCategory = 1},
                                     {.Id = 8, .EventCategory = 5, .EndedAt = tomorrow, .TopicOrder = 2}});
  tables.Give<Protocol::EventQuestOpenTerm>(
      {{.Id = 1, .EventQuestId = 3, .DayOfWeek = 4, .ToHour = 24}, {.Id = 2, .EventQuestId = 6, .DayOfWeek = 4, .ToHour = 24}});
  // Open events stand before closed ones, and within each group the higher EventOrder leads. So 2
  // (order 5) and 1 (order 1) come before 3, in spite of its 9. Event 4 has not begun and 5 is
  // over.
  EXPECT_THAT(Ids(EventQuests::EventTabQuests()), ElementsAre(2, 1, 3));
  EXPECT_THAT(Ids(EventQuests::DayOfWeekTabQuests()), ElementsAre(7));
  EXPECT_THAT(Ids(EventQuests::PvEQuests()), ElementsAre(6));
  EXPECT_THAT(Ids(EventQuests::DisplayTopicSoloEventQuests()), ElementsAre(2, 8, 1));
  // Event 6 ends at midnight on the 2nd, the very moment its Thursday term would begin. It gets no
  // place among the topics despite its TopicOrder of 3, yet it stays in the list of PvEQuests.
  EXPECT_THAT(Ids(EventQuests::DisplayTopicPvEEventQuests()), IsEmpty());
  const auto event = [](std::uint32_t id) { return EventQuests::First<&EventQuest::Id>(id); };
  EXPECT_TRUE(event(5)->IsFinished());
  EXPECT_FALSE(event(6)->NearestOpenTerm()) << "it is over when the term begins";
  EXPECT_FALSE(event(1)->Announce());
}

}  // namespace
}  // namespace Radez::QV::Models
