#include <benchmark/benchmark.h>

#include "bench/engine/RollingMap.h"
#include "engine/core/Single.h"
#include "engine/physics/Body.h"
#include "engine/physics/Physics.h"

namespace Engine {
namespace {

constexpr int actors = 40;

// The rolling map, with actors that stand on it.
std::vector<Ref<Transform>> BuildMap() {
  BuildRollingMap();

  std::vector<Ref<Transform>> standing;
  for (int i = 0; i < actors; ++i) {
    const Ref<SceneObject> actor = NewObject("actor");
    actor->SetLayer(1);
    actor->AddComponent<Body>();
    const Ref<BoxCollider> box = actor->AddComponent<BoxCollider>();
    box->SetCentre({0, 0.8f, 0});
    box->SetSize({0.8f, 1.6f, 0.8f});
    const float x = 45.0f + 1.5f * static_cast<float>(i % 8), z = 45.0f + 1.5f * static_cast<float>(i / 8);
    actor->Transform()->SetPosition({x, HeightAt(x, z), z});
    standing.push_back(actor->Transform());
  }
  return standing;
}

// What the movers of a battle ask in a frame: short sweeps in the direction of the move and downwards, and thin rays.
void AFrameOfMovers(benchmark::State& state) {
  const std::vector<Ref<Transform>> standing = BuildMap();
  int frame = 0, hits = 0;
  Hit hit;
  for (auto _ : state) {
    const float angle = 0.1f * static_cast<float>(++frame);
    const vec3 direction(std::cos(angle), 0, std::sin(angle)), up(0, 1, 0);
    for (const Ref<Transform>& actor : standing) {
      const vec3 feet = actor->Position(), low = feet + up * 0.4f - direction * 0.25f, high = low + up * 0.8f;
      for (int pass = 0; pass < 2; ++pass) {
        hits += Physics::CapsuleCast(low, high, 0.4f, direction, 0.4f, 1, hit, Triggers::Ignore);
        hits += Physics::CapsuleCast(low, high, 0.4f, direction, 0.4f, 2, hit, Triggers::Ignore);
        hits += Physics::CapsuleCast(low + up, high + up, 0.4f, -up, 1.5f, 1, hit, Triggers::Ignore);
      }
      hits += Physics::Raycast(feet + up * 0.3f, direction, 1.5f, 1, hit, Triggers::Ignore);
      hits += Physics::Raycast(feet + up, -up, 1000, 1, hit, Triggers::Ignore);
      hits += Physics::Raycast(feet + up, direction, 1, 3, hit, Triggers::Ignore);
      actor->SetPosition(feet + direction * 0.01f);
    }
  }
  state.counters["hits"] = static_cast<double>(hits) / frame;
  ResetSingles();
}
BENCHMARK(AFrameOfMovers)->Unit(benchmark::kMicrosecond);

void AStepOfThePhysics(benchmark::State& state) {
  const std::vector<Ref<Transform>> standing = BuildMap();
  for (int i = 0; i < 200; ++i) {
    const Ref<BoxCollider> trigger = NewObject("trigger")->AddComponent<BoxCollider>();
    trigger->SetTrigger(true);
    trigger->Transform()->SetPosition({static_cast<float>(i % 20) * 5, 0, static_cast<float>(i / 20) * 10});
  }
  for (auto _ : state) {
    for (const Ref<Transform>& actor : standing) actor->SetPosition(actor->Position() + vec3(0.001f, 0, 0));
    FrameLoop::Step();
  }
  ResetSingles();
}
BENCHMARK(AStepOfThePhysics)->Unit(benchmark::kMicrosecond);

}  // namespace
}  // namespace Engine
