#include "game/screens/gacha/lobby/GachaPrepareScreenPresenter.h"

#include "game/app/scenes/SceneRoot.h"
#include "game/app/scenes/SceneRootManager.h"
#include "game/data/account/Users.h"
#include "game/menus/TutorialManager.h"
#include "game/net/ApiRequest.h"
#include "game/net/Trackings.h"
#include "game/screens/gacha/GachaSceneArguments.h"
#include "game/ui/WaitingUI.h"
#include "game/ui/menu/GlobalMenuUI.h"
#include "protocol/api/Syncs.h"

namespace Radez::QV::UI {

REGISTER(GachaPrepareScreenPresenter)

using AssetManagements::AssetBundleManager;
using SceneManagements::GachaSceneArgument;
using SceneManagements::SceneRootManager;

Routine GachaPrepareScreenPresenter::OnStartMoveIn(bool) {
  Tutorial::TutorialManager::Instance().ChangeProgress(Tutorial::TutorialManager::ProgressType::Gacha);
  WaitingUI::Enable(WaitingUI::Category::Gacha, true);
  SceneRootManager::Instance().TransitionAllow();
  co_await GlobalMenuUI::Instance()->SwitchAll(true, false, GlobalMenuUIFadeType::None);
}

void GachaPrepareScreenPresenter::OnStartScreen() {
  WaitForPrepare().AddTo(Disposable());
  Networking::Trackings::LogTutorialEvent("tutorial_gacha");
}

// Without an answer the lobby opens with the tables that the device has: the server checks every draw anyway.
Routine GachaPrepareScreenPresenter::WaitForPrepare() {
  if (Models::Users::IsLogin())
    co_await GachaRequest::ExecuteInitRequest();
  else
    co_await Networking::Ask(Protocol::SyncsMasterRequest{});
  model->RefreshGachas();
  OnFinishPrepare();
}

void GachaPrepareScreenPresenter::OnFinishPrepare() {
  const auto argument = SceneRootManager::Instance().NowSceneRoot()->TransferredDataAs<GachaSceneArgument>();
  const bool wantsEquip = argument && argument->StartOpenTabType == GachaSceneArgument::OpenTabType::Equip;
  const bool isEquip = !model->InSessionEquipGachas().empty() && (wantsEquip || model->InSessionHeroGachas().empty());
  model->ChangeRewardKind(isEquip ? GachaSceneModel::RewardKind::Equip : GachaSceneModel::RewardKind::Hero);
  ChangeScreen(GachaScreens::Top, false);
}

Routine GachaPrepareScreenPresenter::OnStartMoveOut(bool) {
  gachaListAlignController->SetGachas(model->InSessionHeroGachas());
  gachaListAlignController->SpawnHeroes();
  gachaEquipListALignController->SetGachas(model->InSessionEquipGachas());
  gachaEquipListALignController->SpawnEquips();
  gachaEquipListALignController->BindToEquips();
  co_await AssetBundleManager::Instance().LoadAll(Bundles());
  gachaListAlignController->BindToHeroes();
}

std::vector<std::string> GachaPrepareScreenPresenter::Bundles() const {
  std::vector<std::string> bundles;
  for (const auto& heroes : gachaListAlignController->Elements()) std::ranges::move(heroes.Data.Bundles(), std::back_inserter(bundles));
  for (const auto& equips : gachaEquipListALignController->Elements())
    std::ranges::move(equips.Data.Bundles(), std::back_inserter(bundles));
  for (const auto gacha : Models::Gachas::InSessionDisplayGachas()) {
    if (gacha->IsUIAddonGacha()) bundles.push_back(gacha->AddonTopUIAssetPath());
    if (gacha->IsEffectAddonGacha()) bundles.push_back(gacha->AddonEffectAssetPath());
    for (const GachaCostBundle& cost : GachaSceneModel::GetCostBundle(*gacha)) bundles.push_back(cost.CostIconAssetBundleName);
  }
  std::erase(bundles, "");
  return bundles;
}

}  // namespace Radez::QV::UI
