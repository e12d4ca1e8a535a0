#include <benchmark/benchmark.h>

#include "engine/core/Asset.h"
#include "engine/core/Single.h"
#include "engine/navigation/NavAgent.h"
#include "engine/navigation/NavObstacle.h"
#include "engine/navigation/Navigation.h"
#include "engine/physics/Collider.h"
#include "engine/render/Mesh.h"

namespace Engine {
namespace {

// A rolling map of 20,000 triangles with 60 houses on it.
void BuildMap() {
  constexpr int cells = 100;
  std::vector<vec3> vertices;
  std::vector<std::int32_t> triangles;
  for (int x = 0; x <= cells; ++x)
    for (int z = 0; z <= cells; ++z)
      vertices.emplace_back(x, 0.5f * std::sin(static_cast<float>(x) * 0.3f) * std::cos(static_cast<float>(z) * 0.2f), z);
  for (int x = 0; x < cells; ++x)
    for (int z = 0; z < cells; ++z) {
      const int a = x * (cells + 1) + z, b = a + 1, c = a + cells + 1, d = c + 1;
      triangles.insert(triangles.end(), {a, b, d, a, d, c});
    }
  auto set = std::make_shared<AssetSet>();
  const Ref<Mesh> mesh = set->Add(std::make_unique<Mesh>());
  mesh->SetVertices(std::move(vertices));
  mesh->SetTriangles(std::move(triangles));
  const Ref<SceneObject> map = NewObject("map");
  map->Hold(set);
  map->AddComponent<MeshCollider>()->SetMesh(mesh);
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
