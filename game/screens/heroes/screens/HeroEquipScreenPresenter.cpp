#include "game/screens/heroes/screens/HeroEquipScreenPresenter.h"

#include "game/data/account/Items.h"
#include "game/data/account/UserParams.h"
#include "game/data/equipment/UserEquips.h"
#include "game/data/heroes/Heroes.h"
#include "game/data/heroes/UserHeroes.h"
#include "game/foundation/events/App.h"
#include "game/screens/equipment/SlotExpansionPopup.h"
#include "game/screens/heroes/HeroBundles.h"
#include "game/screens/heroes/HeroPopup.h"
#include "game/screens/heroes/HeroRequest.h"
#include "game/screens/party/stage/StageMessages.h"
#include "game/ui/icons/SpritePackages.h"
#include "game/ui/menu/GlobalMenuUI.h"

namespace Radez::QV::UI {

REGISTER(HeroEquipScreenPresenter)

void HeroEquipScreenPresenter::SetupScreen(bool /*isBack*/, const ScreenArgument& argument) {
  const auto& given = dynamic_cast<const Screens::HeroEquipArgument&>(*argument);
  if (given.IsNeedResetModel) model->Reset(partyListController->FocusParty());
  targetHero = given.UserHero;
  mannequinCharacter = given.MannequinCharacter;
  isRequestAPI = given.IsRequestAPI;
  targetIndex = model->GetIndex(targetHero);
  snapshot = model->SubmissionBundles();
  beforeChanged = model->Changed();
  if (!weaponOrder) {
    weaponOrder.emplace(Name() + "Weapon", ListOrder::Kind::Weapon);
    accessoryOrder.emplace(Name() + "Accessory", ListOrder::Kind::Accessory);
  }
  FocusHero::Get(HeroCamera::HeroFocusType::Equip, mannequinCharacter, partyListController->GetPosition(targetIndex)).PublishScene();
  specView.SetHeroSpecWithParameter(targetHero);
  equipGridController.Empty()->SetModel(model);
}

Routine HeroEquipScreenPresenter::OnStartMoveIn(bool /*isBack*/) {
  tabGroup->InitializeTab(0);
  tabGroup->CurrentTabIndex().Subscribe([this] { CreateCells(); }).AddTo(Disposable());
  BindControls();
  co_await GlobalMenuUI::Instance()->CloseAll(GlobalMenuUIFadeType::Tween);
  co_await HeroBundles::DownloadOwned();
  co_await HeroBundles::LoadEquipIcons();
}

Routine HeroEquipScreenPresenter::OnStartMoveOut(bool /*isBack*/) {
  if (const auto standing = ModelOf(mannequinCharacter)) standing->ResetRotate();
  return {};
}

void HeroEquipScreenPresenter::BindControls() {
  equipGridController.OnSelectColumnAsObservable()
      .Subscribe([this](const EquipGridColumn& column, const Ref<EquipGridColumnView>&) { Choose(column); })
      .AddTo(Disposable());
  model->OnWeaponChangeAsObservable()
      .Subscribe(
          [](const PartyEditModel::OnWeaponChangeParameter& change) { WeaponChange::Get(change.Index, change.Weapon).PublishScene(); })
      .AddTo(Disposable());
  sortFilterButton->OnClick().SelectMany([this] { return CurrentOrder().Edit(); }).Subscribe([this] { CreateCells(); }).AddTo(Disposable());
  WhenClicked(backButton, [this] { OnClickedBackButton(); });
  WhenClicked(expansionPossessionButton, [] { Popup::SlotExpansionPopup::Open(); });
  WhenClicked(decideButton, [this] {
    if (isRequestAPI)
      SaveAndLeave();
    else
      Leave();
  });
  Postman::GlobalBroker()
      .Receive<Events::UserParamsReloaded>()
      .AsUnit()
      .StartWith({})
      .Subscribe([this] { maxPossessionNum->SetText(std::to_string(Models::UserParams::My()->Inventory()->Amount)); })
      .AddTo(Disposable());
  Mannequin::BindTouchArea(heroClickArea, [this] { return ModelOf(mannequinCharacter); }).AddTo(Disposable());
}

// --- The list ---

void HeroEquipScreenPresenter::CreateCells() {
  const bool isWeapon = IsWeaponTab();
  const auto owned = isWeapon ? targetHero->EquippableWeapons() : Models::UserEquips::UserAccessorys();
  const std::uint8_t type = isWeapon ? targetHero->Hero()->JobType : EmptyCell::Accessories;

  std::vector<EquipGridColumn> columns;
  for (const auto equip : CurrentOrder().Arranged(owned))
    columns.push_back(EquipGridColumnData::Of(equip, model->IsHeroHaveEquip(targetHero, equip, isWeapon),
                                              model->ContainsHeroExceptTarget(targetHero, equip, isWeapon), CurrentOrder().Setting()));
  equipGridController.Show(columns, type);
  equipStatusView.SetHeroEquipStatusAll(model->EditBundle(targetIndex).Equip(isWeapon).Value());
  sortLabel->SetText(CurrentOrder().SortTypeName());
  nowPossessionNum->SetText(std::to_string(owned.size()));
  possessionMarkIcon->SetSprite(SpritePackageManager::Instance().FindSprite(SpritePackageHash::EquipMarkIcons, type));
}

Routine HeroEquipScreenPresenter::Choose(EquipGridColumn column) {
  if (co_await HeroPopup::CheckOverwriteAsObservable(column->UserEquip, model, targetHero) != true) co_return;
  model->InsertEquip(targetIndex, column->UserEquip, column->UserEquip->IsWeapon());
  for (const EquipGridColumn& each : equipGridController.Columns()) each->SetSelected(each == column);
  column->IsEquippedInParty.Set(false);
  equipStatusView.SetHeroEquipStatusAll(column->UserEquip);
}

// --- Leaving ---

void HeroEquipScreenPresenter::OnClickedBackButton() { AskAndLeave(); }

Routine HeroEquipScreenPresenter::AskAndLeave() {
  if (isRequestAPI) {
    const std::optional<bool> isSaved = co_await HeroPopup::CheckTransitionIfPartyChanged(model, false, true);
    if (!isSaved) co_return;
    if (*isSaved) co_return co_await SaveAndLeave();
  }
  RestoreSnapshot();
  Leave();
}

Routine HeroEquipScreenPresenter::SaveAndLeave() {
  if (co_await HeroRequest::ExecutePartyRequest(model)) Leave();
}

void HeroEquipScreenPresenter::RestoreSnapshot() {
  for (const HeroEquipSubmissionBunlde& member : snapshot) {
    const int slot = model->GetIndex(member.UserHero);
    model->InsertEquip(slot, member.UserEquipWeapon, true);
    model->InsertEquip(slot, member.UserEquipAccessory, false);
  }
  model->SetChanged(beforeChanged);
}

void HeroEquipScreenPresenter::Leave() {
  // Saving gives the members new rows.
  if (isRequestAPI) {
    const auto members = Models::UserParties::First<&Models::UserParty::Id>(model->EditUserPartyId())->UserPartyHeroes();
    mannequinCharacter->SetUserPartyHero(
        members.First([this](const Models::UserPartyHero& each) { return each.UserHeroId == targetHero->Id; }));
  }
  ScreenPresenterBase::OnClickedBackButton();
}

}  // namespace Radez::QV::UI
