/*
 * Runs the grids in which the player picks equipment, either one piece to grow or several to give
 * away. SetupScreen lets ChooseKind fix the kind and the sort order, OnStartMoveIn then fills the
 * grid through CreateCells and wires the buttons, and a tap goes first to CreateEquip for the
 * preview and then to OnTapped for the selection. The shared state is selectedEquips: a change of
 * selection ends in OnSelectionChanged, which brings the button, numbers and totals into line.
 * Decide passes the choice on to the growth screen or a popup, and sold or exchanged events build
 * the grid anew.
 */
#include "game/screens/equipment/EquipListScreens.h"

#include "engine/data/Localization.h"
#include "game/app/bundles/AssetBundleManager.h"
#include "game/data/account/Items.h"
#include "game/data/account/UserParams.h"
#include "game/data/equipment/EquipEvolutions.h"
#include "game/data/equipment/EquipGrowth.h"
#include "game/data/equipment/Equips.h"
#include "game/data/equipment/UserEquips.h"
#include "game/foundation/events/App.h"
#include "game/screens/equipment/DismantlePopups.h"
#include "game/screens/equipment/SlotExpansionPopup.h"
#include "game/screens/equipment/Smithy.h"
#include "game/screens/growth/models/Grower.h"
#include "game/screens/heroes/HeroBundles.h"
#include "game/screens/heroes/HeroPopup.h"
#include "game/screens/heroes/HeroScreens.h"
#include "game/screens/party/model/PartyEditModel.h"
#include "game/screens/party/stage/PartyListAlignController.h"
#include "game/screens/party/stage/StageMessages.h"
#include "game/ui/BGRotater.h"
#include "game/ui/WaitingUI.h"
#include "game/ui/menu/GlobalMenuUI.h"
#include "game/ui/popup/PopupManager.h"

