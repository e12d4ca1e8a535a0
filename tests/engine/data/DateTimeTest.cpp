/*
 * Checks dates as counts of ticks, their way between universal time, local time and Unix seconds,
 * and the clock that supplies them. Conversions to and from local time depend on the zone that
 * WallClock holds, so a test sets it through BeIn or SetForTests before it converts. That state is
 * shared by the whole program, and the fixture resets it after each test.
 */
#include "engine/data/DateTime.h"

#include <gtest/gtest.h>

#include "engine/core/Single.h"
#include "engine/data/Text.h"
#include "engine/data/WallClock.h"

namespace Engine {
namespace {

struct DateTimeTest : testing::Test {
  // Without this the zone and the stopped clock of one test would still hold in the next.
  ~DateTimeTest() override { ResetSingles(); }

  static void BeIn(const std::string& zone) { WallClock::SetForTests(DateTime::UnixEpoch, zone); }
  static std::string Written(DateTime date) { return FormatDate("yyyy-MM-dd HH:mm:ss", date); }
};

TEST_F(DateTimeTest, GoesThroughUnixSecondsAndTheZoneOfTheDevice) {
  BeIn("Asia/Tokyo");
  const DateTime universal = DateTime::FromUnixSeconds(1'700'000'000.25);
  EXPECT_EQ(Written(universal), "2023-11-14 22:13:20");
  // A tick is 100 nanoseconds, so a quarter of a second is 2,500,000 ticks. A double holds .25
  // exactly, which lets the test compare without a tolerance.
  EXPECT_EQ(universal.Ticks % 10'000'000, 2'500'000);
  EXPECT_EQ(Written(universal.ToLocal()), "2023-11-15 07:13:20");
  EXPECT_EQ(universal.ToLocal().ToUniversal(), universal);
  EXPECT_EQ(universal.ToLocal().ToUnixSeconds(), 1'700'000'000.25);
  // Made from bare ticks, the date no longer knows that it is local.
  const DateTime unspecified{universal.ToLocal().Ticks};
  EXPECT_EQ(unspecified.ToUniversal(), universal) << "counts as local";
  EXPECT_GT(unspecified, universal) << "order goes by the ticks alone";
  // Half a second before the epoch is 23:59:59.5; the format drops the fraction.
  EXPECT_EQ(Written(DateTime::FromUnixSeconds(-0.5)), "1969-12-31 23:59:59");
}

TEST_F(DateTimeTest, KeepsNotSetAndUndecidedThroughEveryConversion) {
  for (const char* zone : {"Asia/Tokyo", "America/New_York"}) {
    BeIn(zone);
    // Zero ticks mean "not set" and must pass unshifted. In Tokyo, stopping at zero on the way to
    // universal time would not be enough: the way back would add nine hours.
    EXPECT_EQ(DateTime{}.ToUniversal().ToLocal().Ticks, 0) << zone;
    EXPECT_EQ(DateTime::FromUnixSeconds(DateTime{}.ToUnixSeconds()).ToLocal().Ticks, 0) << zone;
    // This is the last second of the year 9999 in universal time, which Tokyo's nine hours would
    // push into the year 10000.
    EXPECT_EQ(DateTime::FromUnixSeconds(253402300799).ToLocal().Year(), 9999) << zone;
    EXPECT_EQ(DateTime::Latest.ToUniversal().Year(), 9999) << zone;
  }
  // The second value is about 9.2233720368590e18 ticks, just beyond a signed 64-bit number, so the
  // limit has to be applied before the conversion to an integer.
  for (double seconds : {1e300, 922337203685.9}) EXPECT_EQ(DateTime::FromUnixSeconds(seconds), DateTime::Latest);
  EXPECT_EQ(DateTime::FromUnixSeconds(-1e300).Ticks, 0);
  EXPECT_EQ(DateTime::Latest + TimeSpan::max(), DateTime::Latest);
  EXPECT_EQ((DateTime::Latest - TimeSpan::max()).Ticks, 0);
  EXPECT_EQ((DateTime::UnixEpoch + TimeSpan::min()).Ticks, 0);
}

TEST_F(DateTimeTest, FindsAMomentInTheSkippedAndInTheRepeatedHour) {
  BeIn("America/New_York");
  // Clocks jump from 2:00 to 3:00 on this day, so 2:30 does not exist and becomes the moment of
  // the jump, 07:00 universal. In November 1:30 comes twice; the first one counts, four hours
  // behind universal time, not five.
  EXPECT_EQ(Written(DateTime::Of(2024, 3, 10, 2, 30).ToUniversal()), "2024-03-10 07:00:00");
  EXPECT_EQ(Written(DateTime::Of(2024, 11, 3, 1, 30).ToUniversal()), "2024-11-03 05:30:00");
  EXPECT_EQ(Written(DateTime::Of(2024, 7, 1).ToUniversal()), "2024-07-01 04:00:00");
}

TEST_F(DateTimeTest, ReckonsByTheCalendar) {
  // The 31st shows what happens when the target month is shorter: the day moves back to that
  // month's last one. Results beyond either end of the calendar stop there.
  const DateTime date = DateTime::Of(2024, 1, 31, 23, 59, 58);
  const struct {
    DateTime result;
    const char* expected;
  } cases[] = {
      {date.AddMonths(1), "2024-02-29 23:59:58"},
      {date.AddMonths(13), "2025-02-28 23:59:58"},
      {date.AddMonths(-2), "2023-11-30 23:59:58"},
      {date.AddDays(30), "2024-03-01 23:59:58"},
      {date + 2s, "2024-02-01 00:00:00"},
      {date.Midnight(), "2024-01-31 00:00:00"},
      {date.AddMonths(1'000'000), "9999-12-31 23:59:59"},
      {date.AddMonths(-1'000'000), "0001-01-01 00:00:00"},
  };
  for (const auto& [result, expected] : cases) EXPECT_EQ(Written(result), expected);
  EXPECT_EQ(date.Weekday(), 3);
  EXPECT_EQ(DateTime::Of(2024, 2, 4).Weekday(), 0);
  EXPECT_EQ(DateTime::Of(2024, 3, 1) - DateTime::Of(2024, 2, 1), 29 * 24h);
  EXPECT_THROW(DateTime::Of(2023, 2, 29), std::out_of_range);
  // 257 would pass for January if it were cut to eight bits.
  EXPECT_THROW(DateTime::Of(2023, 257, 1), std::out_of_range);

  EXPECT_EQ(DateTime::FromTicksText(date.TicksText()), date);
  // The last text is one tick past the end of the year 9999.
  for (const char* bad : {"", "-1", "12x", "3155378976000000000"}) EXPECT_FALSE(DateTime::FromTicksText(bad)) << bad;
}

TEST_F(DateTimeTest, ComesFromTheDeviceUntilATestSetsTheClock) {
  const DateTime start = WallClock::Now();
  EXPECT_GT(start, DateTime::Of(2024, 6, 1));
  // The date given has no zone of its own and is taken as Tokyo time, nine hours ahead of what
  // Now() returns.
  WallClock::SetForTests(DateTime::Of(2024, 5, 1, 3, 59), "Asia/Tokyo");
  EXPECT_EQ(Written(WallClock::Now()), "2024-04-30 18:59:00");
  WallClock::Advance(90.5s);
  EXPECT_EQ(Written(WallClock::Now().ToLocal()), "2024-05-01 04:00:30");
  // Running() counts from the moment the clock was set, here only the 90.5 seconds of Advance.
  EXPECT_EQ(WallClock::Running(), 90.5s);
  ResetSingles();
  EXPECT_GE(WallClock::Now(), start);
}

}  // namespace
}  // namespace Engine
