/*
 * Drives the countdowns with one shared tick a second and turns a remaining time into localized
 * text. GetTimeText picks the two units by the size of the span, and the formatter for that pair
 * cuts the span into numbers and fills them into the text that Term names. An end date is first
 * made a span by the server's time.
 */
#include "game/foundation/time/TimeCounter.h"

#include "engine/core/Single.h"
#include "engine/data/Localization.h"
#include "game/foundation/time/Times.h"

namespace Radez::QV::TimeManagements {

using Engine::TimeSpan;

namespace {

// The text type picks the family of keys, the units the entry in it: Remining with "Second" gives
// "Words/Remaining_Second".
std::string Term(TimeCounter::TextType textType, const std::string& units) {
  switch (textType) {
    case TimeCounter::TextType::Time: return "Words/" + units;
    case TimeCounter::TextType::Remining: return "Words/Remaining_" + units;
  }
  return {};
}
std::string TwoDigits(std::int64_t number) { return Engine::Format("{0:D2}", number); }

}  // namespace

TimeCounter& TimeCounter::Instance() { return Engine::Single<TimeCounter>(); }

TimeCounter::TimeCounter() {
  // The first tick comes without a wait, the others a second apart, for as long as the
  // subscription is held.
  Engine::Timer(0s, 1s).Subscribe([this] { onTimeCountSubject.OnNext(); }).AddTo(subscriptions);
}

std::string TimeCounter::GetTimeText(Engine::DateTime endedAt, TextType textType) const {
  return GetTimeText(Times::Future(endedAt), textType);
}

std::string TimeCounter::GetTimeText(TimeSpan remainingTime, TextType textType) const {
  // A term that has passed shows as zero seconds, never as a negative time.
  if (remainingTime < 0s) return Second(textType, 0);
  // The limits go from large to small and belong to the larger unit: exactly 24h is a day and 00
  // hours, exactly 60 s a minute and 00 seconds.
  if (remainingTime >= 24h) return DayHour(textType, remainingTime);
  if (remainingTime >= 1h) return HourMinute(textType, remainingTime);
  if (remainingTime >= 1min) return MinuteSecond(textType, remainingTime);
  return Second(textType, static_cast<int>(remainingTime / 1s));
}

std::string TimeCounter::Second(TextType textType, int seconds) { return Engine::Localize(Term(textType, "Second"), seconds); }
std::string TimeCounter::DayHour(TextType textType, TimeSpan time) {
  // Days are whole and not padded, hours are what is left of the last day: 49h gives 2 and "01".
  return Engine::Localize(Term(textType, "DayHour"), time / 24h, TwoDigits(time % 24h / 1h));
}
std::string TimeCounter::HourMinute(TextType textType, TimeSpan time) {
  // Expects less than a day, since whole days fall away: 150 minutes give "02" and "30".
  return Engine::Localize(Term(textType, "HourMinute"), TwoDigits(time % 24h / 1h), TwoDigits(time % 1h / 1min));
}
std::string TimeCounter::MinuteSecond(TextType textType, TimeSpan time) {
  return Engine::Localize(Term(textType, "MinuteSecond"), TwoDigits(time % 1h / 1min), TwoDigits(time % 1min / 1s));
}

}  // namespace Radez::QV::TimeManagements
