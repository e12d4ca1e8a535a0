#include <benchmark/benchmark.h>

#include "engine/animation/Animator.h"
#include "engine/core/NameId.h"
#include "engine/core/Transform.h"

namespace Engine {
namespace {

constexpr int figures = 40, bones = 60;

// Swings every bone about, each channel with a turn and a move.
Ref<AnimationClip> Dance(AssetSet& set, const std::vector<std::string>& paths, const char* name) {
  const Ref<AnimationClip> clip = set.Add(std::make_unique<AnimationClip>());
  clip->SetName(name);
  clip->SetLength(1);
  clip->SetLoops(true);
  for (const std::string& path : paths)
    for (const AnimatedValue value : {AnimatedValue::Position, AnimatedValue::Rotation}) {
      AnimationChannel channel;
      channel.path = path;
      channel.value = value;
      Curve curve;
      curve.keys.resize(4);
      for (int key = 0; key < 4; ++key) {
        curve.keys[key].time = static_cast<float>(key) / 3;
        curve.keys[key].value = key == 1 ? 0.3f : 0;
      }
      channel.curves = {curve, curve, curve};
      clip->Channels().push_back(channel);
    }
  return clip;
}

void Animators(benchmark::State& state) {
  auto set = std::make_shared<AssetSet>();
  std::vector<std::string> paths;
  for (int bone = 0; bone < bones; ++bone) paths.push_back("bone" + std::to_string(bone));
  const Ref<AnimatorController> controller = set->Add(std::make_unique<AnimatorController>());
  AnimatorLayer layer;
  for (const char* name : {"Idle", "Run"}) {
    AnimatorState added;
    added.name = name;
    added.clip = Dance(*set, paths, name);
    layer.states.push_back(added);
  }
  controller->Layers() = {layer};

  std::vector<Ref<Animator>> animators;
  for (int figure = 0; figure < figures; ++figure) {
    const Ref<SceneObject> object = NewObject("figure");
    for (const std::string& path : paths) NewObject(path, object->Transform());
    object->Hold(set);
    animators.push_back(object->AddComponent<Animator>());
    animators.back()->SetController(controller);
  }
  for (auto _ : state)
    for (const Ref<Animator>& animator : animators) animator->Update(1.f / 60);
  for (const Ref<Animator>& animator : animators) Destroy(animator);
}
BENCHMARK(Animators)->Unit(benchmark::kMicrosecond);

}  // namespace
}  // namespace Engine
