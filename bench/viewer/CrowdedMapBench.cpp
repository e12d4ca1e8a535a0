// The fullest picture that a battle should come to: a large map with 4 heroes, 30 enemies and 20 effects, at 720 x 1280.
// GALLIUM_NOOP=1 leaves out the software rasteriser, and so shows our own part.
#include <benchmark/benchmark.h>

#include "engine/core/Scenes.h"
#include "engine/core/Single.h"
#include "engine/data/content/Content.h"
#include "engine/render/Camera.h"
#include "engine/render/Display.h"
#include "engine/render/ParticleSystem.h"
#include "engine/ui/Screen.h"
#include "game/foundation/EngineNames.h"
#include "tests/support/TemporaryFolders.h"
#include "tools/viewer/Shelf.h"

namespace Radez::QV::Viewer {
namespace {

void CrowdedMap(benchmark::State& state) {
  const Engine::TemporaryFolders folders;
  const Engine::Path house = HOUSE_ROOT;
  Engine::Content::Open({house / "content", house / "build/content"});
  {
    // The inner block ends the window, the shelf and the references to objects before ResetSingles
    // is called.
    const auto window = Engine::MakeWindow();
    window->Open({.samples = static_cast<int>(state.range(0)), .hidden = true});
    Shelf shelf(house / "build/content");
    shelf.LoadScene(shelf.Matching("map_0001_0001_01_01.scene").front());
    const auto camera = Engine::NewObject("Camera")->AddComponent<Engine::Camera>();
    const vec3 middle(0, 0, 20);
    camera->SetFieldOfView(45);
    camera->Transform()->SetEuler({38, 0, 0});
    // Stepping back 17 along the view keeps the middle in the centre of the picture. The angles
    // must be set before, as Forward depends on them.
    camera->Transform()->SetPosition(middle - camera->Transform()->Forward() * 17.0f);

    int placed = 0;
    const auto place = [&](const std::string& pattern, std::size_t count) {
      const std::vector<std::string> names = shelf.Matching(pattern);
      std::vector<Ref<SceneObject>> made;
      // placed runs on through all three groups, which fill one grid of 5 by 7 together. Item 12
      // stands right in the middle; item 35 shares the place of item 0.
      for (std::size_t i = 0; i < count; ++i, ++placed) {
        // Steps of three through the names give neighbours different looks. The pattern must match
        // something, or the remainder is by zero.
        made.push_back(Engine::Instantiate(shelf.Load(names[i * 3 % names.size()]).As<SceneObject>()));
        made.back()->Transform()->SetPosition(middle + vec3(placed % 5 - 2, 0, placed / 5 % 7 - 2) * 1.7f);
      }
      return made;
    };
    place("/ch_*.quelm", 4);
    place("/en_00[1-4]*.quelm", 30);
    const auto effects = place("/ef_[bprs][ulil][rlna]*.quelm", 20);  // bursts, pillars, rings, slashes

    Engine::Screen::ShowOn(window.get());
    std::size_t frame = 0;
    const auto step = [&] {
      // One effect restarts in each frame, so each of the 20 plays anew every 20 frames, or two
      // thirds of a second.
      effects[frame++ % effects.size()]->GetComponentInChildren<Engine::ParticleSystem>()->Play();
      Engine::FrameLoop::Step(Seconds(1.0f / 30));
    };
    // Starts every effect once before the clock runs.
    for (int i = 0; i < 20; ++i) step();
    for (auto _ : state) step();
    state.counters["items"] = static_cast<double>(Engine::Single<Engine::Picture>().items.size());
    // The screen must let go of the window before the block destroys it.
    Engine::Screen::ShowOn(nullptr);
  }
  Engine::ResetSingles();
}
BENCHMARK(CrowdedMap)
    ->ArgName("samples")
    ->Arg(4)
    ->Arg(0)
    ->Iterations(100)
    ->MeasureProcessCPUTime()
    ->UseRealTime()
    ->Unit(benchmark::kMillisecond);

}  // namespace
}  // namespace Radez::QV::Viewer
