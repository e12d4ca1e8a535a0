// The home town. Times are the processor's, of all threads together.
#include "FrameTimes.h"
#include "driver/Road.h"
#include "engine/ui/Screen.h"

namespace Radez::QV::Roads {
namespace {

// Every plot is built, and the hero runs round the square. Drawn, it needs a screen.
void FullTownFrame(benchmark::State& state) {
  Driver driver(HOUSE_ROOT);
  Go(driver, "follow common/home\nset UserPlacements.Status 3\nscene HomeScene\nwait HomeTopScreen");
  const std::unique_ptr<Engine::Display> display = state.range(0) ? Engine::MakeWindow() : nullptr;
  if (display) display->Open({.hidden = true});
  Engine::Screen::ShowOn(display.get());
  driver.Frames(5);
  FrameTimes frames;
  for (auto _ : state) Go(driver, "steer 120 0 3");
  frames.Report(state, 95);
  Engine::Screen::ShowOn(nullptr);
}
BENCHMARK(FullTownFrame)->ArgName("drawn")->Arg(0)->Arg(1)->Iterations(1)->Unit(benchmark::kSecond);

}  // namespace
}  // namespace Radez::QV::Roads
