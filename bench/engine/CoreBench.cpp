#include <benchmark/benchmark.h>

#include "engine/core/Asset.h"
#include "engine/core/Single.h"
#include "engine/core/Transform.h"
#include "engine/reactive/Routine.h"

namespace Engine {
namespace {

void PublishToTen(benchmark::State& state) {
  Subject<int> subject;
  int sum = 0;
  for (int i = 0; i < 10; ++i) subject.Subscribe([&sum](int value) { sum += value; });
  for (auto _ : state) subject.OnNext(1);
  benchmark::DoNotOptimize(sum);
}
BENCHMARK(PublishToTen);

void SubscribeAndDispose(benchmark::State& state) {
  Subject<int> subject;
  int sum = 0;
  for (auto _ : state) subject.Where([](int value) { return value > 0; }).Subscribe([&sum](int value) { sum += value; }).Dispose();
}
BENCHMARK(SubscribeAndDispose);

void TenThousandPerFrame(benchmark::State& state) {
  int count = 0;
  Subscriptions bag;
  for (int i = 0; i < 10'000; ++i) EveryFrame().Subscribe([&count] { ++count; }).AddTo(bag);
  for (auto _ : state) FrameLoop::Step();
  bag.Clear();
  ResetSingles();
}
BENCHMARK(TenThousandPerFrame)->Unit(benchmark::kMicrosecond);

class Mover : public Component {
  FIELDS(Mover, (float, speed, 1))
public:
  void OnFrame() override { Transform()->SetLocalPosition(Transform()->LocalPosition() + vec3(0, 0, speed * Clock::FrameTime())); }
};
REGISTER(Mover)

// 2,000 objects of which one in ten moves by itself, and 100 timers.
void AnOrdinaryFrame(benchmark::State& state) {
  const Ref<SceneObject> root = NewObject("root");
  for (int i = 0; i < 2'000; ++i) {
    const Ref<SceneObject> object = NewObject("object", root->Transform());
    if (i % 10 == 0) object->AddComponent<Mover>();
  }
  for (int i = 0; i < 100; ++i) Interval(100ms).Subscribe([] {});
  for (auto _ : state) FrameLoop::Step();
  ResetSingles();
}
BENCHMARK(AnOrdinaryFrame)->Unit(benchmark::kMicrosecond);

void InstantiateFiftyObjects(benchmark::State& state) {
  auto set = std::make_shared<AssetSet>();
  auto* root = new SceneObject("template");
  for (int i = 1; i < 50; ++i) {
    auto* child = new SceneObject("child");
    child->AddComponent<Mover>();
    child->Transform()->SetParent(root->Transform(), false);
  }
  set->AddTemplate(*root);
  for (auto _ : state) {
    Destroy(Instantiate(Ref<SceneObject>(root)));
    state.PauseTiming();
    FrameLoop::Steps(2);
    state.ResumeTiming();
  }
  ResetSingles();
}
BENCHMARK(InstantiateFiftyObjects)->Unit(benchmark::kMicrosecond);

}  // namespace
}  // namespace Engine
