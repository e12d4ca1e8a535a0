/*
 * Works out when a weekly event window is open, by first settling which day's window counts and
 * then comparing the time with both of its ends.
 */
#include "protocol/tables/Quests.h"

namespace Radez::QV::Protocol {

using Engine::DateTime;

// Gives 1 to 7 days ahead, never 0: from a Wednesday (3), Thursday (4) is 7 % 7 + 1 = 1 day away
// and Wednesday itself 6 % 7 + 1 = 7. Adding 6 keeps the left side of % from being negative.
DateTime EventQuestOpenTerm::NextWeekday(DateTime after, int weekday) { return after.AddDays((weekday - after.Weekday() + 6) % 7 + 1); }

DateTime EventQuestOpenTerm::OnNearestDay(DateTime now, std::uint8_t hour, std::uint8_t minute) const {
  // Hours are added to midnight, so an hour of 24 gives the midnight that ends the day.
  const auto on = [](DateTime day, std::uint8_t hours, std::uint8_t minutes) {
    DateTime time = day.Midnight() + std::chrono::hours(hours) + std::chrono::minutes(minutes);
    time.Kind = Engine::ClockKind::Unspecified;
    return time;
  };
  const int weekday = WeekdayOf(DayOfWeek);
  // The end is tested whichever edge was asked for, so that start and end fall on the same day.
  const bool isToday = now.Weekday() == weekday && now <= on(now, ToHour, ToMinute);
  return on(isToday ? now : NextWeekday(now, weekday), hour, minute);
}

bool EventQuestOpenTerm::IsOpenAt(DateTime now) const {
  return OnNearestDay(now, FromHour, FromMinute) <= now && now < OnNearestDay(now, ToHour, ToMinute);
}

}  // namespace Radez::QV::Protocol
