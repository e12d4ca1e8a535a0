#include "server/player/Calendar.h"

#include "engine/data/WallClock.h"

namespace Radez::QV::Server {
namespace {

namespace chrono = std::chrono;

// By a clock that shows midnight when the game's day begins.
chrono::sys_seconds GameTime(std::int64_t time) {
  const auto offset = Engine::WallClock::ZoneOffset(Engine::DateTime::FromUnixSeconds(static_cast<double>(time)));
  return chrono::sys_seconds(chrono::seconds(time) + chrono::duration_cast<chrono::seconds>(offset) - chrono::hours(4));
}

chrono::sys_days DayOf(std::int64_t time) { return chrono::floor<chrono::days>(GameTime(time)); }

// By the clock that holds then: summer time may begin or end before.
std::int64_t BeginningOf(chrono::sys_days day) {
  auto local = Engine::DateTime::FromUnixSeconds(static_cast<double>(chrono::sys_seconds(day + chrono::hours(4)).time_since_epoch().count()));
  local.Kind = Engine::ClockKind::Local;
  return std::llround(local.ToUnixSeconds());
}

Round Between(chrono::sys_days first, chrono::sys_days next) { return {first.time_since_epoch().count(), BeginningOf(next)}; }

}  // namespace

std::int64_t GameDay(std::int64_t time) { return Round::Day(time).FirstDay; }

Round Round::Day(std::int64_t time) { return Between(DayOf(time), DayOf(time) + chrono::days(1)); }

Round Round::Week(std::int64_t time) {
  const chrono::sys_days monday = DayOf(time) - (chrono::weekday(DayOf(time)) - chrono::Monday);
  return Between(monday, monday + chrono::weeks(1));
}

Round Round::Month(std::int64_t time) {
  const chrono::year_month_day today(DayOf(time)), first = today.year() / today.month() / 1;
  return Between(first, first + chrono::months(1));
}

}  // namespace Radez::QV::Server
