#include "game/screens/heroes/screens/HeroPrepareScreenPresenter.h"

#include "game/app/scenes/SceneArguments.h"
#include "game/app/scenes/SceneRoot.h"
#include "game/app/scenes/SceneRootManager.h"
#include "game/battle/display/MannequinCharacter.h"
#include "game/data/heroes/UserParties.h"
#include "game/net/ApiRequest.h"
#include "game/screens/equipment/Smithy.h"
#include "game/screens/heroes/HeroBundles.h"
#include "game/screens/heroes/HeroScreens.h"
#include "game/ui/WaitingUI.h"
#include "game/ui/menu/GlobalMenuUI.h"
#include "protocol/api/Parties.h"

namespace Radez::QV::UI {

REGISTER(HeroPrepareScreenPresenter)

using SceneManagements::HeroSceneArgument;
using SceneManagements::SceneRootManager;

Routine HeroPrepareScreenPresenter::OnStartMoveIn(bool /*isBack*/) {
  WaitingUI::Enable(WaitingUI::Category::Chara, true);
  SceneRootManager::Instance().TransitionAllow();
  co_await GlobalMenuUI::Instance()->CloseAll(GlobalMenuUIFadeType::Tween);
}

void HeroPrepareScreenPresenter::OnStartScreen() { WaitForPrepare(); }

Routine HeroPrepareScreenPresenter::WaitForPrepare() {
  if (co_await Networking::Ask(Protocol::PartiesInitRequest{})) co_return OnFinishPrepare();
  // The error may be leading somewhere else already.
  WaitingUI::Disable();
  if (!SceneRootManager::Instance().IsLoading().Value()) SceneRootManager::Instance().LoadNextScene(SceneManagements::SceneNames::Home);
}

void HeroPrepareScreenPresenter::OnFinishPrepare() {
  using enum HeroSceneArgument::OpenType;
  using Screens::EquipGrowupSelectArgument;
  const auto select = [this](EquipGrowupSelectArgument::EquipType type) {
    ChangeScreen(HeroScreens::EquipSelect, false, std::make_shared<EquipGrowupSelectArgument>(type));
  };
  const auto argument = SceneRootManager::Instance().NowSceneRoot()->TransferredDataAs<HeroSceneArgument>();
  switch (argument ? argument->StartOpenType : None) {
    case EquipTop: return ChangeScreen(HeroScreens::EquipTop, false);
    case WeaponGrowup: return select(EquipGrowupSelectArgument::EquipType::Weapon);
    case AccessoryGrowup: return select(EquipGrowupSelectArgument::EquipType::Accessory);
    case EquipSell: return ChangeScreen(HeroScreens::EquipSell, false);
    default: break;
  }
  const bool isToTrain = argument && argument->StartScreenName() == HeroScreens::HeroSelect;
  ChangeScreen(isToTrain ? HeroScreens::HeroSelect : HeroScreens::HeroTop, false);
}

Routine HeroPrepareScreenPresenter::CallSmith() {
  const auto smith = std::make_shared<Mannequin::MannequinCharacter>(Mannequin::NpcRegulations::GetNpcData(Mannequin::NPCType::Smith),
                                                                     Mannequin::MannequinSettings{.Parent = smithCharacterRoot});
  smithRoot->SetSmithCharacter(smith);
  co_await smith->Load();
}

Routine HeroPrepareScreenPresenter::OnEndMoveOut(bool /*isBack*/) {
  partyListController->InitializeController(PartyListAlignData::OfAllParties());
  // All at once: what is there already then takes no time.
  const Routine smith = CallSmith();
  co_await Engine::WhenAll(HeroBundles::DownloadOwned(), AssetManagements::AssetBundleManager::Instance().LoadAll(
                                                             partyListController->SpawnCharacters(PartyListAlignForm::Diamond)));
  co_await smith;
  partyListController->CompleteLoad();
  partyListController->BindToCharacters();

  const auto chosen = Models::UserParties::GetDefaultParty();
  for (const auto& element : partyListController->Elements())
    if (element.Data.UserParty->Id == chosen->Id) partyListController->MoveToIndex(element.Id).Subscribe().AddTo(this);
  heroCamera->Initialize(HeroCamera::ScreenType::Top);
  WaitingUI::Disable();
}

}  // namespace Radez::QV::UI
