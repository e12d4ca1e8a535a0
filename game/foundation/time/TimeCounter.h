#pragma once
#include "engine/data/DateTime.h"
#include "game/foundation/EngineNames.h"

namespace Radez::QV::TimeManagements {

// Ticks once a second for every countdown that the player sees, and says how long something still takes.
class TimeCounter {
public:
  enum class TextType {
    Time,      // "2:30"
    Remining,  // "2:30 left"
  };

  static TimeCounter& Instance();
  Observable<Unit> TimeCountAsObservable() const { return onTimeCountSubject; }

  // In the coarsest unit that there is, with the next below it.
  std::string GetTimeText(Engine::DateTime endedAt, TextType textType) const;
  std::string GetTimeText(Engine::TimeSpan remainingTime, TextType textType) const;

  static std::string Second(TextType textType, int seconds);
  static std::string DayHour(TextType textType, Engine::TimeSpan time);
  static std::string HourMinute(TextType textType, Engine::TimeSpan time);
  static std::string MinuteSecond(TextType textType, Engine::TimeSpan time);

  TimeCounter();

private:
  Subject<Unit> onTimeCountSubject;
  Subscriptions subscriptions;
};

}  // namespace Radez::QV::TimeManagements
