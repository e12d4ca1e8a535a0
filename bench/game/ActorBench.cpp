#include <benchmark/benchmark.h>

#include "driver/Dojo.h"
#include "engine/core/FrameLoop.h"
#include "engine/device/Memory.h"
#include "game/battle/actors/ActorActions.h"
#include "game/battle/actors/ActorStateMachine.h"
#include "game/battle/motion/CharacterLocomotion.h"
#include "game/battle/skills/ActorSkill.h"
#include "game/battle/status/ActorStatusController.h"
#include "game/foundation/time/TimeScale.h"

namespace Radez::QV {
namespace {

using Roads::Dojo;

// One step of a hero who runs to and fro on a real map, with the pull of gravity that comes with it.
void HeroStep(benchmark::State& state) {
  Roads::Driver driver(HOUSE_ROOT);
  const Dojo dojo(driver, {10});
  Battle::CharacterLocomotion& mover = *Dojo::Hero()->CharacterLocomotion();
  int steps = 0;
  for (auto _ : state) mover.MoveImmediate({0, -0.1f, steps++ / 10 % 2 == 0 ? 0.25f : -0.25f});
}
BENCHMARK(HeroStep)->Unit(benchmark::kMicrosecond)->Iterations(20'000);

// The frames from a finger's move to the one in which the hero has left his place.
void TouchToStep(benchmark::State& state) {
  Roads::Driver driver(HOUSE_ROOT);
  const Dojo dojo(driver, {10});
  const vec2 finger = driver.Reach("360,800");
  driver.Press(finger);
  driver.Frames();
  const vec3 place = Dojo::Hero()->Transform()->Position();
  const Seconds before = driver.Played();
  driver.Move(finger + vec2(120, 0));
  for (auto _ : state) driver.WaitUntil("his step", [&] { return glm::distance(Dojo::Hero()->Transform()->Position(), place) > 0.01f; });
  state.counters["frames"] = std::round((driver.Played() - before) / Roads::Driver::FrameLength);
}
BENCHMARK(TouchToStep)->Iterations(1);

// From the touch to the hit points, with its sparks, sound and number. They are given the time to return to their pools. `median_us` leaves
// out the first ones, for which the pools are still filled, and those in which the system did something else.
void HitJudgedAndApplied(benchmark::State& state) {
  Roads::Driver driver(HOUSE_ROOT);
  Dojo dojo(driver, {10});
  const Ref<Actor> hero = Dojo::Hero(), dummy = dojo.Dummy(2);
  hero->StatusController()->SetIgnoreFever(true);
  constexpr int hitsAtOnce = 8;
  std::vector<double> times;
  // By hand: to pause the benchmark's own clock takes about as long as a hit.
  while (state.KeepRunningBatch(hitsAtOnce)) {
    const Engine::Stopwatch hits;
    for (int hit = 0; hit < hitsAtOnce; ++hit) Dojo::Deal(Dojo::Blow(1), hero, dummy);
    const double seconds = hits.Elapsed().count();
    state.SetIterationTime(seconds);
    times.push_back(1e6 * seconds / hitsAtOnce);
    driver.Frames(40);
  }
  std::ranges::nth_element(times, times.begin() + std::ssize(times) / 2);
  state.counters["median_us"] = times[times.size() / 2];
}
BENCHMARK(HitJudgedAndApplied)->Unit(benchmark::kMicrosecond)->UseManualTime()->Iterations(800);

// A whole frame, without its picture, in which a hero and so many enemies strike as fast as they can. `grown_MB` is the memory that the
// measured frames have added: the least of some seconds, since sparks and numbers come and go.
void FightingActors(benchmark::State& state) {
  Roads::Driver driver(HOUSE_ROOT);
  Dojo dojo(driver, {10});
  const Ref<Actor> hero = Dojo::Hero();
  Dojo::Harden(hero);
  std::vector<Ref<Actor>> enemies;
  for (int count = 0; count < state.range(0); ++count) {
    hero->Transform()->SetEuler({0, 137.5f * static_cast<float>(count), 0});
    enemies.push_back(dojo.Dummy(1.5f + 0.07f * static_cast<float>(count)));
  }
  const auto fight = [&] {
    Battle::ActorActions::OnAttack(hero);
    for (const Ref<Actor>& enemy : enemies)
      if (Dojo::StateOf(enemy) == Dojo::State::Move) Battle::ActorActions::OnActiveSkill(enemy, 1);
    Engine::FrameLoop::Step();
  };
  const auto leastHeap = [&] {
    std::size_t least = std::numeric_limits<std::size_t>::max();
    for (int frame = 0; frame < 450; ++frame) fight(), least = std::min(least, Engine::Device::HeapInUse());
    return static_cast<double>(least) / 1e6;
  };
  for (int frame = 0; frame < 450; ++frame) fight();
  const double before = leastHeap();
  for (auto _ : state) fight();
  state.counters["grown_MB"] = leastHeap() - before;
}
BENCHMARK(FightingActors)->Arg(0)->Arg(33)->Unit(benchmark::kMillisecond)->Iterations(1800);

}  // namespace
}  // namespace Radez::QV
