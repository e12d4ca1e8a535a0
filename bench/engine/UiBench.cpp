/*
 * Times the writing of canvases into a Picture, and the search for what lies under a point. Most
 * runs share FullScreen, which builds the scene before the clock starts and resets the singles
 * when it goes. OpenAPopup builds its own objects and resets by hand.
 */
#include <benchmark/benchmark.h>

#include "engine/core/Single.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Hits.h"
#include "engine/ui/Label.h"
#include "engine/ui/RectTransform.h"
#include "engine/ui/quads/CanvasPicture.h"

namespace Engine {
namespace {

// 500 cells, each with three pictures and a text of three letters: 3,000 quads.
struct FullScreen {
  Ref<Canvas> canvas = NewObject("canvas")->AddComponent<Canvas>();
  std::vector<Ref<Label>> labels;
  Picture picture;

  FullScreen() {
    canvas->AddComponent<Raycaster>();
    for (int i = 0; i < 500; ++i) {
      const Ref<SceneObject> cell = NewObject("cell", Ref<Transform>(canvas->Transform()));
      // Ten columns, 60 apart, and fifty rows, 20 apart. Both divisions are of whole numbers: i =
      // 27 gives column 7 and row 2, so (120, -460).
      RectTransform::Of(cell)->SetAnchoredPosition(vec2(i % 10 * 60 - 300, i / 10 * 20 - 500));
      cell->AddComponent<Image>();
      for (int k = 0; k < 2; ++k) NewObject("picture", Ref<Transform>(cell->Transform()))->AddComponent<Image>();
      labels.push_back(NewObject("label", Ref<Transform>(cell->Transform()))->AddComponent<Label>());
      labels.back()->SetText("Lv9");
    }
  }
  ~FullScreen() {
    labels.clear();
    ResetSingles();
  }
  void Draw() {
    // The picture is used again by the next Draw, so what the last one wrote has to go first.
    picture.Clear();
    WriteCanvases(picture);
  }
};

void CanvasAtRest(benchmark::State& state) {
  FullScreen screen;
  for (auto _ : state) screen.Draw();
  // Four vertices make a quad. The count is that of the last Draw.
  state.counters["quads"] = static_cast<double>(screen.picture.canvas.vertices.size() / 4);
}
BENCHMARK(CanvasAtRest)->Unit(benchmark::kMicrosecond);

void CanvasScrolling(benchmark::State& state) {
  FullScreen screen;
  float y = 0;
  for (auto _ : state) {
    for (Transform* cell : screen.canvas->Transform()->Children()) cell->SetLocalPosition(cell->LocalPosition() + vec3(0, y = -y, 0));
    screen.Draw();
  }
}
BENCHMARK(CanvasScrolling)->Unit(benchmark::kMicrosecond);

void CanvasWithANewObject(benchmark::State& state) {
  FullScreen screen;
  for (auto _ : state) {
    // The eighth label is switched over before each Draw, so no two draws in a row see the same
    // set of active objects.
    screen.labels[7]->Host()->SetActive(!screen.labels[7]->Host()->ActiveSelf());
    screen.Draw();
  }
}
BENCHMARK(CanvasWithANewObject)->Unit(benchmark::kMicrosecond);

void CanvasWithFiftyNewTexts(benchmark::State& state) {
  FullScreen screen;
  int number = 0;
  for (auto _ : state) {
    // The numbers run from 100 to 999 and then start again, so a text keeps its three characters
    // and the load stays even. A label's next number is 50 further on, so its text does change
    // each time.
    for (int i = 0; i < 50; ++i) screen.labels[i]->SetText(std::to_string(100 + ++number % 900));
    screen.Draw();
  }
}
BENCHMARK(CanvasWithFiftyNewTexts)->Unit(benchmark::kMicrosecond);

void FindWhatIsUnderTheFinger(benchmark::State& state) {
  const FullScreen screen;
  for (auto _ : state) benchmark::DoNotOptimize(HitsAt({300, 600}));
}
BENCHMARK(FindWhatIsUnderTheFinger)->Unit(benchmark::kMicrosecond);

// A popup of 50 objects with a picture and a text each is copied, read and drawn once.
void OpenAPopup(benchmark::State& state) {
  // The original stays active beside its copies, with a canvas of its own.
  const Ref<SceneObject> original = NewObject("popup");
  original->AddComponent<Canvas>();
  for (int i = 0; i < 50; ++i) {
    const Ref<SceneObject> part = NewObject("part", Ref<Transform>(original->Transform()));
    part->AddComponent<Image>();
    part->AddComponent<Label>()->SetText("Some words");
  }
  Picture picture;
  for (auto _ : state) {
    const Ref<SceneObject> popup = Instantiate(original);
    picture.Clear();
    WriteCanvases(picture);
    // Taking the copy down is no part of opening it, so it is done off the clock. Without it the
    // copies would pile up and each round would have more to draw.
    state.PauseTiming();
    Destroy(popup);
    FrameLoop::Steps(2);
    state.ResumeTiming();
  }
  ResetSingles();
}
BENCHMARK(OpenAPopup)->Unit(benchmark::kMicrosecond);

}  // namespace
}  // namespace Engine
