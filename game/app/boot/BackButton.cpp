#include "game/app/boot/BackButton.h"

#include "engine/core/Single.h"
#include "engine/input/Input.h"
#include "game/app/bundles/AssetBundleManager.h"
#include "game/app/scenes/SceneRoot.h"
#include "game/app/scenes/SceneRootManager.h"
#include "game/foundation/events/Popups.h"
#include "game/net/ApiRequest.h"
#include "game/ui/popup/ApiPopupUtility.h"
#include "game/ui/popup/PopupManager.h"

namespace Radez::QV::Android {
namespace {

struct Presses {
  bool isEnabled = false;
  Observable<Unit> stream = Engine::EveryFrame()
                                .Where([this](Unit) { return isEnabled; })
                                .Select([](Unit) { return Engine::Input::BackReleased(); })
                                .DistinctUntilChanged()
                                .Where([](bool isClicked) { return isClicked; })
                                .ThrottleFirst(500ms)
                                .AsUnit()
                                .Share();
};

}  // namespace

void BackButton::SetIsEnabled(bool value) { Engine::Single<Presses>().isEnabled = value; }
Observable<Unit> BackButton::OnClickAsObservable() { return Engine::Single<Presses>().stream; }

void BackButtonController::Initialize() {
  BackButton::SetIsEnabled(true);
  BackButton::OnClickAsObservable().Subscribe([] { OnClickedBackButton(); });
}

void BackButtonController::OnClickedBackButton() {
  const auto& scenes = SceneManagements::SceneRootManager::Instance();
  const bool isBusy =
      Networking::IsConnecting() || scenes.IsLoading().Value() || AssetManagements::AssetBundleManager::Instance().IsBlocking();
  if (isBusy && !UI::ApiPopupUtility::IsPlayerAsked()) return;
  // A popup that is going has yet to give its answer, which may lead somewhere itself.
  if (UI::Popup::PopupManager::Instance().IsExistClosingPopup()) return;
  if (const std::uint32_t popup = UI::Popup::PopupManager::Instance().ForegroundPopupID()) {
    Events::PopupBackButtonOrderEvent::Get(popup).PublishGlobal();
  } else if (const auto& root = scenes.NowSceneRoot(); root && !root->ScreenChanger().IsChanging()) {
    if (const auto& screen = root->ScreenChanger().NowScreen()) screen->OnClickedBackButton();
  }
}

}  // namespace Radez::QV::Android
