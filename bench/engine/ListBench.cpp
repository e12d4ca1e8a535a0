#include <benchmark/benchmark.h>

#include "engine/core/Asset.h"
#include "engine/core/Single.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Graphic.h"
#include "engine/ui/Label.h"
#include "engine/ui/RectTransform.h"
#include "engine/ui/controls/ListView.h"

namespace Engine {
namespace {

struct Rows : ListDataSource {
  int GetNumberOfCells(ListView&) override { return count; }
  float GetCellViewSize(ListView&, int) override { return 120; }
  Ref<ListCellView> GetCellView(ListView& list, int dataIndex, int) override {
    const Ref<ListCellView> view = list.GetCellView(original);
    view->GetComponentInChildren<Label>()->SetText(std::to_string(dataIndex));
    return view;
  }
  int count;
  Ref<ListCellView> original;
};

// A list that fills the screen, its rows of ten objects each, is scrolled for 300 frames by half a row. The frames themselves count, too.
void ScrollAList(benchmark::State& state) {
  const Ref<SceneObject> canvas = NewObject("canvas");
  canvas->AddComponent<Canvas>();
  const Ref<ListView> list = NewObject("list", canvas->Transform())->AddComponent<ListView>();
  RectTransform::Of(list->Transform())->Fill();
  auto assets = std::make_shared<AssetSet>();
  auto* row = new SceneObject("row", ClassOf<RectTransform>());
  Rows rows;
  rows.count = static_cast<int>(state.range(0));
  rows.original = row->AddComponent<ListCellView>();
  for (int i = 0; i < 9; ++i) {
    auto* part = new SceneObject("part", ClassOf<RectTransform>());
    part->Transform()->SetParent(row->Transform(), false);
    if (i == 0)
      part->AddComponent<Label>();
    else
      part->AddComponent<Image>();
  }
  assets->AddTemplate(*row);
  list->SetDataSource(&rows);
  list->ReloadData();
  FrameLoop::Step();
  RectTransform& content = *list->Scroll()->Content();
  for (auto _ : state) {
    content.SetAnchoredPosition({0, 0});
    for (int frame = 0; frame < 300; ++frame) {
      content.SetAnchoredPosition(content.AnchoredPosition() + vec2(0, 60));
      FrameLoop::Step();
    }
  }
  if (list->StartDataIndex() != 150) state.SkipWithError("the list does not follow");
  ResetSingles();
}
BENCHMARK(ScrollAList)->Arg(200)->Arg(10'000)->Arg(1'000'000)->Unit(benchmark::kMillisecond);

}  // namespace
}  // namespace Engine
