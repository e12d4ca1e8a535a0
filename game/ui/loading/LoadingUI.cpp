/*
 * Follows the bundle manager's state with two displays. ShowBusy switches the busy sign while
 * bundles or the manifest load; ShowProgress moves the gauge and fades the canvas in for real
 * downloads. Both end in ChangeVisible, which alone changes the fade.
 */
#include "game/ui/loading/LoadingUI.h"

#include "engine/data/Text.h"
#include "engine/ui/UiTweens.h"
#include "game/app/bundles/AssetBundleManager.h"
#include "game/ui/IndicatorUI.h"

namespace Radez::QV::UI {

REGISTER(LoadingUI)

using AssetManagements::AssetBundleManager;

void LoadingUI::OnCreated() {
  Present<LoadingUI>() = this;
  const AssetBundleManager& bundles = AssetBundleManager::Instance();
  Engine::CombineLatest<bool>({bundles.IsLoadingAssetBundles(), bundles.IsLoadingManifest()})
      .Subscribe([this](const std::vector<bool>& loads) { ShowBusy(loads[0] || loads[1]); })
      .AddTo(this);
  bundles.DownloadProgress().Subscribe([this](float progress) { ShowProgress(progress); }).AddTo(this);
}

void LoadingUI::ShowBusy(bool isLoading) {
  using enum IndicatorUI::UseType;
  if (!isLoading) {
    IndicatorUI::Disable(AssetBundleLoading);
    return ChangeVisible(false, 0s);
  }
  // A fill still running would overwrite the zero set next.
  fill.Kill();
  gauge->SetFillAmount(0);
  percentage->SetText("");
  IndicatorUI::Enable(AssetBundleLoading, AssetBundleManager::Instance().IsEnableInputFilter().Value());
}

void LoadingUI::ShowProgress(float progress) {
  // Exactly 0 and 1 count as no download, so the gauge goes away at either end.
  const bool isDownloading = progress > 0 && progress < 1 && AssetBundleManager::Instance().IsLoadingAssetBundles().Value();
  // One that is over in a moment would only blink.
  if (isDownloading != isVisible) ChangeVisible(isDownloading, isDownloading ? 500ms : 100ms);
  fill.Kill();
  fill = FillTo(gauge, progress, 10ms);
  // The cast cuts off: 0.999 shows 99%, and 100% waits for a full 1.
  percentage->SetText(Engine::Format("{0}%", static_cast<int>(progress * 100)));
}

void LoadingUI::ChangeVisible(bool isVisible, Seconds delay) {
  this->isVisible = isVisible;
  // A download over after 300ms kills the fade that was to begin at 500ms, so nothing appears.
  fade.Kill();
  fade = FadeTo(canvasGroup, isVisible ? 1 : 0, 50ms).Delay(delay);
}

}  // namespace Radez::QV::UI