namespace Radez::QV::UI {

// Only the three concrete screens are registered; their two base classes keep pure virtual methods
// and cannot be instantiated.
REGISTER(EquipSelectScreenPresenter)
REGISTER(EquipSellScreenPresenter)
REGISTER(EquipExchangeScreenPresenter)

using Engine::Localize;

namespace {

// Gives weapons and accessories of one screen separate keys, so that sorting one kind leaves the
// order of the other alone.
std::string SortKeyOf(const std::string& screenName, bool isWeapon) { return screenName + (isWeapon ? "Weapon" : "Accessory"); }

}  // namespace

// --- All three ---

void EquipListScreenPresenter::SetupScreen(bool, const ScreenArgument&) {
  CameraScreenModeChanged::Get(HeroCamera::ScreenType::EquipTop).PublishScene();
  // Paired with the call in OnEndMoveOut, which passes false for the same index when the player
  // goes back.
  BackgroundColorChange::Get(0, true).PublishScene();
}

// Has to run before CreateCells, which dereferences order. The selection is dropped because its
// columns belong to the kind shown before.
void EquipListScreenPresenter::ChooseKind(bool weapons, const std::string& sortKey) {
  isWeapon = weapons;
  selectedEquips.clear();
  order.emplace(sortKey, isWeapon ? ListOrder::Kind::Weapon : ListOrder::Kind::Accessory);
}

Routine EquipListScreenPresenter::OnStartMoveIn(bool isBack) {
  // Read before the cells are replaced, so that a player coming back lands on the page he left.
  const int lastPage = equipGridController.CurrentIndex();
  CreateCells();
  if (isBack) equipGridController.Snap(lastPage);
  ShowBoxSize();
  equipGridController.OnSelectColumnAsObservable()
      .Subscribe([this](const auto& tapped) {
        // The preview comes first and does not depend on the selection: a piece that is being
        // deselected, or refused because the limit is reached, is still shown.
        CreateEquip(tapped.first->UserEquip);
        OnTapped(tapped.first);
      })
      .AddTo(Disposable());
  sortFilterButton->OnClick().SelectMany([this] { return order->Edit(); }).Subscribe([this] { CreateCells(); }).AddTo(Disposable());
  WhenClicked(backButton, [this] { OnClickedBackButton(); });
  WhenClicked(decideButton, [this] { Decide(); });
  WhenClicked(expansionPossessionButton, [] { Popup::SlotExpansionPopup::Open(); });
  // The limit can change while the screen is open, for instance once the box has been expanded, so
  // it is written again whenever the user's parameters are reloaded.
  Postman::GlobalBroker().Receive<Events::UserParamsReloaded>().Subscribe([this] { ShowBoxSize(); }).AddTo(Disposable());
  // Closing the menu and loading the icons run side by side, and the move-in is over only when
  // both are done.
  co_await Engine::WhenAll(GlobalMenuUI::Instance()->CloseAll(GlobalMenuUIFadeType::Tween), HeroBundles::LoadEquipIcons());
}

Routine EquipListScreenPresenter::OnEndMoveIn(bool) {
  WaitingUI::Disable();
  co_return;
}

Routine EquipListScreenPresenter::OnEndMoveOut(bool isBack) {
  root->Clear();
  // Going forward leaves the background as it is; only going back undoes the change.
  if (isBack) BackgroundColorChange::Get(0, false).PublishScene();
  co_return;
}

void EquipListScreenPresenter::ShowBoxSize() const {
  maxPossessionNum->SetText(std::to_string(Models::UserParams::My()->Inventory()->Amount));
}

// Rebuilds the grid from what is owned now and carries the selection over by equip Id, since the
// columns themselves are new. A selected piece that was given away or is no longer listed finds no
// new column and so drops out.
void EquipListScreenPresenter::CreateCells() {
  const Equips owned = isWeapon ? Models::UserEquips::UserWeapons() : Models::UserEquips::UserAccessorys();
  std::vector<EquipGridColumn> columns;
  for (const auto equip : order->Arranged(Listed(owned))) {
    const auto before = std::ranges::find(selectedEquips, equip->Id, [](const EquipGridColumn& column) { return column->UserEquip->Id; });
    const bool isSelected = before != selectedEquips.end();
    // The old number travels with the piece. If 1, 2 and 3 were selected and 2 is gone, the new
    // columns carry 1 and 3, and the dismantling screens close the gap in OnSelectionChanged.
    columns.push_back(EquipGridColumnData::Of(equip, isSelected, !equip->UserPartyHeroEquips().empty(), order->Setting(),
                                              isSelected ? (*before)->SelectedNumber.Value() : 0,
                                              MarksEvolvable() && Grower(equip).IsEvolvable()));
  }
  equipGridController.Show(columns, isWeapon ? EmptyCell::AnyWeapon : EmptyCell::Accessories);
  sortLabel->SetText(order->SortTypeName());
  // Counts everything owned of this kind, including pieces that Listed or the filter keeps out of
  // the grid.
  nowPossessionNum->SetText(std::to_string(owned.size()));

  // Must follow Show: until then selectedEquips holds the old columns, which the loop above
  // searches. The preview and the selection display are then brought up to date even if nothing is
  // left selected.
  selectedEquips = equipGridController.SelectedColumns();
  CreateEquip(selectedEquips.empty() ? nullptr : selectedEquips.back()->UserEquip);
  OnSelectionChanged();
}

// Weapons are put on the stand and accessories appear as an icon. With null the status and icon
// are hidden, the hint appears, and the early return comes after Clear so that no earlier weapon
// stays on the stand.
void EquipListScreenPresenter::CreateEquip(const Models::RowPtr<Models::UserEquip>& equip) {
  equipStatusView.SetWeaponStatusAll(equip);
  statusRoot->SetActive(static_cast<bool>(equip));
  statusCard->SetSizeDelta(isWeapon ? weaponCardSize : accessoryCardSize);
  hint->SetActive(!equip);
  accessoryIcon->Host()->SetActive(equip && !isWeapon);
  root->Clear();
  if (!equip) return;
  if (isWeapon)
    root->Show(equip);
  else
    accessoryIcon->Icon().SetupBasicParts(Icons::IconInfo::SimpleIconInfo(equip->EquipEvolution()->IconAssetBundleName()));
}

// --- One to grow ---

void EquipSelectScreenPresenter::SetupScreen(bool isBack, const ScreenArgument& argument) {
  using Argument = Screens::EquipGrowupSelectArgument;
  // On the way back the kind is taken from isWeapon, which this presenter still holds, and the
  // argument is not looked at.
  const bool weapons = isBack ? isWeapon : dynamic_cast<const Argument&>(*argument).SelectedEquipType == Argument::EquipType::Weapon;
  ChooseKind(weapons, SortKeyOf(Name(), weapons));
  title->SetText(Localize(weapons ? "Words/WeaponGrowup" : "Words/AccessoryGrowup"));
  EquipListScreenPresenter::SetupScreen(isBack, argument);
}

// Accessories can only evolve.
EquipListScreenPresenter::Equips EquipSelectScreenPresenter::Listed(const Equips& owned) const {
  // Weapons all pass, while an accessory at its last evolution has nothing left to gain here and
  // is left out.
  return owned.Where([this](const Models::UserEquip& equip) { return isWeapon || !equip.IsMaxEvolve(); });
}

void EquipSelectScreenPresenter::OnTapped(const EquipGridColumn& column) {
  // The old selection is unmarked before the new column is marked. In this order a second tap on
  // the same piece leaves it selected.
  for (const EquipGridColumn& before : std::exchange(selectedEquips, {column})) before->SetSelected(false);
  column->SetSelected(true);
  OnSelectionChanged();
}

void EquipSelectScreenPresenter::Decide() {
  // Relies on a selection being there; OnSelectionChanged makes the decide button interactable
  // only while there is one.
  const auto equip = selectedEquips.front()->UserEquip;
  const Screens::GrowupType type = isWeapon ? Screens::NextGrowupOf(*equip) : Screens::GrowupType::Evolution;
  ChangeScreen(HeroScreens::EquipGrowup, true, std::make_shared<Screens::EquipGrowupArgument>(type, equip, isWeapon));
}

// --- Several to part with ---

Routine EquipDismantleScreenPresenter::OnStartMoveIn(bool isBack) {
  maxSelectedNumText->SetText(std::to_string(maxSelected));
  Broker& game = Postman::GlobalBroker();
  // Either event means that pieces have left the box. CreateCells removes them from the grid and
  // from the selection, and so also from the totals.
  Engine::Merge(game.Receive<Events::OnSoldEquips>().AsUnit(), game.Receive<Events::OnExchangedEquips>().AsUnit())
      .Subscribe([this] { CreateCells(); })
      .AddTo(Disposable());
  return EquipListScreenPresenter::OnStartMoveIn(isBack);
}

// Somebody may have lost his weapon.
Routine EquipDismantleScreenPresenter::OnStartMoveOut(bool) {
  partyListController->Refresh(false);
  co_return;
}

void EquipDismantleScreenPresenter::OnTapped(const EquipGridColumn& column) {
  // Deselecting is tried before the limit is checked, so it still works with the full number
  // selected. At the default limit of 10, an eleventh piece is ignored until another is tapped
  // off.
  if (std::erase(selectedEquips, column) > 0) {
    column->SetSelected(false);
    return OnSelectionChanged();
  }
  if (selectedEquips.size() >= maxSelected) return;
  const Models::UserEquip& equip = *column->UserEquip;
  (equip.UserPartyHeroEquips().empty() ? Engine::Return(true) : AskAboutWorn(equip))
      .Where([](bool isWanted) { return isWanted; })
      .Subscribe([this, column] {
        selectedEquips.push_back(column);
        OnSelectionChanged();
      })
      .AddTo(Disposable());
}

void EquipDismantleScreenPresenter::OnSelectionChanged() {
  EquipListScreenPresenter::OnSelectionChanged();
  int number = 0;
  // Numbers follow the order of the taps and are given out afresh each time: when the second of
  // three is removed, the third becomes 2. After the loop, number equals the count shown.
  for (const EquipGridColumn& column : selectedEquips) column->SetSelected(true, ++number);
  currentSelectedNumText->SetText(std::to_string(number));
}

EquipListScreenPresenter::Equips EquipDismantleScreenPresenter::Selected() const {
  Equips equips;
  for (const EquipGridColumn& column : selectedEquips) equips.Add(column->UserEquip);
  return equips;
}

// --- For gold ---

void EquipSellScreenPresenter::SetupScreen(bool isBack, const ScreenArgument& argument) {
  EquipDismantleScreenPresenter::SetupScreen(isBack, argument);
  // Entering always starts with weapons and an empty selection, even on the way back, to match the
  // tab set to 0 below.
  ChooseKind(true, SortKeyOf(Name(), true));
  tabGroup->InitializeTab(0);
  tabGroup->CurrentTabIndex()
      .SkipCurrent()
      .Subscribe([this](int tab) {
        ChooseKind(tab == 0, SortKeyOf(Name(), tab == 0));
        CreateCells();
      })
      .AddTo(Disposable());
}

void EquipSellScreenPresenter::CreateEquip(const Models::RowPtr<Models::UserEquip>& equip) {
  EquipDismantleScreenPresenter::CreateEquip(equip);
  // Comes after the base call, which fills the same status view with the general values.
  equipStatusView.SetEquipSellStatus(equip);
}

void EquipSellScreenPresenter::OnSelectionChanged() {
  EquipDismantleScreenPresenter::OnSelectionChanged();
  const SellPrice price = SellPrice::Of(Selected());
  totalSellPriceGold->SetText(std::to_string(price.Gold));
  totalSellPricePoint->SetText(std::to_string(price.AwakeSellPoint));
}

Observable<bool> EquipSellScreenPresenter::AskAboutWorn(const Models::UserEquip& equip) const {
  return HeroPopup::CheckEquippedAsObservable(equip.UserPartyHeroEquips(), Localize("Words/ConfirmSell"),
                                              Localize("Messages/EquipSell_Check_Description"));
}

void EquipSellScreenPresenter::Decide() {
  // The party model goes along because the popup takes worn pieces off their parties before it
  // gives them away.
  Popup::Show<Popup::EquipSellPopup>({partyEditModel, Selected()}).Subscribe().AddTo(Disposable());
}

// --- For materials ---

void EquipExchangeScreenPresenter::SetupScreen(bool isBack, const ScreenArgument& argument) {
  EquipDismantleScreenPresenter::SetupScreen(isBack, argument);
  // Coming back keeps the exchange type, the sort order and the selection; CreateCells later drops
  // whatever is no longer owned.
  if (isBack) return;
  selectedExchangeType = dynamic_cast<const Screens::EquipExchangeArgument&>(*argument).SelectedDismantleType;
  // The bare screen name is enough as a sort key, since only weapons are listed here.
  ChooseKind(true, Name());
  title->SetText(ExchangeTerms::Title(selectedExchangeType));
}

Routine EquipExchangeScreenPresenter::OnStartMoveIn(bool isBack) {
  co_await EquipDismantleScreenPresenter::OnStartMoveIn(isBack);
  std::vector<std::string> icons;
  // Covers all owned weapons rather than the selected ones, so that the material icons for any
  // later choice are loaded before the move-in ends.
  for (const auto yield : YieldOf(Models::UserEquips::UserWeapons(), selectedExchangeType))
    icons.push_back(yield->Item()->IconAssetBundleName());
  co_await AssetManagements::AssetBundleManager::Instance().LoadAll(icons);
}

Observable<bool> EquipExchangeScreenPresenter::AskAboutWorn(const Models::UserEquip& equip) const {
  return HeroPopup::CheckEquippedAsObservable(
      equip.UserPartyHeroEquips(), Localize("Words/ConfirmExchange"),
      Localize("Messages/EquipTraining_Check_Equipped_Description", ExchangeTerms::Material(selectedExchangeType)));
}

void EquipExchangeScreenPresenter::Decide() {
  // The third value picks the constructor for materials; without it the data would describe a sale
  // for gold.
  Popup::Show<Popup::EquipExchangePopup>({partyEditModel, Selected(), selectedExchangeType}).Subscribe().AddTo(Disposable());
}

}  // namespace Radez::QV::UI
