#pragma once
#include <benchmark/benchmark.h>

#include "engine/core/FrameLoop.h"

namespace Radez::QV::Roads {

// What each frame takes from now on by the wall's clock, from its start to its end: without the automatic player, who thinks between them.
class FrameTimes {
public:
  FrameTimes() { recording = this; }
  ~FrameTimes() { recording = nullptr; }

  void Report(benchmark::State& state) {
    if (times.empty()) return state.SkipWithError("no frame was timed");
    std::ranges::sort(times);
    for (const auto& [name, share] : {std::pair("median_ms", 0.5), {"p95_ms", 0.95}, {"p99_ms", 0.99}, {"longest_ms", 1.0}})
      state.counters[name] = times[static_cast<std::size_t>(share * static_cast<double>(times.size() - 1))];
    state.counters["frames"] = static_cast<double>(times.size());
  }

private:
  static void Begin() {
    if (recording) recording->frame.Restart();
  }
  static void End() {
    if (recording) recording->times.push_back(1000 * recording->frame.Elapsed().count());
  }
  static inline FrameTimes* recording = nullptr;
  static inline const Engine::FrameLoop::Hook first{Engine::Phase::AppEvents, Begin, -1000}, last{Engine::Phase::FrameEnd, End, 1000};

  Engine::Stopwatch frame;
  std::vector<double> times;
};

}  // namespace Radez::QV::Roads
