#pragma once
#include "game/foundation/time/Times.h"

namespace Radez::QV::TimeManagements {

// A value each time that a game day begins, also for who was away at four in the morning.
inline Observable<Unit> NewDay() {
  return Engine::Interval(1s)
      .Select([](std::int64_t) { return Times::BeginningOfNextDay(); })
      .StartWith(Times::BeginningOfNextDay())
      .DistinctUntilChanged()
      .Skip(1)
      .AsUnit();
}

}  // namespace Radez::QV::TimeManagements
