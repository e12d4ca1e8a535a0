// Whole battles on the fullest map, played by the automatic player.
#include <benchmark/benchmark.h>

#include "FrameTimes.h"
#include "driver/Fighter.h"
#include "driver/Road.h"
#include "engine/device/Memory.h"
#include "game/app/bundles/AssetBundleManager.h"
#include "game/data/account/Tips.h"
#include "game/data/account/UserOptionParameter.h"

namespace Radez::QV::Roads {
namespace {

const std::string fullestQuest = "quest 120210201\n";

// A player who is strong enough for it.
void Prepare(Driver& driver) { Go(driver, "follow common/home\nparty 40\nset UserParams.Stamina 900"); }

void WholeBattle(benchmark::State& state, Driver::Watching watching) {
  Driver driver(HOUSE_ROOT);
  Prepare(driver);
  UI::UserOptionParameter::Instance().GraphicQualityType.Set(GraphicQuality::Low);
  driver.Watch(watching);
  Go(driver, fullestQuest + "wait BattleStartEffect");
  FrameTimes frames;
  for (auto _ : state)
    if (Fighter(driver).Play(3min) != Fighter::Outcome::Won) state.SkipWithError("the battle was not won");
  frames.Report(state);
}
BENCHMARK_CAPTURE(WholeBattle, unseen, Driver::Watching::Not)->Iterations(1)->Unit(benchmark::kSecond);
BENCHMARK_CAPTURE(WholeBattle, drawn, Driver::Watching::FrameByFrame)->Iterations(1)->Unit(benchmark::kSecond);

// From the server's answer to the start sequence, with nothing on the device yet.
void BattleLoading(benchmark::State& state) {
  Driver driver(HOUSE_ROOT);
  Prepare(driver);
  driver.Watch(Driver::Watching::InRealTime);
  Go(driver, fullestQuest);
  FrameTimes frames;
  for (auto _ : state) driver.WaitFor("BattleStartEffect");
  frames.Report(state);
}
BENCHMARK(BattleLoading)->Iterations(1)->Unit(benchmark::kSecond);

// Each is won, and left by way of its result. Now and then some megabytes are still held in the home afterwards, so one look would tell
// little: the least heap of the last five is held against that of the first five.
void FiftyBattles(benchmark::State& state) {
  Driver driver(HOUSE_ROOT);
  Prepare(driver);
  std::vector<double> megabytes;
  for (auto _ : state) {
    Go(driver, "set UserParams.Stamina 900\n" + fullestQuest);
    if (Fighter(driver).Play(3min) != Fighter::Outcome::Won) return state.SkipWithError("a battle was not won");
    Go(driver, "follow common/result\nscene HomeScene\nwait HomeTopScreen");
    // Pictures of tips stay for a while, and are of different sizes.
    for (const auto& tip : Models::Tips::All())
      AssetManagements::AssetBundleManager::Instance().MemoryCache().RemoveCache(tip->TextureAssetBundleName());
    megabytes.push_back(static_cast<double>(Engine::Device::HeapInUse()) / 1e6);
  }
  const auto floor = [&](std::size_t from) { return std::ranges::min(std::span(megabytes).subspan(from, 5)); };
  state.counters["heap_MB"] = floor(0);
  state.counters["grown_MB"] = floor(45) - floor(0);
  state.counters["grown_late_MB"] = floor(45) - floor(25);
}
BENCHMARK(FiftyBattles)->Iterations(50)->Unit(benchmark::kSecond);

}  // namespace
}  // namespace Radez::QV::Roads
