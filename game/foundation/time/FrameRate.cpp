/*
 * Turns the lengths of frames into rates, one a frame or a mean for each window, and takes the
 * engine's speed out of a frame's length.
 */
#include "game/foundation/time/FrameRate.h"

#include <numeric>

#include "engine/core/Clock.h"

namespace Radez::QV::TimeManagements {

using Engine::Clock;

namespace {

Observable<float> EachFrame() {
  // A frame that took no real time is dropped before the division.
  return Engine::EveryFrame().Where([] { return Clock::RealFrameTime() > 0; }).Select([] { return 1 / Clock::RealFrameTime(); });
}

}  // namespace

Observable<float> FrameRate::OnFrameRateChangedAsObservable() { return EachFrame().DistinctUntilChanged(); }

Observable<float> FrameRate::OnFrameRateAverageChangedAsObservable() const {
  return EachFrame()
      .Buffer(timeSpan)
      .Where([](const std::vector<float>& rates) { return !rates.empty(); })
      .Select([](const std::vector<float>& rates) {
        // Each frame weighs the same, however long it took: rates of 100 and 50 give 75.
        return std::accumulate(rates.begin(), rates.end(), 0.0f) / static_cast<float>(rates.size());
      })
      .DistinctUntilChanged();
}

// FrameTime() has the scale in it: 0.01 s at half speed is 0.02 s here.
float DeltaTime::Unscaled() { return Clock::FrameScale() > 0 ? Clock::FrameTime() / Clock::FrameScale() : 0; }

}  // namespace Radez::QV::TimeManagements
