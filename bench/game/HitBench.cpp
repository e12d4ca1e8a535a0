#include <benchmark/benchmark.h>

#include "engine/core/Single.h"
#include "tests/game/mechanics/Sparring.h"

namespace Radez::QV::Battle {
namespace {

// A buffed hero's hit on one of thirty enemies: judged, sent through the room and applied. Every sixty-fourth brings a frame, untimed.
void JudgeAndApplyHit(benchmark::State& state) {
  {
    const Sparring ring;
    const Ref<Actor> hero = Sparring::Hero();
    Sparring::Give(hero, Sparring::Percent(StatusModifierType::DamageIncreases, 20, 1e9f));
    std::vector<Ref<Actor>> enemies(30);
    for (Ref<Actor>& enemy : enemies) enemy = Sparring::Enemy();
    const ActorControllers::Hit hit = Sparring::HitOf(hero, Sparring::Blow(0.25f, 1));

    std::size_t hits = 0;
    for (auto _ : state) {
      const Ref<Actor>& enemy = enemies[++hits % enemies.size()];
      ActorControllers::HitResult result = hit.ResultOn(enemy);
      enemy->StatusController()->OnHit(result);
      enemy->Status()->Revive();
      if (hits % 64 == 0) {
        state.PauseTiming();
        Engine::FrameLoop::Step();
        state.ResumeTiming();
      }
    }
  }
  Engine::ResetSingles();
}
BENCHMARK(JudgeAndApplyHit);

}  // namespace
}  // namespace Radez::QV::Battle
