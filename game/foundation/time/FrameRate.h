#pragma once
#include "game/foundation/EngineNames.h"

namespace Radez::QV::TimeManagements {

// Frames a second, as they are and on average.
class FrameRate {
public:
  static Observable<float> OnFrameRateChangedAsObservable();

  explicit FrameRate(Seconds timeSpan) : timeSpan(timeSpan) {}
  Observable<float> OnFrameRateAverageChangedAsObservable() const;  // one a window of that span, when it differs

private:
  Seconds timeSpan;
};

struct DeltaTime {
  // The frame as long as it would be at the engine's normal speed; 0 while that stands still. Drives the virtual-time schedulers.
  static float Unscaled();
};

}  // namespace Radez::QV::TimeManagements
