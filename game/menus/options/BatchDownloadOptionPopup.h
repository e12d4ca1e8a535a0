#pragma once
#include "game/menus/options/OptionPopups.h"
#include "game/ui/SwingableNumberText.h"

namespace Radez::QV::UI {

// Fetches all of the game's content at once, and closes when it is there. What has come before a cancel stays.
class BatchDownloadOptionPopup : public Popup::PopupOf<OptionPopupInitializeData> {
  FIELDS(BatchDownloadOptionPopup, (Ref<Engine::CanvasGroup>, progressRoot), (Ref<Engine::Label>, downloadedCountText),
         (Ref<Engine::Label>, downloadGroupCountText), (SwingableNumberText, percentage), (Ref<Engine::Image>, gauge))

protected:
  void Initialize(const OptionPopupInitializeData& data) override;
  void OnClickedBackButton() override;

private:
  Routine Run();
  Routine StratDownload();
  void RefreshCount(const std::string& assetBundleName);

  static constexpr std::size_t chunkSize = 20;
  std::set<std::string> loadedAssetBundles;
  std::size_t bundleCount = 0;
};

}  // namespace Radez::QV::UI
