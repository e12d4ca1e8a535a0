#include "engine/data/WallClock.h"

#define USE_OS_TZDB 1  // as the library was built: it reads the zones of the system
#include <date/tz.h>

#include <cassert>
#include <cstdlib>

#include "engine/core/Single.h"
#include "engine/data/Log.h"

namespace Engine {

namespace {

// None when the system has no zones. The variable TZ goes first, as everywhere on Linux; the library does not know it.
const date::time_zone* FindDeviceZone() {
  try {
    if (const char* name = std::getenv("TZ")) {
      if (*name == ':') ++name;
      return date::locate_zone(*name ? name : "UTC");
    }
  } catch (const std::exception& error) { Log::Warn("The variable TZ names no time zone ({}), the system's own is taken", error.what()); }
  try {
    return date::current_zone();
  } catch (const std::exception& error) {
    Log::Warn("There is no time zone ({}), universal time is taken for local time. Is tzdata installed?", error.what());
    return nullptr;
  }
}

struct TestClock {
  DateTime now;
  Seconds running;
  const date::time_zone* zone;
};
std::optional<TestClock> testClock;
// Goes with all that a test has used.
struct BackToDevice {
  ~BackToDevice() { testClock.reset(); }
};

const date::time_zone* Zone() {
  static const date::time_zone* const deviceZone = FindDeviceZone();
  return testClock ? testClock->zone : deviceZone;
}

}  // namespace

DateTime WallClock::Now() {
  if (testClock) return testClock->now;
  return DateTime::UnixEpoch + std::chrono::duration_cast<TimeSpan>(std::chrono::system_clock::now().time_since_epoch());
}

Seconds WallClock::Running() {
  if (testClock) return testClock->running;
  timespec sinceBoot{};
  clock_gettime(CLOCK_BOOTTIME, &sinceBoot);  // the steady clock stands still while the machine sleeps
  return std::chrono::seconds(sinceBoot.tv_sec) + std::chrono::nanoseconds(sinceBoot.tv_nsec);
}

TimeSpan WallClock::ZoneOffset(DateTime at) {
  const date::time_zone* zone = Zone();
  if (!zone) return {};
  const TimeSpan sinceEpoch = at - DateTime::UnixEpoch;
  if (at.Kind == ClockKind::Universal) return zone->get_info(date::sys_time<TimeSpan>(sinceEpoch)).offset;
  // Once a year an hour is skipped, and one comes twice: the earliest moment is taken.
  return sinceEpoch - zone->to_sys(date::local_time<TimeSpan>(sinceEpoch), date::choose::earliest).time_since_epoch();
}

void WallClock::SetForTests(DateTime now, const std::string& zone) {
  Single<BackToDevice>();
  testClock = {{}, testClock ? testClock->running : Seconds(0), date::locate_zone(zone)};
  testClock->now = now.ToUniversal();
}

void WallClock::Advance(Seconds time) {
  assert(testClock && "only the clock of a test is moved by hand");
  testClock->now = testClock->now + ToTimeSpan(time);
  testClock->running += time;
}

}  // namespace Engine
