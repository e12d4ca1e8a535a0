#include "server/player/Calendar.h"

namespace Radez::QV::Server {
namespace {

namespace chrono = std::chrono;

constexpr std::int64_t hour = 3600, day = 24 * hour, dayBegins = 4 * hour, shortestDay = 20 * hour;

chrono::sys_days DateOf(std::int64_t day) { return chrono::sys_days(chrono::days(day)); }
std::int64_t DayOf(chrono::sys_days date) { return date.time_since_epoch().count(); }

std::int64_t BeginsAt(std::int64_t number, std::int32_t utcOffset) { return number * day + dayBegins - utcOffset; }

}  // namespace

PlayerClock PlayerClock::At(std::int64_t now, std::int32_t utcOffset) const {
  const std::int64_t local = DayOf(chrono::floor<chrono::days>(chrono::sys_seconds(chrono::seconds(now + utcOffset - dayBegins))));
  // The server's clock may have been ahead.
  const bool isKnown = BeganAt > 0 && BeganAt <= now;
  if (!isKnown) return {utcOffset, local, BeginsAt(local, utcOffset)};
  if (local <= Today || now < BeganAt + shortestDay) return {utcOffset, Today, BeganAt};
  return {utcOffset, local, std::max(BeginsAt(local, utcOffset), BeganAt + shortestDay)};
}

std::int64_t PlayerClock::BeginningOf(std::int64_t day) const { return std::max(BeginsAt(day, UtcOffset), BeganAt + shortestDay); }

Round PlayerClock::Week() const {
  const chrono::sys_days today = DateOf(Today), monday = today - (chrono::weekday(today) - chrono::Monday);
  return {DayOf(monday), BeginningOf(DayOf(monday + chrono::weeks(1)))};
}

Round PlayerClock::Month() const {
  const chrono::year_month_day today(DateOf(Today)), first = today.year() / today.month() / 1;
  return {DayOf(first), BeginningOf(DayOf(first + chrono::months(1)))};
}

}  // namespace Radez::QV::Server
