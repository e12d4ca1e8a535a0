/*
 * Ties the buttons of the title's menu to what they open, and removes downloaded files on request.
 * The removal passes through three routines: ConfirmCacheClear asks, RemoveCaches puts up and
 * takes down the filter and the indicator, and RemoveFiles deletes and moves the gauge. An error
 * in RemoveFiles comes back to RemoveCaches as a value and ends in the log rather than in a toast.
 */
#include "game/menus/title/TitleMenuPopup.h"

#include "engine/data/Localization.h"
#include "engine/data/Log.h"
#include "game/app/boot/AppInfo.h"
#include "game/app/bundles/AssetBundleManager.h"
#include "game/data/account/Users.h"
#include "game/menus/notices/AnnounceList.h"
#include "game/menus/options/OptionPopups.h"
#include "game/net/WebAsset.h"
#include "game/net/WebLinks.h"
#include "game/ui/IndicatorUI.h"
#include "game/ui/popup/CommonPopup.h"
#include "game/ui/popup/CommonPopupUtility.h"
#include "game/ui/popup/OpenPopup.h"
#include "game/ui/popup/PopupManager.h"
#include "game/ui/popup/WebViewPopup.h"
#include "game/ui/toast/Toaster.h"

namespace Radez::QV::UI {

REGISTER(TitleMenuPopup)

using AssetManagements::AssetBundleManager;
using Engine::Localize;
using Popup::PopupManager;

void TitleMenuPopup::Initialize(const Popup::PopupInitializeBaseData& /*data*/) {
  WhenClicked(announceButton, [] { AnnounceList::Open(AnnounceList::Which::InformationAndWarning); });
  WhenClicked(contactUsButton, [] { Popup::WebViewPopup::Open(Networking::WebLinks::ContuctUs()); });
  WhenClicked(takeOverButton, [] { Popup::Open({"TakeOver", "TakeOver"}); });
  WhenClicked(optionButton, [] { Popup::Open(OptionPopupInitializeData::OptionTopPopup(OptionPopupInitializeData::OpenType::Title)); });
  WhenClicked(cacheClearButton, [this] { ConfirmCacheClear(); });
  WhenClicked(closeButton, [this] { OnClickedBackButton(); });
}

// --- Removing what was downloaded ---

Routine TitleMenuPopup::ConfirmCacheClear() {
  const auto answer = co_await Popup::CommonPopupUtility::OpenDoubleButtonPopup(
      Localize("Words/CacheClear"), Localize("Messages/ConfirmCacheClear"), Localize("Words/No"), Localize("Words/Yes"));
  // Only the right button, yes, removes anything.
  if (answer == Popup::CommonPopupButtonPosition::Right) co_await RemoveCaches();
}

// Whatever happens to the files, the player gets his menu back.
Routine TitleMenuPopup::RemoveCaches() {
  using enum IndicatorUI::UseType;
  cacheClearFilter->SetActive(true);
  // An earlier removal may have left the gauge full.
  ShowRemoved(0);
  IndicatorUI::Enable(CacheClear, true);
  // Outcome catches what RemoveFiles throws; without it an error would skip the lines below and
  // leave the filter lying over the menu.
  const auto removed = co_await Engine::Outcome(Engine::FromRoutine([this] { return RemoveFiles(); }));
  IndicatorUI::Disable(CacheClear);
  cacheClearFilter->SetActive(false);
  if (removed)
    Toast::Toaster::RegisterSystemToastMessage(Localize("Messages/ClearedCache"));
  else
    Engine::Log::Exception(removed.Error, "removing the caches");
}

Routine TitleMenuPopup::RemoveFiles() {
  // Counted before anything is deleted, as the whole against which the gauge measures. Only
  // regular files directly in the folder count, and a folder that cannot be opened throws here,
  // with everything still in place.
  int totalFileCount = 0;
  for (const auto& entry : std::filesystem::directory_iterator(AppInfo::PersistentAssetBundleCachePath()))
    totalFileCount += entry.is_regular_file();
  Models::Users::ClearLocalCacheFiles();
  // A frame between the steps lets the screen be drawn, so the indicator does not stand still for
  // the whole removal.
  co_await Engine::NextFrame{};
  Networking::WebAsset::DeleteCache(false);
  co_await Engine::NextFrame{};
  AssetBundleManager::Instance().MemoryCache().RemoveAllCaches();
  co_await Engine::NextFrame{};
  // With no files there is nothing to show, and the division below would be by zero.
  if (totalFileCount == 0) co_return;
  int removedCount = 0;
  // Each value that arrives moves the count on by one: with 200 files the 50th shows a quarter.
  // The limit of 1 holds the gauge at full if more values arrive than files were counted.
  co_await AssetBundleManager::Instance().CleanFileCache().Do(
      [&](Unit) { ShowRemoved(std::min(1.0f, static_cast<float>(++removedCount) / static_cast<float>(totalFileCount))); });
}

void TitleMenuPopup::ShowRemoved(float part) {
  cacheClearGauge->SetFillAmount(part);
  // The fraction is cut off, so 0.995 shows 99, and 100 appears only when the part is 1.
  cacheClearPercentage->SetText(std::to_string(static_cast<int>(part * 100)));
}

}  // namespace Radez::QV::UI
