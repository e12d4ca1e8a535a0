// Stories on their stages. Times are the processor's, of all threads together.
#include "FrameTimes.h"
#include "driver/Road.h"
#include "engine/ui/Screen.h"

namespace Radez::QV::Roads {
namespace {

// Two heroes and a giant in the woods, who talk on by themselves. Drawn, it needs a screen.
void StoryFrame(benchmark::State& state) {
  Driver driver(HOUSE_ROOT);
  Go(driver, "follow common/home\nstory 1003\ntap autoModeButton");
  const std::unique_ptr<Engine::Display> display = state.range(0) ? Engine::MakeWindow() : nullptr;
  if (display) display->Open({.hidden = true});
  Engine::Screen::ShowOn(display.get());
  driver.Frames(5);
  FrameTimes frames;
  for (auto _ : state) driver.Pass(10s);
  frames.Report(state, 95);
  Engine::Screen::ShowOn(nullptr);
}
BENCHMARK(StoryFrame)->ArgName("drawn")->Arg(0)->Arg(1)->Iterations(1)->Unit(benchmark::kSecond);

}  // namespace
}  // namespace Radez::QV::Roads
