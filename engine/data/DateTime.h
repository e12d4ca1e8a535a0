#pragma once
#include <compare>
#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

#include "engine/core/Time.h"

namespace Engine {

// Whole steps of 100 nanoseconds. Other spans of whole units fit in: `date + 3h`.
using TimeSpan = std::chrono::duration<std::int64_t, std::ratio<1, 10'000'000>>;
TimeSpan ToTimeSpan(Seconds seconds);  // the nearest step

enum class ClockKind : std::uint8_t { Unspecified, Universal, Local };

// A moment of the calendar, from year 1 to the end of year 9999; what would lie beyond stops there. 0 ticks mean "not set" and stay 0
// through every conversion; year 9999 means "undecided".
// Order and difference go by the ticks alone: compare universal times with universal ones, local with local.
struct DateTime {
  std::int64_t Ticks = 0;  // steps of a TimeSpan since the beginning of year 1
  ClockKind Kind = ClockKind::Unspecified;

  static const DateTime Latest;
  static const DateTime UnixEpoch;  // the beginning of 1970, universal
  // Raises std::out_of_range for a day that no calendar has.
  static DateTime Of(int year, int month, int day, int hour = 0, int minute = 0, int second = 0, ClockKind kind = ClockKind::Unspecified);

  int Year() const;
  int Month() const;
  int Day() const;
  int Weekday() const;  // Sunday is 0
  int Hour() const;
  int Minute() const;
  int Second() const;
  DateTime Midnight() const;  // the beginning of its day

  DateTime AddDays(int days) const;
  DateTime AddMonths(int months) const;  // 31 January + 1 month = the last of February

  // By the device's zone; an unspecified time counts as local.
  DateTime ToUniversal() const;
  DateTime ToLocal() const;

  static DateTime FromUnixSeconds(double seconds);  // universal
  double ToUnixSeconds() const;

  // How the preferences keep a moment: its ticks as a decimal number, without the kind.
  static std::optional<DateTime> FromTicksText(std::string_view text);
  std::string TicksText() const;
};

constexpr bool operator==(DateTime a, DateTime b) { return a.Ticks == b.Ticks; }
constexpr std::strong_ordering operator<=>(DateTime a, DateTime b) { return a.Ticks <=> b.Ticks; }
constexpr TimeSpan operator-(DateTime a, DateTime b) { return TimeSpan(a.Ticks - b.Ticks); }
DateTime operator+(DateTime date, TimeSpan span);
DateTime operator-(DateTime date, TimeSpan span);

inline constexpr DateTime DateTime::Latest{3'155'378'975'999'999'999};
inline constexpr DateTime DateTime::UnixEpoch{621'355'968'000'000'000, ClockKind::Universal};

namespace Detail {
template <>
struct KindOf<DateTime> {
  static constexpr FieldKind value = FieldKind::Date;
};
}  // namespace Detail

}  // namespace Engine
