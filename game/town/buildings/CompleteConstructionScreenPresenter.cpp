/*
 * Plays the sequence in which a finished plot changes its model, from the camera's move to the
 * popup and the way out. The argument brings the plot and the name of the screen to go to at the
 * end. The move in closes the menu and loads the plot's bundles, so that the model can be swapped
 * once the screen starts. Infrastructure goes straight to the swap and the popup, without camera
 * move, effect or waits.
 */
#include "game/town/buildings/CompleteConstructionScreenPresenter.h"

#include "engine/data/Localization.h"
#include "game/app/bundles/AssetBundleManager.h"
#include "game/app/links/SchemaController.h"
#include "game/town/TownController.h"
#include "game/town/buildings/TownPlacement.h"
#include "game/town/home/TownCamera.h"
#include "game/town/residents/TownResidentController.h"
#include "game/ui/media/UiSounds.h"
#include "game/ui/menu/GlobalMenuUI.h"
#include "game/ui/popup/CommonPopupUtility.h"
#include "game/ui/toast/Toaster.h"

namespace Radez::QV::UI {

REGISTER(CompleteConstructionScreenPresenter)

namespace {

// Until it is disposed.
Subscription HoldInterruptions() {
  Toast::Toaster::DamUp(Toast::ToastType::System);
  UriSchema::SchemaController::Instance().ChangeExecutableStatus(false);
  // The release hangs on the subscription and not on the end of the sequence, so that it also
  // comes when the screen is disposed early.
  return Subscription::Of([] {
    Toast::Toaster::BurstOut(Toast::ToastType::System);
    UriSchema::SchemaController::Instance().ChangeExecutableStatus(true);
  });
}

}  // namespace

void CompleteConstructionScreenPresenter::SetupScreen(bool /*isBack*/, const ScreenArgument& argument) {
  const auto& own = dynamic_cast<const Screens::CompleteConstructionScreenArgument&>(*argument);
  placement = own.TownPlacement;
  returnScreenName = own.ReturnScreenName;
}

Routine CompleteConstructionScreenPresenter::OnStartMoveIn(bool /*isBack*/) {
  HoldInterruptions().AddTo(Disposable());
  co_await Engine::Ended(GlobalMenuUI::Instance()->CloseAll(GlobalMenuUIFadeType::Tween));
  // ReplaceModel only waits for a bundle that somebody else loads; this is that load.
  co_await AssetManagements::AssetBundleManager::Instance().LoadAll({placement->ModelBundle(), placement->IconBundle()});
}

Routine CompleteConstructionScreenPresenter::WaitForReplace() {
  const Ref<Home::TownCamera> camera = Home::TownController::Instance()->TownCamera();
  const bool isInfra = placement->IsMatchCategory(Protocol::PlacementType::Infra);
  if (!isInfra) {
    const Engine::Tween move = camera->StartForceFocus(placement->Point().position);
    // A tap completes the tween, which ends the wait for it below. The second that follows is
    // still waited for.
    WhenClicked(skipButton, [move] { move.Complete(); });
    Home::TownResidentController::Instance()->ClearTheView(placement->Point().position);
    co_await move;
    co_await Engine::Wait{1s};
  }
  placement->ReplaceModel(isInfra);
  Media::PlayBuiltin("SE_0035");
  if (!isInfra) {
    placement->PlayCompleteConstructionEffect();
    co_await Engine::Wait{2s};
  }
  co_await Engine::Ended(Tell());
  Home::TownResidentController::Instance()->ClearTheView({});
  co_await camera->StopForceFocus();
  ChangeScreen(returnScreenName, false);
}

Observable<Unit> CompleteConstructionScreenPresenter::Tell() const {
  using Engine::Localize;
  const std::string& name = placement->Placement()->Name;
  // The record is already the new one: level 1 means that the building was just put up, while
  // level 3, say, means that it was raised to 3.
  const int level = placement->PlacementLevel()->Level;
  return Popup::CommonPopupUtility::OpenSingleButtonPopup(
      level == 1 ? Localize("Words/DoneEstablish") : Localize("Words/DoneEnhance"),
      level == 1 ? Localize("Messages/Placement_Established", name) : Localize("Messages/Placement_Enahnced", name, level),
      Localize("Words/OK"));
}

}  // namespace Radez::QV::UI
