#include "launcher/FramePace.h"

#include <thread>

#include "game/app/boot/BootLoader.h"
#include "game/app/bundles/AssetBundleManager.h"
#include "game/app/scenes/SceneRootManager.h"
#include "game/ui/WaitingUI.h"

namespace Radez::QV::Launcher {
namespace {

constexpr Seconds usualFrame(1.0 / Booting::BootLoader::TargetFrameRate), hurriedFrame = 5ms;
constexpr Seconds longestHurry = 3s;  // by then it waits for the net, for other players or for an answer to a popup

bool IsLoading() {
  const auto& scenes = SceneManagements::SceneRootManager::Instance();
  return !scenes.NowSceneRoot() || scenes.IsLoading().Value() || UI::WaitingUI::IsCovering() ||
         AssetManagements::AssetBundleManager::Instance().IsLoadingAssetBundles().Value();
}

}  // namespace

Seconds FramePace::AwaitFrame() {
  const Seconds length = PlanFrame(lastFrame);
  std::this_thread::sleep_for(length - sinceLastFrame.Elapsed());
  lastFrame = sinceLastFrame.Elapsed();
  sinceLastFrame.Restart();
  return lastFrame;
}

Seconds FramePace::PlanFrame(Seconds last) {
  const bool isLoading = IsLoading();
  timeLoading = isLoading ? timeLoading + last : Seconds(0);
  return isLoading && timeLoading < longestHurry ? hurriedFrame : usualFrame;
}

}  // namespace Radez::QV::Launcher
