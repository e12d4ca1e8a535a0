/*
 * Measures the processor time that enemy minds, their agents and the hero's targeting take in a
 * frame. The parts to be timed are called by hand between two readings of ThreadMicroseconds.
 * Everything else in the frame follows untimed, and the results are given as a median and a 99th
 * percentile.
 */
#include <benchmark/benchmark.h>

#include <ctime>

#include "driver/Dojo.h"
#include "engine/navigation/NavAgent.h"
#include "game/world/ai/AIController.h"
#include "game/world/ai/NavMeshAgentBridge.h"
#include "game/world/targeting/Targeter.h"

namespace Radez::QV {
namespace {

using Roads::Dojo;

// Counts only while this thread runs, so neither waiting nor other threads add to it. 2 s and
// 500,000 ns give 2,000,500.
double ThreadMicroseconds() {
  timespec now;
  clock_gettime(CLOCK_THREAD_CPUTIME_ID, &now);
  return static_cast<double>(now.tv_sec) * 1e6 + static_cast<double>(now.tv_nsec) / 1e3;
}

// Thinking, ways and aiming in one frame of sixty a second, while thirty enemies hunt a hero who runs in a circle. The minds are stepped
// by hand so that they can be timed apart from legs, motions and blows.
void ThirtyMinds(benchmark::State& state) {
  constexpr int enemies = 30, framesBetweenTicks = 30;
  Roads::Driver driver(HOUSE_ROOT);
  Dojo dojo(driver, {10});
  const Ref<Actor> hero = Dojo::Hero();
  Dojo::Harden(hero);
  const vec3 meadow(1, 0, 13);
  hero->Transform()->SetPosition(meadow);
  std::vector<Ref<AI::AIController>> minds;
  for (int count = 0; count < enemies; ++count) {
    // The hero turns 137.5 degrees further before each enemy is asked for, while the number given
    // to Dummy grows from 1.5 to 4.4.
    hero->Transform()->SetEuler({0, 137.5f * static_cast<float>(count), 0});
    const Ref<AI::AIController> mind =
        minds.emplace_back(dojo.Dummy(1.5f + 0.1f * static_cast<float>(count))->GetComponent<AI::AIController>());
    mind->Initialize();
    mind->SwitchGambits(AI::AIController::BattleModeGambitArchiveIndex);
    // Switched off here, since its OnFrame is called by hand below, after the clock has been read.
    mind->GetComponent<AI::NavMeshAgentBridge>()->SetEnabled(false);
  }
  const Ref<AI::AIScheduler> scheduler = AI::AIScheduler::GetScheduler();
  std::vector<Ref<Engine::NavAgent>> agents;
  for (const auto& mind : minds) agents.push_back(mind->GetComponent<Engine::NavAgent>());

  std::vector<double> times;
  for (auto _ : state) {
    // One time is added per round, so their number is also that of the frame.
    const std::size_t frame = times.size();
    hero->Transform()->SetPosition(meadow + Engine::TurnAbout(Engine::Axis::Up, static_cast<float>(frame)) * vec3(3, 0, 0));
    scheduler->SetPaused(false);
    const double start = ThreadMicroseconds();
    // Spreads the ticks over the frames: with thirty minds just one is updated in each. Frame 47
    // starts at 17, and the next step, 47, is past the end.
    for (std::size_t i = frame % framesBetweenTicks; i < minds.size(); i += framesBetweenTicks) minds[i]->UpdateController(0);
    for (const auto& mind : minds) mind->OnFrame();
    for (const auto& agent : agents) benchmark::DoNotOptimize(agent->DesiredVelocity());
    hero->Targeter()->Targeting();
    times.push_back(ThreadMicroseconds() - start);
    state.SetIterationTime(times.back() / 1e6);
    // Paused again before the frame is stepped, and let go only for the calls above.
    scheduler->SetPaused(true);
    for (const auto& mind : minds) mind->GetComponent<AI::NavMeshAgentBridge>()->OnFrame();
    Engine::FrameLoop::Step(Seconds(1.0 / 60));
  }
  // Sorting loses the order of the frames, so it has to wait until the loop is over. Of 3000
  // times, numbers 1500 and 2970 are reported.
  std::ranges::sort(times);
  state.counters["median_us"] = times[times.size() / 2];
  state.counters["p99_us"] = times[times.size() * 99 / 100];
}
BENCHMARK(ThirtyMinds)->Unit(benchmark::kMicrosecond)->UseManualTime()->Iterations(3000);

}  // namespace
}  // namespace Radez::QV
