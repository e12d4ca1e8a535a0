#include <benchmark/benchmark.h>

#include "engine/data/content/BuiltIn.h"
#include "engine/data/content/Content.h"
#include "engine/ui/Screen.h"
#include "game/ui/popup/CommonPopup.h"
#include "game/ui/popup/PopupManager.h"

namespace Radez::QV::UI::Popup {
namespace {

// From the call to the first frame in which it is seen; the frames of an open popup come after that.
void OpenPopup(benchmark::State& state) {
  const Engine::Path house(HOUSE_ROOT);
  Engine::Content::Open({house / "content", house / "build" / "content"});
  Engine::Screen::Set(720, 1280);
  Engine::Instantiate(Engine::BuiltIn::Load<SceneObject>("ui/PopupLayer"));
  const auto data = CommonPopupInitializeData::DoubleButtonPopup("Title", "A message of two lines,<br>as most of them are.", "No", "Yes");
  for (auto _ : state) {
    PopupManager::Instance().OpenPopup<CommonPopup>(data).Subscribe();
    Engine::FrameLoop::Step();
    state.PauseTiming();
    PopupManager::Instance().CloseAll(false);
    Engine::FrameLoop::Steps(2);
    state.ResumeTiming();
  }
  Engine::ResetSingles();
}
BENCHMARK(OpenPopup)->Unit(benchmark::kMicrosecond);

}  // namespace
}  // namespace Radez::QV::UI::Popup
