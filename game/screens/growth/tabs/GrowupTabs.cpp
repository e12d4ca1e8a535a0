/*
 * Fills the growth tabs as they open and ties them to their models. OnOpen builds everything from
 * baseData, so SetBaseData has to come first. Enhancement and awakening keep a shared model whose
 * changing values drive the preview, the help texts and the button, while evolution works out its
 * model once per opening. In each tab a tap on the button turns the model into the data of the
 * confirmation popup.
 */
#include "game/screens/growth/tabs/GrowupTabs.h"

#include "engine/data/Localization.h"
#include "game/battle/display/MannequinCharacter.h"
#include "game/battle/display/NpcControllers.h"
#include "game/data/account/UserItems.h"
#include "game/data/equipment/EquipEvolutions.h"
#include "game/data/equipment/Equips.h"
#include "game/data/equipment/UserEquips.h"
#include "game/data/heroes/HeroEvolutions.h"
#include "game/data/heroes/Heroes.h"
#include "game/data/heroes/UserHeroes.h"
#include "game/screens/equipment/Smithy.h"
#include "game/screens/party/stage/ElementEffectPackage.h"
#include "game/ui/media/UiSounds.h"
#include "game/ui/menu/HelpOpenButton.h"
#include "game/ui/popup/PopupManager.h"

