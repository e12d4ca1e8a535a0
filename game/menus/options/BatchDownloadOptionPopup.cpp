#include "game/menus/options/BatchDownloadOptionPopup.h"

#include "game/app/bundles/AssetBundleManager.h"
#include "game/app/links/SchemaController.h"
#include "game/data/account/Users.h"
#include "game/foundation/events/Inbox.h"
#include "game/net/ApiRequest.h"
#include "game/ui/loading/LoadingUI.h"
#include "game/ui/popup/PopupManager.h"
#include "protocol/AssetNamingConventions.h"
#include "protocol/api/Missions.h"
#include "protocol/api/Syncs.h"

namespace Radez::QV::UI {

REGISTER(BatchDownloadOptionPopup)

using AssetManagements::AssetBundleManager;

namespace {

const UriSchema::PopupLink batchDownloadLink("Option", "BatchDownload", [](const UriSchema::UriSchema&) {
  using Page = OptionPopupInitializeData;
  OptionTopPopup::OpenConfirmBatchDownloadPopup()
      .Where([](Popup::CommonPopupButtonPosition pressed) { return pressed == Popup::CommonPopupButtonPosition::Right; })
      .Do([] { Events::Mission::CloseGeneralMissionPopup::Get().PublishGlobal(); })  // its list would not know of the download
      .SelectMany([] { return Popup::Show<BatchDownloadOptionPopup>(Page::BatchDownloadOptionPopup(Page::OpenType::Header)); })
      .Subscribe();
});

}  // namespace

void BatchDownloadOptionPopup::Initialize(const OptionPopupInitializeData& /*data*/) {
  // The page has a gauge of its own. The common one comes back however the page goes.
  LoadingUI::Instance()->SetActive(false);
  Subscription::Of([common = LoadingUI::Instance()] {
    if (common) common->SetActive(true);
  }).AddTo(Disposables());
  progressRoot->SetAlpha(0);
  Run().AddTo(Disposables());
}

void BatchDownloadOptionPopup::OnClickedBackButton() {
  if (!Networking::IsConnecting()) PopupBase::OnClickedBackButton();
}

// Either answer brings the present list of bundles. Of one that does not come, the player is told and asked by those who fetch it.
Routine BatchDownloadOptionPopup::Run() {
  co_await WhenReached(StatusType::Opened);
  const auto request = Models::Users::IsLogin() ? Networking::Ask(Protocol::MissionsProgressRequest{.MissionType = "batch_download"})
                                                : Networking::Ask(Protocol::SyncsAssetBundleKeyRequest{});
  if (co_await request) co_await StratDownload();
  CloseWhenOpened();
}

Routine BatchDownloadOptionPopup::StratDownload() {
  AssetBundleManager& bundles = AssetBundleManager::Instance();
  std::vector<std::string> names = bundles.ManifestCache().GetAllAssetBundles();
  std::erase(names, AssetManagements::AssetNamingConventions::BattleAdjuster);  // never kept on the device
  progressRoot->SetAlpha(1);
  downloadGroupCountText->SetText(std::to_string((names.size() + chunkSize - 1) / chunkSize));
  downloadedCountText->SetText("0");
  gauge->SetFillAmount(0);
  percentage.ExecuteTween(0, {.isSkipTween = true, .prefix = "{0} %"});
  bundleCount = names.size();
  co_await bundles.FlatDownloadAssetBundles(names, {.ChunkSize = chunkSize})
      .Do([this](const AssetManagements::AssetBundleReferenceDataPtr& bundle) {
        if (!bundle->Exception()) RefreshCount(bundle->Name());
      });
  downloadedCountText->SetText(downloadGroupCountText->Text());
}

// The gauge shows the whole download: that of the bundles' manager begins anew with every group.
void BatchDownloadOptionPopup::RefreshCount(const std::string& assetBundleName) {
  loadedAssetBundles.insert(assetBundleName);
  const float progress = static_cast<float>(loadedAssetBundles.size()) / static_cast<float>(bundleCount);
  downloadedCountText->SetText(std::to_string(loadedAssetBundles.size() / chunkSize));
  gauge->SetFillAmount(progress);
  percentage.ExecuteTween(static_cast<int>(progress * 100), {.prefix = "{0} %"});
}

}  // namespace Radez::QV::UI
