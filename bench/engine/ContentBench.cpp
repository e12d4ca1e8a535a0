// What it costs to open a screen of some hundred objects.
#include <benchmark/benchmark.h>

#include "engine/core/Scenes.h"
#include "engine/core/Transform.h"
#include "engine/data/Content.h"

namespace Engine {
namespace {

class Widget : public Component {
  FIELDS(Widget, (std::string, text), (float, size), (Ref<Widget>, label), (Ref<SceneObject>, icon))
};
REGISTER(Widget)

// 100 rows of four objects each, one of them a copy of a template with two more.
std::string Rows() {
  std::string yaml = "- name: Top\n  components:\n    - Widget: {text: Words/Home, label: none, icon: none}\n  children:\n";
  for (int row = 0; row < 100; ++row)
    yaml += "    - name: row" + std::to_string(row) +
            "\n      position: [1, 2, 3]\n      components:\n        - Widget: {text: Words/Home, size: 30}\n      children:\n"
            "        - {name: label, components: [{Widget: {text: Words/Row, size: 24, label: none, icon: none}}]}\n"
            "        - {name: icon, scale: 0.5}\n"
            "        - template: ui/Button\n          name: startButton\n          set: {label/Widget.text: Words/Start}\n";
  return yaml;
}

void OpenScene(benchmark::State& state) {
  const bool isFirstTime = state.range(0);
  const Path folder = std::filesystem::temp_directory_path() / RandomName();
  WriteFile(folder / "scenes/Bench.yaml", Rows());
  WriteFile(folder / "templates/ui/Button.yaml",
            "name: Button\ncomponents: [Widget]\nchildren:\n  - {name: label, components: [{Widget: {label: none, icon: none}}]}\n  - "
            "name: icon\n");
  Content::Open({folder});
  for (auto _ : state) {
    if (isFirstTime) Content::Open({folder});
    Scenes::Load("Bench");
    FrameLoop::Step();
    state.PauseTiming();
    if (!Scenes::Find("Bench").IsLoaded()) state.SkipWithError("the scene did not open");
    Scenes::Unload("Bench");
    FrameLoop::Steps(3);
    state.ResumeTiming();
  }
  DeleteTree(folder);
}
BENCHMARK(OpenScene)->ArgName("first")->Arg(1)->Arg(0)->Unit(benchmark::kMillisecond);

}  // namespace
}  // namespace Engine
