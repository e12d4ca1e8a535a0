/*
 * Does calendar arithmetic on plain tick counts: takes dates apart, builds them from their parts
 * and converts them to other clocks, Unix seconds and text. Days, months and years go through the
 * date library, which counts days from 1970; hours and smaller units are remainders of the ticks.
 * Sums with a TimeSpan end in operator+, which keeps the result between 0 and Latest and preserves
 * the kind.
 */
#include "engine/data/DateTime.h"

#include <date/date.h>
#include <fmt/format.h>

#include <algorithm>
#include <cmath>
#include <stdexcept>

#include "engine/data/Text.h"
#include "engine/data/WallClock.h"
#include "engine/maths/Rounding.h"

namespace Engine {

namespace {

// Rounds down, not towards zero: an hour before 1970 is -1h and belongs to day -1, where
// truncation would put it on 1 January 1970.
date::sys_days DayOf(DateTime date) { return date::sys_days(date::floor<date::days>(date - DateTime::UnixEpoch)); }
date::year_month_day CalendarOf(DateTime date) { return DayOf(date); }

TimeSpan TimeOfDay(DateTime date) { return TimeSpan(date.Ticks) % date::days(1); }

int DaysIn(int year, int month) {
  const auto last = date::year(year) / date::month(static_cast<unsigned>(month)) / date::last;
  return static_cast<int>(static_cast<unsigned>(last.day()));
}

bool IsWithin(int value, int first, int last) { return value >= first && value <= last; }

}  // namespace

TimeSpan ToTimeSpan(Seconds seconds) {
  // 9e11 seconds are 9e18 ticks, just under the largest 64-bit number, so the conversion below
  // cannot overflow.
  constexpr Seconds longest(9e11);  // some 28,000 years, all that a TimeSpan holds
  if (seconds > longest) return TimeSpan::max();
  if (seconds < -longest) return TimeSpan::min();
  // Whole seconds apart: a double has not enough digits for the ticks of a date.
  const double whole = std::trunc(seconds.count());
  const double fraction = seconds.count() - whole;
  // 1.25 seconds become 1 whole second and 2,500,000 ticks. Both parts carry the same sign, so
  // negative spans add up as well.
  return std::chrono::seconds(Truncate<std::int64_t>(whole)) + TimeSpan(RoundEven<std::int64_t>(fraction * TimeSpan::period::den));
}

DateTime operator+(DateTime date, TimeSpan span) {
  std::int64_t ticks;
  // Ticks start at 0 or above, so only a positive span can overflow, and the end of the calendar
  // is the right stop.
  if (__builtin_add_overflow(date.Ticks, span.count(), &ticks)) ticks = DateTime::Latest.Ticks;
  return {std::clamp<std::int64_t>(ticks, 0, DateTime::Latest.Ticks), date.Kind};
}
// The smallest TimeSpan has no positive counterpart, so it is raised by one step before the sign
// changes.
DateTime operator-(DateTime date, TimeSpan span) { return date + -std::max(span, -TimeSpan::max()); }

DateTime DateTime::Of(int year, int month, int day, int hour, int minute, int second, ClockKind kind) {
  // The order matters: DaysIn is asked only once year and month are known to be valid. For
  // February 2023 it gives 28, which refuses the 29th.
  const bool isDay = IsWithin(year, 1, 9999) && IsWithin(month, 1, 12) && IsWithin(day, 1, DaysIn(year, month));
  if (!isDay || !IsWithin(hour, 0, 23) || !IsWithin(minute, 0, 59) || !IsWithin(second, 0, 59)) {
    throw std::out_of_range(fmt::format("there is no {}-{}-{} {}:{}:{}", year, month, day, hour, minute, second));
  }
  const date::sys_days date = date::year(year) / month / day;
  // Days before 1970 are negative here and count back from the epoch's ticks.
  return DateTime{UnixEpoch.Ticks, kind} + date.time_since_epoch() + std::chrono::hours(hour) + std::chrono::minutes(minute) +
         std::chrono::seconds(second);
}

int DateTime::Year() const { return static_cast<int>(CalendarOf(*this).year()); }
int DateTime::Month() const { return static_cast<int>(static_cast<unsigned>(CalendarOf(*this).month())); }
int DateTime::Day() const { return static_cast<int>(static_cast<unsigned>(CalendarOf(*this).day())); }
int DateTime::Weekday() const { return static_cast<int>(date::weekday(DayOf(*this)).c_encoding()); }
int DateTime::Hour() const { return static_cast<int>(TimeOfDay(*this) / 1h); }
int DateTime::Minute() const { return static_cast<int>(TimeOfDay(*this) % 1h / 1min); }
int DateTime::Second() const { return static_cast<int>(TimeOfDay(*this) % 1min / 1s); }
DateTime DateTime::Midnight() const { return *this - TimeOfDay(*this); }

DateTime DateTime::AddDays(int days) const { return *this + date::days(days); }

DateTime DateTime::AddMonths(int months) const {
  // Months are numbered from year 0, so January of year 1 is 12. For 31 January 2023 plus one
  // month this is 24277, which gives year 2023, month 2, and the day is cut to 28.
  const std::int64_t sinceYear0 = std::int64_t{Year()} * 12 + Month() - 1 + months;
  if (sinceYear0 < 12) return {0, Kind};
  if (sinceYear0 >= 10'000 * 12) return {Latest.Ticks, Kind};
  const int year = static_cast<int>(sinceYear0 / 12), month = static_cast<int>(sinceYear0 % 12) + 1;
  return Of(year, month, std::min(Day(), DaysIn(year, month)), 0, 0, 0, Kind) + TimeOfDay(*this);
}

DateTime DateTime::ToUniversal() const {
  const bool isKnown = Kind == ClockKind::Universal || Ticks == 0;
  return {isKnown ? Ticks : (*this - WallClock::ZoneOffset(*this)).Ticks, ClockKind::Universal};
}

DateTime DateTime::ToLocal() const {
  // Only a universal time is shifted; an unspecified one keeps its ticks and is merely marked
  // local.
  const bool isKnown = Kind != ClockKind::Universal || Ticks == 0;
  return {isKnown ? Ticks : (*this + WallClock::ZoneOffset(*this)).Ticks, ClockKind::Local};
}

DateTime DateTime::FromUnixSeconds(double seconds) { return UnixEpoch + ToTimeSpan(Seconds(seconds)); }

double DateTime::ToUnixSeconds() const {
  const TimeSpan span = ToUniversal() - UnixEpoch;
  // Ticks since 1970 have outgrown the digits a double holds exactly, so whole seconds and the
  // rest are converted separately.
  return static_cast<double>(span / 1s) + static_cast<double>((span % 1s).count()) / TimeSpan::period::den;
}

// The text holds no kind, so the result is unspecified and the caller has to know which clock was
// stored.
std::optional<DateTime> DateTime::FromTicksText(std::string_view text) {
  const auto ticks = Parse<std::int64_t>(text);
  if (!ticks || *ticks < 0 || *ticks > Latest.Ticks) return std::nullopt;
  return DateTime{*ticks};
}

std::string DateTime::TicksText() const { return std::to_string(Ticks); }

}  // namespace Engine
