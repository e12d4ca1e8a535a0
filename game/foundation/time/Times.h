#pragma once
#include "engine/data/DateTime.h"

namespace Radez::QV::TimeManagements {

// The time that the game's rules go by. It is the server's: every answer sets it anew, and from one to the next it runs by itself,
// whatever happens to the device's clock. A game day begins at 04:00 where the player is.
struct Times {
  static constexpr int ResetHour = 4;
  static constexpr int ResetDayOfWeek = 1;  // Monday
  static constexpr int ResetDayOfMonth = 1;

  static void SetServerUnixTime(double seconds);
  static Engine::DateTime UtcNow();
  static Engine::DateTime Now();  // local

  static Engine::DateTime FromUnixTime(double unixTime);
  static double ToUnixTime(Engine::DateTime dateTime);

  static bool IsPast(Engine::DateTime dateTime);
  static bool IsPast(double unixTime);
  // From the first moment on, until just before the second.
  static bool IsBetween(Engine::DateTime from, Engine::DateTime to);
  static bool IsBetween(double from, double to);
  static Engine::TimeSpan Future(Engine::DateTime dateTime);  // negative once it has passed

  // When the game's day, week or month ends; by the local calendar.
  static Engine::DateTime BeginningOfNextDay();
  static Engine::DateTime BeginningOfNextWeek();
  static Engine::DateTime BeginningOfNextMonth();
};

// For rows with a term. A date that is not set leaves that side open.
struct Session {
  static bool IsIn(Engine::DateTime start, Engine::DateTime end);
  static bool IsNew(Engine::DateTime start, Engine::TimeSpan timeSpan);
};

}  // namespace Radez::QV::TimeManagements
