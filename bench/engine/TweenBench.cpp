/*
 * Times whole frames with no tweens, with many endless ones, and with a sequence that is made and
 * completed at once. EmptyFrame is the base against which the others can be read. All reset the
 * singles at the end, so that nothing is left for the next one.
 */
#include <benchmark/benchmark.h>

#include "engine/core/Single.h"
#include "engine/tween/Sequence.h"
#include "engine/tween/TransformTweens.h"

namespace Engine {
namespace {

void EmptyFrame(benchmark::State& state) {
  for (auto _ : state) FrameLoop::Step();
  ResetSingles();
}
BENCHMARK(EmptyFrame)->Unit(benchmark::kMicrosecond);

void ThreeHundredTweens(benchmark::State& state) {
  std::vector<float> values(100);
  // The tweens keep references into values, so it has its full size from the start and must
  // outlive them.
  for (float& value : values) {
    const Ref<Transform> target = NewObject("target")->Transform();
    MoveLocalTo(target, {1, 2, 3}, 1s).Loops(Endless, LoopKind::BackAndForth);
    RotateLocalTo(target, {0, 90, 0}, 1s).Loops(Endless);
    Animate([&value] { return value; }, [&value](float v) { value = v; }, 1, 1s).Loops(Endless).Ease(Ease::OutBack);
  }
  for (auto _ : state) FrameLoop::Step();
  ResetSingles();
}
BENCHMARK(ThreeHundredTweens)->Unit(benchmark::kMicrosecond);

void BeginAndEndASequence(benchmark::State& state) {
  const Ref<Transform> target = NewObject("target")->Transform();
  for (auto _ : state) {
    NewSequence().Append(MoveLocalTo(target, {1, 2, 3}, 1s)).Join(ScaleTo(target, 2, 1s)).Complete();
    FrameLoop::Step();
  }
  ResetSingles();
}
BENCHMARK(BeginAndEndASequence);

}  // namespace
}  // namespace Engine
