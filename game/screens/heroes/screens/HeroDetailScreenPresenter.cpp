#include "game/screens/heroes/screens/HeroDetailScreenPresenter.h"

#include "game/data/heroes/UserHeroes.h"
#include "game/screens/party/stage/StageMessages.h"
#include "game/ui/menu/GlobalMenuUI.h"

namespace Radez::QV::UI {

REGISTER(HeroDetailScreenPresenter)

void HeroDetailScreenPresenter::SetupScreen(bool isBack, const ScreenArgument& argument) {
  if (!isBack) {
    const auto& detail = dynamic_cast<const Screens::HeroDetailArgument&>(*argument);
    targetHero = detail.UserHero;
    isInParty = detail.IsInParty;
    isResetModel = detail.IsResetModel;
    mannequinCharacter = detail.MannequinCharacter;
    if (!mannequinCharacter) {
      heroMannequinManager->DestroyModel();
      heroMannequinManager->GenerateModel(targetHero);
      mannequinCharacter = heroMannequinManager->GeneratedStandaloneMannequinCharacter();
    }
  }
  if (isResetModel) model->Reset(partyListController->FocusParty());
}

void HeroDetailScreenPresenter::SetMannequinCharacter(const Screens::Character& character) {
  mannequinCharacter = character;
  targetHero = character->UserHero();
}

Routine HeroDetailScreenPresenter::OnStartMoveIn(bool /*isBack*/) {
  targetHero = targetHero->RefreshedInstance();
  const UserDataDetail details = Details();
  std::vector<std::string> bundles = HeroDetailScrollerController::IconNames(details);
  std::ranges::copy(mannequinCharacter->Descriptors(), std::back_inserter(bundles));
  co_await AssetManagements::AssetBundleManager::Instance().LoadAll(bundles);

  const vec3 place = isInParty ? partyListController->GetPosition(model->GetIndex(targetHero))
                               : partyListController->FocusElement().Cell->Transform()->Position();
  FocusHero::Get(HeroCamera::HeroFocusType::Detail, mannequinCharacter, place).PublishScene();
  if (const auto standing = mannequinCharacter->Mannequin()) standing->SetShadowEnable(true);

  equipButton->Host()->SetActive(isInParty);
  favoriteButton.BindToHero(targetHero).AddTo(Disposable());
  pages.Show(details, isInParty);
  co_await GlobalMenuUI::Instance()->CloseAll(GlobalMenuUIFadeType::Tween);
  BindButtons();
}

UserDataDetail HeroDetailScreenPresenter::Details() const {
  if (!isInParty) return {targetHero};
  const HeroEquipEditBundle& slot = model->EditBundle(model->GetIndex(targetHero));
  return {targetHero, slot.UserEquipWeapon().Value(), slot.UserEquipAccessory().Value()};
}

void HeroDetailScreenPresenter::BindButtons() {
  WhenClicked(growupButton, [this] {
    ChangeScreen(HeroScreens::HeroGrowup, true,
                 std::make_shared<Screens::HeroGrowupArgument>(targetHero, Screens::NextGrowupOf(*targetHero), mannequinCharacter, false));
  });
  WhenClicked(equipButton, [this] {
    const bool isSavedByEditor = PreviousScreen() && PreviousScreen()->Name() == HeroScreens::PartyEdit;
    ChangeScreen(HeroScreens::HeroEquip, true,
                 std::make_shared<Screens::HeroEquipArgument>(targetHero, mannequinCharacter, false, !isSavedByEditor));
  });
  WhenClicked(backButton, [this] { OnClickedBackButton(); });
  Mannequin::BindTouchArea(heroClickArea, [this] { return ModelOf(mannequinCharacter); }).AddTo(Disposable());
}

Routine HeroDetailScreenPresenter::OnStartMoveOut(bool /*isBack*/) {
  if (const auto standing = ModelOf(mannequinCharacter)) standing->ResetRotate();
  return {};
}

Routine HeroDetailScreenPresenter::OnEndMoveOut(bool isBack) {
  if (isBack && isInParty) model->RefreshHero(targetHero);
  if (isBack && isResetModel) partyListController->Refresh(false);
  return {};
}

void HeroDetailScreenPresenter::OnClickedBackButton() {
  if (!isInParty) mannequinCharacter->Remove();
  ScreenPresenterBase::OnClickedBackButton();
}

}  // namespace Radez::QV::UI
