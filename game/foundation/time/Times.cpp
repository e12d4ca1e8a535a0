/*
 * Reckons the game's time from the last server time plus what has run since, and derives from it
 * terms, remaining times and resets. All questions go through UtcNow, so they share one clock and
 * its whole-second steps. Comparisons are made in universal time, while days, weeks and months are
 * reckoned on the local calendar.
 */
#include "game/foundation/time/Times.h"

#include "engine/core/Single.h"
#include "engine/data/WallClock.h"
#include "engine/maths/Rounding.h"

namespace Radez::QV::TimeManagements {

using Engine::DateTime;
using Engine::TimeSpan;

namespace {

struct ServerClock {
  DateTime serverTime = Engine::WallClock::Now();  // until the first answer
  Engine::Seconds setAt = Engine::WallClock::Running();
};

// Today's reset, on the local calendar.
DateTime ResetOf(DateTime now) { return DateTime::Of(now.Year(), now.Month(), now.Day(), Times::ResetHour); }

}  // namespace

// Time and starting point are replaced together; a new time with the old starting point would
// count the elapsed seconds twice.
void Times::SetServerUnixTime(double seconds) { Engine::Single<ServerClock>() = {FromUnixTime(seconds), Engine::WallClock::Running()}; }

// In whole seconds from the last answer on, as the server itself counts: what is left of a term is never a part of one.
DateTime Times::UtcNow() {
  const auto& clock = Engine::Single<ServerClock>();
  // The part of a second is cut off: 2.9 s after an answer, 2 s are added.
  return clock.serverTime + std::chrono::duration_cast<std::chrono::seconds>(Engine::WallClock::Running() - clock.setAt);
}

DateTime Times::Now() { return UtcNow().ToLocal(); }

DateTime Times::FromUnixTime(double unixTime) { return DateTime::FromUnixSeconds(unixTime); }
double Times::ToUnixTime(DateTime dateTime) { return dateTime.ToUnixSeconds(); }

// Strictly later: at the very moment itself the date is not past yet.
bool Times::IsPast(DateTime dateTime) { return UtcNow() > dateTime.ToUniversal(); }
bool Times::IsPast(double unixTime) { return IsPast(FromUnixTime(unixTime)); }

bool Times::IsBetween(DateTime from, DateTime to) {
  const DateTime now = UtcNow();
  return from.ToUniversal() <= now && now < to.ToUniversal();
}
bool Times::IsBetween(double from, double to) { return IsBetween(FromUnixTime(from), FromUnixTime(to)); }

TimeSpan Times::Future(DateTime dateTime) { return dateTime.ToUniversal() - UtcNow(); }

DateTime Times::BeginningOfNextDay() {
  const DateTime now = Now(), reset = ResetOf(now);
  // At 03:59 the day ends at today's reset; from 04:00 on, at tomorrow's.
  return now.Hour() < ResetHour ? reset : reset.AddDays(1);
}

DateTime Times::BeginningOfNextWeek() {
  const DateTime now = Now(), reset = ResetOf(now);
  // Early on the reset day the old week still runs, and the formula below would give a reset seven
  // days off.
  if (now.Weekday() == ResetDayOfWeek && now.Hour() < ResetHour) return reset;
  // Gives 1 to 7 days, with Sunday as 0. Wednesday: (6 - 3 + 1) % 7 + 1 = 5, the next Monday;
  // Monday after the reset: 7; Sunday: 1.
  return reset.AddDays((6 - now.Weekday() + ResetDayOfWeek) % 7 + 1);
}

DateTime Times::BeginningOfNextMonth() {
  const DateTime now = Now(), reset = DateTime::Of(now.Year(), now.Month(), ResetDayOfMonth, ResetHour);
  return now.Day() == ResetDayOfMonth && now.Hour() < ResetHour ? reset : reset.AddMonths(1);
}

bool Session::IsIn(DateTime start, DateTime end) {
  // Zero ticks mean a date that is not set. Without an end, IsBetween could not hold, so that case
  // is settled first.
  const bool isOpenEnded = end.Ticks == 0;
  if (isOpenEnded && (start.Ticks == 0 || Times::IsPast(start))) return true;
  return Times::IsBetween(start, end);
}

// The negated remaining time is the age: a start two days ago is new within a span of three days.
bool Session::IsNew(DateTime start, TimeSpan timeSpan) { return -Times::Future(start) < timeSpan; }

}  // namespace Radez::QV::TimeManagements
