/*
 * Checks the game's clock, the terms measured against it and the 4 o'clock limit of the game's
 * day. The device's clock and zone are set by hand, and a server answer then moves the game's time
 * away from the device's. Expected values are local or universal depending on the call, so each
 * test keeps to Tokyo, where the two are nine hours apart.
 */
#include "game/foundation/time/Times.h"

#include <gtest/gtest.h>

#include "engine/data/Text.h"
#include "engine/data/WallClock.h"

namespace Radez::QV::TimeManagements {
namespace {

using namespace std::chrono_literals;
using Engine::DateTime;
using Engine::WallClock;

std::string Text(DateTime date) { return Engine::FormatDate("yyyy-MM-dd HH:mm:ss", date); }

// The device stands in Tokyo, nine hours ahead.
DateTime Tokyo(int year, int month, int day, int hour, int minute = 0) {
  // Gives the universal moment: noon in Tokyo becomes 03:00.
  return DateTime::Of(year, month, day, hour, minute, 0, Engine::ClockKind::Universal) - 9h;
}

TEST(ServerTimes, RunInWholeSecondsFromTheLastAnswerOn) {
  WallClock::SetForTests(DateTime::Of(2020, 1, 1), "Asia/Tokyo");
  // Without a server answer the device's clock counts, and its midnight is read as local time.
  EXPECT_EQ(Text(Times::UtcNow()), "2019-12-31 15:00:00");
  Times::SetServerUnixTime(1'700'000'000);
  WallClock::Advance(0.9s);
  // The device still says 2020; only the time passed since the answer is added, and 0.9 s is not
  // yet a whole second.
  EXPECT_EQ(Text(Times::UtcNow()), "2023-11-14 22:13:20");
  WallClock::Advance(0.1s);
  EXPECT_EQ(Text(Times::Now()), "2023-11-15 07:13:21");
  // Local time is turned back into the moment it means before it is counted.
  EXPECT_EQ(Times::ToUnixTime(Times::Now()), 1'700'000'001);
}

TEST(ServerTimes, ATermHoldsFromItsFirstMomentToJustBeforeItsLast) {
  WallClock::SetForTests(Tokyo(2024, 5, 1, 12), "Asia/Tokyo");
  const DateTime now = Times::UtcNow(), never{};
  EXPECT_FALSE(Times::IsPast(now));
  EXPECT_TRUE(Times::IsPast(now - 1s));
  EXPECT_TRUE(Times::IsBetween(now, now + 1s));
  EXPECT_FALSE(Times::IsBetween(now - 1s, now));
  // What the calendar of the player says is compared as the moment that it means.
  EXPECT_EQ(Times::Future(DateTime::Of(2024, 5, 1, 13)), 1h);

  // A default date as start or end means that this side is open.
  EXPECT_TRUE(Session::IsIn(never, never));
  EXPECT_TRUE(Session::IsIn(now - 1s, never));
  EXPECT_FALSE(Session::IsIn(now + 1s, never));
  EXPECT_TRUE(Session::IsIn(never, now + 1s));
  EXPECT_FALSE(Session::IsIn(never, now - 1s));
  EXPECT_TRUE(Session::IsNew(now - 71h, 72h));
  // An age of exactly 72 hours is already too old.
  EXPECT_FALSE(Session::IsNew(now - 72h, 72h));
}

TEST(ServerTimes, TheGamesDayEndsAtFourWhereThePlayerIs) {
  struct Case {
    DateTime Now;
    std::string Day, Week, Month;
  };
  // The limit belongs to the new day: at 03:59 on Monday the 1st, day, week and month all end one
  // minute later, but at 04:00 the next are the 2nd, the 8th and May 1st.
  const Case cases[] = {
      {Tokyo(2024, 4, 1, 3, 59), "04-01", "04-01", "04-01"},  // a Monday
      {Tokyo(2024, 4, 1, 4), "04-02", "04-08", "05-01"},      //
      {Tokyo(2024, 4, 2, 3), "04-02", "04-08", "05-01"},      //
      {Tokyo(2024, 4, 7, 23), "04-08", "04-08", "05-01"},     //
      {Tokyo(2024, 4, 6, 12), "04-07", "04-08", "05-01"},     //
      {Tokyo(2024, 12, 31, 12), "01-01", "01-06", "01-01"},   //
      {Tokyo(2024, 1, 31, 12), "02-01", "02-05", "02-01"},    //
  };
  for (const Case& one : cases) {
    WallClock::SetForTests(one.Now, "Asia/Tokyo");
    // Times runs from the server's answer, so the device's clock alone would not move it.
    Times::SetServerUnixTime(Times::ToUnixTime(one.Now));
    const std::string moment = Text(Times::Now());
    const auto expected = [](const std::string& day) { return day + " 04:00"; };
    EXPECT_EQ(Engine::FormatDate("MM-dd HH:mm", Times::BeginningOfNextDay()), expected(one.Day)) << moment;
    EXPECT_EQ(Engine::FormatDate("MM-dd HH:mm", Times::BeginningOfNextWeek()), expected(one.Week)) << moment;
    EXPECT_EQ(Engine::FormatDate("MM-dd HH:mm", Times::BeginningOfNextMonth()), expected(one.Month)) << moment;
  }
}

}  // namespace
}  // namespace Radez::QV::TimeManagements
