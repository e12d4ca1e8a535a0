// What it costs to open a screen of some hundred objects.
#include <benchmark/benchmark.h>

#include "engine/core/Scenes.h"
#include "engine/core/Transform.h"
#include "engine/data/content/Content.h"

namespace Engine {
namespace {

// 100 rows of a list: a card, two texts, an icon, and a button that is a copy of a template.
std::string Rows() {
  std::string yaml = "- name: Top\n  components: [Canvas, Raycaster]\n  children:\n";
  for (int row = 0; row < 100; ++row)
    yaml += "    - name: row" + std::to_string(row) +
            "\n      rect: {top: 0, height: 96}\n      components:\n        - Image: {color: 352a63}\n      children:\n"
            "        - {name: label, rect: {left: 100, top: 8, size: [400, 40]}, components: [{Label: {text: Words/Row, fontSize: 30}}]}\n"
            "        - {name: amount, rect: {left: 100, top: 50, size: [400, 40]}, components: [{Label: {text: x 99, fontSize: 24}}]}\n"
            "        - {name: icon, rect: {left: 8, size: 80}, components: [Image]}\n"
            "        - template: ui/Button\n          name: startButton\n          rect: {right: 8}\n          set: {Label.text: "
            "Words/Start}\n";
  return yaml;
}

void OpenScene(benchmark::State& state) {
  const bool isFirstTime = state.range(0);
  const Path folder = std::filesystem::temp_directory_path() / RandomName();
  WriteFile(folder / "scenes/Bench.yaml", Rows());
  WriteFile(
      folder / "templates/ui/Button.yaml",
      "name: Button\nrect: {size: [160, 80]}\ncomponents: [Image, Button]\nchildren: [{name: label, components: [Label]}, {name: icon}]");
  Content::Open({folder});
  for (auto _ : state) {
    if (isFirstTime) Content::Open({folder});
    Scenes::Load("Bench");
    FrameLoop::Step();
    state.PauseTiming();
    if (!Scenes::Find("Bench").IsLoaded()) std::abort();
    Scenes::Unload("Bench");
    FrameLoop::Steps(3);
    state.ResumeTiming();
  }
  DeleteTree(folder);
}
BENCHMARK(OpenScene)->ArgName("first")->Arg(1)->Arg(0)->Unit(benchmark::kMillisecond);

}  // namespace
}  // namespace Engine
