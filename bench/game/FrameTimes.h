#pragma once
#include <benchmark/benchmark.h>

#include <ctime>

#include "engine/core/FrameLoop.h"
#include "engine/data/Text.h"

namespace Radez::QV::Roads {

// Of all threads together.
inline double ProcessorMilliseconds() { return 1000.0 * static_cast<double>(std::clock()) / CLOCKS_PER_SEC; }

// What each frame takes from now on, from its start to its end: without the automatic player, who thinks between them.
class FrameTimes {
public:
  FrameTimes() { recording = this; }
  ~FrameTimes() { recording = nullptr; }

  void Report(benchmark::State& state, double percentile) {
    std::ranges::sort(times);
    const auto at = [this](double share) { return times[static_cast<std::size_t>(share * static_cast<double>(times.size() - 1))]; };
    state.counters["median_ms"] = at(0.5);
    state.counters[Engine::Format("p{0}_ms", percentile)] = at(percentile / 100);
    state.counters["longest_ms"] = at(1);
  }

private:
  static void Begin() {
    if (recording) recording->begunAt = ProcessorMilliseconds();
  }
  static void End() {
    if (recording) recording->times.push_back(ProcessorMilliseconds() - recording->begunAt);
  }
  static inline FrameTimes* recording = nullptr;
  static inline const Engine::FrameLoop::Hook first{Engine::Phase::AppEvents, Begin, -1000}, last{Engine::Phase::FrameEnd, End, 1000};

  double begunAt = 0;
  std::vector<double> times;
};

}  // namespace Radez::QV::Roads
