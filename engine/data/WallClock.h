#pragma once
#include <string>

#include "engine/data/DateTime.h"

namespace Engine {

// What the device knows of time: the date, a count that only runs forwards, and the zone.
struct WallClock {
  static DateTime Now();  // universal
  static Seconds Running();
  static TimeSpan ZoneOffset(DateTime at);  // what local time is ahead of universal time at that moment

  // For tests: the clock stands in a zone like "Asia/Tokyo" and moves by `Advance` alone, until ResetSingles().
  static void SetForTests(DateTime now, const std::string& zone = "UTC");
  static void Advance(Seconds time);
};

}  // namespace Engine
