// Whole battles, played by the automatic player. Times are the processor's, of all threads together, so that a busy machine changes little:
// the software renderer shares a drawn frame's among the cores.
#include <benchmark/benchmark.h>
#include <malloc.h>

#include "FrameTimes.h"
#include "driver/Fighter.h"
#include "driver/Road.h"
#include "engine/ui/Screen.h"
#include "game/battle/runtime/BattleManager.h"
#include "game/data/account/UserOptionParameter.h"
#include "game/foundation/events/Battle.h"

namespace Radez::QV::Battle {
namespace {

using Roads::FrameTimes;
using Roads::ProcessorMilliseconds;

const std::string fullestQuest = "120210201";

// A player who is strong enough for every quest.
void Prepare(Roads::Driver& driver) { Roads::Go(driver, "follow common/home\nset UserHeroes.Level 30\nset UserParams.Stamina 900"); }

void BattleFrame(benchmark::State& state) {
  Roads::Driver driver(HOUSE_ROOT);
  Prepare(driver);
  Roads::Go(driver, "quest " + fullestQuest + "\nwait BattleStartEffect");
  FrameTimes frames;
  for (auto _ : state) Roads::Fighter(driver).Play(3min);
  frames.Report(state, 99);
}
BENCHMARK(BattleFrame)->Iterations(1)->Unit(benchmark::kSecond);

// Needs a screen.
void BattleFrameDrawnOnLow(benchmark::State& state) {
  Roads::Driver driver(HOUSE_ROOT);
  Prepare(driver);
  QV::UI::UserOptionParameter::Instance().GraphicQualityType.Set(GraphicQuality::Low);
  Roads::Go(driver, "quest " + fullestQuest + "\nwait BattleStartEffect");
  const std::unique_ptr<Engine::Display> display = Engine::MakeWindow();
  display->Open({.hidden = true});
  Engine::Screen::ShowOn(display.get());
  driver.Frames(5);
  FrameTimes frames;
  for (auto _ : state) Roads::Fighter(driver).Play(12s);
  frames.Report(state, 95);
  Engine::Screen::ShowOn(nullptr);
}
BENCHMARK(BattleFrameDrawnOnLow)->Iterations(1)->Unit(benchmark::kSecond);

// From the server's answer to the start sequence, with nothing on the device yet. A frame lasts its thirtieth of a second, or its work.
void BattleLoading(benchmark::State& state) {
  Roads::Driver driver(HOUSE_ROOT);
  Prepare(driver);
  Roads::Go(driver, "quest " + fullestQuest);
  double waited = 0, longest = 0;
  for (auto _ : state)
    while (!Roads::Sight::Shows("BattleStartEffect")) {
      const double before = ProcessorMilliseconds();
      driver.Frames();
      const double work = ProcessorMilliseconds() - before;
      waited += std::max(work, 1000 * Roads::Driver::FrameLength.count());
      longest = std::max(longest, work);
    }
  state.counters["wait_ms"] = waited;
  state.counters["longest_ms"] = longest;
}
BENCHMARK(BattleLoading)->Iterations(1)->Unit(benchmark::kMillisecond);

void FiftyBattles(benchmark::State& state) {
  Roads::Driver driver(HOUSE_ROOT);
  Prepare(driver);
  for (auto _ : state)
    for (int battle = 1; battle <= 50; ++battle) {
      Roads::Go(driver, "quest " + fullestQuest + "\nwait Playing");
      Roads::Fighter(driver).Play(15s);
      Roads::Go(driver, "scene HomeScene\nwait HomeTopScreen");
      if (battle == 5 || battle == 25 || battle == 50)
        state.counters[Engine::Format("MB_after_{0}", battle)] = static_cast<double>(mallinfo2().uordblks) / 1e6;
    }
}
BENCHMARK(FiftyBattles)->Iterations(1)->Unit(benchmark::kSecond);

}  // namespace
}  // namespace Radez::QV::Battle
