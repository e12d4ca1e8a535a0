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

Round Between(chrono::sys_days first, chrono::sys_days next, std::int64_t time) {
  return {first.time_since_epoch().count(), time + (next - GameTime(time)).count()};
}

}  // namespace

std::int64_t GameDay(std::int64_t time) { return Round::Day(time).FirstDay; }

Round Round::Day(std::int64_t time) { return Between(DayOf(time), DayOf(time) + chrono::days(1), time); }

Round Round::Week(std::int64_t time) {
  const chrono::sys_days monday = DayOf(time) - (chrono::weekday(DayOf(time)) - chrono::Monday);
  return Between(monday, monday + chrono::weeks(1), time);
}

Round Round::Month(std::int64_t time) {
  const chrono::year_month_day today(DayOf(time)), first = today.year() / today.month() / 1;
  return Between(first, first + chrono::months(1), time);
}

}  // namespace Radez::QV::Server