namespace Radez::QV::UI {

REGISTER(EnhanceTab)
REGISTER(AwakenTab)
REGISTER(HeroEvolveTab)
REGISTER(EquipEvolveTab)

using Popup::GrowupPopupInitializeData;

void GrowupTab::SetBaseData(Grower base, const Ref<Engine::Transform>& root) {
  baseData = std::move(base);
  baseRoot = root;
}

// The question is kept and asked anew at each tap, so the popup gets the choice as it stands then,
// not as it was when the tab opened.
void GrowupTab::AskOnTap(std::function<GrowupPopupInitializeData()> question) {
  button->OnClick()
      .SelectMany([question = std::move(question)] { return Popup::Show<Popup::GrowupPopup>(question()); })
      .Subscribe()
      .AddTo(disposable);
}

// --- Enhancement and awakening ---

void GrowupMaterialTab::InitializeViews(const std::shared_ptr<GrowupModel>& model, const Ref<GrowupPreviewWindow>& previewWindow) {
  emptyText->SetActive(model->GrowupItems().empty());
  itemController.Initialize();
  itemController.Register(model->GrowupItems());

  Postman::SceneBroker()
      .Receive<GrowupItemSelectedEvent>()
      .Subscribe([model](const auto& step) { model->ChangeAmount(*step.SelectedItem(), step.Amount()); })
      .AddTo(disposable);
  resetButton->OnClick().Subscribe([model] { model->ResetItems(); }).AddTo(disposable);
  model->TotalGoldCost().Subscribe([previewWindow](std::int64_t cost) { previewWindow->SetGoldCost(cost); }).AddTo(disposable);
  model->CanAddItem().Subscribe([](bool canAdd) { OnChangeCanAddItemStatus::Get(canAdd).PublishScene(); }).AddTo(disposable);
  // Looks at the usable amounts, because a list that is not empty may still hold only items with a
  // maximum of 0.
  const bool hasMaterial = std::ranges::any_of(model->GrowupItems(), [](const GrowupItem& item) { return item.MaxAmout() > 0; });
  nonItemHelpBoxText->SetText(Engine::Localize(hasMaterial ? "Messages/Growup_ChooseMaterials" : "Messages/Growup_TooFewMaterials"));
  // Read once, while nothing is chosen: if not even a first material can be added, growth is
  // complete. Later the same value may turn false merely because the choice is full, so it must
  // not be read again in the subscription below.
  const bool isFullyGrown = !model->CanAddItem().Value();
  maxHelpBoxText->SetActive(isFullyGrown);
  // Runs again when either value changes. With materials chosen but too little gold, the hint is
  // hidden, the gold warning shows and the button is locked.
  Engine::CombineLatest(Observable<bool>(model->IsSelectAnyItem()), Observable<bool>(model->CanPayGold()))
      .Subscribe([this, isFullyGrown](bool isSelectAnyItem, bool canPayGold) {
        nonItemHelpBoxText->Host()->SetActive(!isSelectAnyItem && !isFullyGrown);
        noGoldHelpBoxText->SetActive(!canPayGold);
        button->SetInteractable(isSelectAnyItem && canPayGold);
      })
      .AddTo(disposable);
}

void EnhanceTab::OnOpen() {
  const auto model = std::make_shared<EnhanceModel>(baseData);
  // The window is initialized before InitializeViews, whose subscription to the gold cost can
  // write to it at once.
  previewWindow->Initialize(baseData);
  InitializeViews(model, previewWindow);
  model->OnChangeExpAsObservable().Subscribe([this](const auto& change) { previewWindow->RefreshExp(change); }).AddTo(disposable);
  model->NextLevel().Subscribe([this](std::int32_t level) { previewWindow->SetNextLevel(level); }).AddTo(disposable);
  AskOnTap([model] { return GrowupPopupInitializeData::Of(*model); });
  if (baseData.Equip()) Mannequin::ReserveSmithEmotion::Get(Mannequin::SmithEmotion::EnhanceSelect).PublishScene();
}

void AwakenTab::OnOpen() {
  const auto model = std::make_shared<AwakenModel>(baseData);
  previewWindow->Initialize(baseData);
  InitializeViews(model, previewWindow);
  // Nothing awakens a simple weapon, which is not the same as being fully awakened.
  if (model->GrowupItems().empty()) maxHelpBoxText->SetActive(false);
  model->AwakenLevel().Subscribe([this](std::int64_t level) { previewWindow->RefreshAwaken(level); }).AddTo(disposable);
  // The first value is only the state at opening; without SkipCurrent the sound would play before
  // the player has chosen anything.
  model->AwakenLevel().SkipCurrent().Subscribe([] { Media::PlayBuiltin("SE_0018"); }).AddTo(disposable);
  AskOnTap([model] { return GrowupPopupInitializeData::Of(*model); });
}

// --- Evolution ---

void EvolveTab::OnOpen() {
  // A plain value, which the question below copies, so it outlives this call.
  const EvolveModel model(baseData);
  previewWindow->Initialize(baseData);
  previewWindow->SetGoldCost(model.GoldCost);
  evolveItemsView->Initialize(model.EvolveItems);
  evolveArrow->SetActive(!model.IsMaxEvolve);
  // Called in the last stage too, so the overrides have to cope with there being no next form.
  CreateEvolved();

  maxHelpBoxText->SetActive(model.IsMaxEvolve);
  nonItemHelpBoxText->Host()->SetActive(model.IsNonItem);
  noGoldHelpBoxText->SetActive(!model.CanPayGold);
  nonLevelHelpBoxText->Host()->SetActive(model.IsNonLevel);
  nonLevelHelpBoxText->SetText(Engine::Localize("Words/EvolveNonLevel", baseData.Curve().MaxLevel));
  button->SetInteractable(model.CanEvolve());
  AskOnTap([model] { return GrowupPopupInitializeData::Of(model); });
}

void EvolveTab::OnClose() {
  GrowupTab::OnClose();
  DeleteEvolved();
}

void HeroEvolveTab::CreateEvolved() {
  const auto next = baseData.Hero()->NextEvolution();
  heroClickArea2->Host()->SetActive(next && baseRoot);
  if (!next || !baseRoot) return;

  const vec3 shift(shiftX, 0, 0);
  // Both models move aside from the old spot, and the position is read before the root moves. With
  // the root at x = 0 and the default shiftX of 0.6, the next form stands at -0.6 and the present
  // one at 0.6. Were the root moved first, the next form would land on 0.
  evolvedHero = std::make_shared<Mannequin::MannequinCharacter>(
      next, Mannequin::MannequinSettings{.Position = baseRoot->Position() - shift, .Scale = vec3(evolvedScale)});
  // The model can be dressed only once it has spawned, so this waits for the event.
  evolvedHero->OnSpawned().Subscribe([this] { DressEvolved(); }).AddTo(disposable);
  Mannequin::BindTouchArea(heroClickArea2, [this] { return ModelOf(evolvedHero); }).AddTo(disposable);
  // DeleteEvolved puts this back. A second CreateEvolved without it would save the shifted place
  // as the origin.
  originPosition = baseRoot->LocalPosition();
  baseRoot->SetPosition(baseRoot->Position() + shift);
}

void HeroEvolveTab::DressEvolved() const {
  Mannequin::Mannequin& model = *evolvedHero->Mannequin();
  ElementEffectPackage::Instance()->Attach(model, baseData.Hero()->Hero()->ElementType, false);
  if (evolveEffect) model.CreateAddonObject("evolve", evolveEffect);
  // Gives the next form the idle index of the present one, so that the two match.
  if (baseRoot) model.SetIdleIndex(baseRoot->GetComponent<Mannequin::Mannequin>()->IdleIndex());
}

void HeroEvolveTab::DeleteEvolved() {
  // Without an evolved hero the root was not moved and originPosition was not set for it, so
  // restoring it could throw the model out of place.
  if (!evolvedHero) return;
  std::exchange(evolvedHero, {})->Remove();
  if (baseRoot) baseRoot->SetLocalPosition(originPosition);
}

void EquipEvolveTab::CreateEvolved() {
  const auto next = baseData.Equip()->NextEvolution();
  evolveHelp->SetHelpPageName(baseData.IsWeapon() ? "equip_evolve" : "accessory");
  iconRoot->SetActive(baseData.IsAccessory());
  // A weapon is shown on its stand and leaves here. The icons below are for accessories, and their
  // root has just been switched off for weapons.
  if (baseData.IsWeapon()) {
    if (next) baseRoot->GetComponent<WeaponStand>()->ShowEvolved(next, shiftX, evolvedScale);
    return;
  }
  nowEquipIcon->Icon().SetupBasicParts(Icons::IconInfo::SimpleIconInfo(baseData.IconAssetBundleName()));
  // In the last stage only the present icon remains.
  evolvedEquipIcon->Host()->SetActive(static_cast<bool>(next));
  if (next) evolvedEquipIcon->Icon().SetupBasicParts(Icons::IconInfo::SimpleIconInfo(next->IconAssetBundleName()));
}

void EquipEvolveTab::DeleteEvolved() { baseRoot->GetComponent<WeaponStand>()->RemoveEvolved(); }

}  // namespace Radez::QV::UI
