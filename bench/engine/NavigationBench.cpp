#include <benchmark/benchmark.h>

#include "bench/engine/RollingMap.h"
#include "engine/core/Single.h"
#include "engine/navigation/NavAgent.h"
#include "engine/navigation/NavObstacle.h"
#include "engine/navigation/Navigation.h"
#include "engine/physics/Collider.h"

namespace Engine {
namespace {

// The rolling map with 60 houses on it.
void BuildMap() {
  BuildRollingMap();
  for (int i = 0; i < 60; ++i) {
    const Ref<SceneObject> house = NewObject("house");
    house->SetLayer(1);
    house->AddComponent<BoxCollider>()->SetSize({6, 10, 6});
    house->Transform()->SetPosition({static_cast<float>(i * 37 % 100), 0, static_cast<float>(i * 61 % 100)});
  }
}

void BakeAMap(benchmark::State& state) {
  BuildMap();
  for (auto _ : state) Navigation::Bake(1, 2);
  ResetSingles();
}
BENCHMARK(BakeAMap)->Unit(benchmark::kMillisecond);

// 40 agents walk about; each gets a new destination once a second, and every third frame one of them becomes an obstacle or leaves off.
void AFrameOfAgents(benchmark::State& state) {
  BuildMap();
  Navigation::Bake(1, 2);
  std::vector<Ref<NavAgent>> agents;
  std::vector<Ref<NavObstacle>> obstacles;
  for (int i = 0; i < 40; ++i) {
    const Ref<SceneObject> actor = NewObject("actor");
    actor->Transform()->SetPosition({static_cast<float>(i * 23 % 97), 0, static_cast<float>(i * 41 % 97)});
    agents.push_back(actor->AddComponent<NavAgent>());
    obstacles.push_back(NewObject("obstacle")->AddComponent<NavObstacle>());
    obstacles.back()->SetCarveOnlyStationary(false);
    obstacles.back()->Transform()->SetPosition({static_cast<float>(i * 29 % 97), 0, static_cast<float>(i * 43 % 97)});
  }
  int frame = 0;
  for (auto _ : state) {
    ++frame;
    if (frame % 3 == 0) {
      const Ref<NavObstacle>& obstacle = obstacles[static_cast<std::size_t>(frame / 3 % 40)];
      obstacle->SetEnabled(!obstacle->Enabled());
    }
    FrameLoop::Step();
    for (int i = 0; i < 40; ++i) {
      const Ref<NavAgent>& agent = agents[static_cast<std::size_t>(i)];
      if ((frame + i) % 30 == 0) agent->SetDestination({static_cast<float>(frame * 7 % 97), 0, static_cast<float>((frame + i) * 13 % 97)});
      const vec3 next = agent->NextPosition() + agent->DesiredVelocity() * Clock::FrameTime();
      agent->Transform()->SetPosition(next);
      agent->SetNextPosition(next);
    }
  }
  ResetSingles();
}
BENCHMARK(AFrameOfAgents)->Unit(benchmark::kMicrosecond);

}  // namespace
}  // namespace Engine
