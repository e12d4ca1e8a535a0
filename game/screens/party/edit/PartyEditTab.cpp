/*
 * Fills the lists of heroes, weapons and accessories beside the party. The derived tabs prepare
 * their grid and then call Begin, which holds the shared part: the count, the sort button and the
 * first filling through RefreshGridController. After that there are two ways to update: a new
 * sorting rebuilds all columns, while an edit of the party only renews the marks through
 * RefreshScrollerCells.
 */
#include "game/screens/party/edit/PartyEditTab.h"

#include "game/data/account/Items.h"
#include "game/data/account/UserParams.h"
#include "game/data/equipment/UserEquips.h"
#include "game/data/heroes/UserHeroes.h"
#include "game/foundation/events/App.h"
#include "game/screens/equipment/SlotExpansionPopup.h"
#include "game/ui/icons/SpritePackages.h"

namespace Radez::QV::UI {

REGISTER(HeroPartyEditTab)
REGISTER(EquipPartyEditTab)

void PartyEditTab::Begin(const Ref<PartyEditModel>& edited, ListOrder::Kind kind, std::size_t ownedCount, Subscriptions& whileShown) {
  // Model and order have to be set before the subscription below, which fills the grid at once and
  // reads both.
  model = edited;
  // Made anew at each entry, under the name by which this tab's sort and filter settings are told
  // apart.
  order.emplace(sortFilterSettingName, kind);
  nowPossessionNum->SetText(std::to_string(ownedCount));
  sortFilterButton->OnClick()
      .SelectMany([this] { return order->Edit(); })
      .StartWith({})
      .Subscribe([this] {
        RefreshGridController();
        sortLabel->SetText(order->SortTypeName());
      })
      .AddTo(whileShown);
}

// --- Heroes ---

void HeroPartyEditTab::Initialize(const Ref<PartyEditModel>& edited, const Ref<SceneObject>& screenRoot, Subscriptions& whileShown) {
  // Dragging and the empty cell are set up first, because Begin already shows the columns.
  heroGridController.AllowDragging(screenRoot);
  heroGridController.Empty()->SetModel(edited);
  Begin(edited, ListOrder::Kind::Hero, Models::UserHeroes::All().size(), whileShown);
}

void HeroPartyEditTab::RefreshGridController() {
  std::vector<HeroGridColumn> columns;
  // The order decides which heroes appear and in what sequence; the party only decides how they
  // are marked.
  for (const auto hero : order->Arranged(Models::UserHeroes::All()))
    columns.push_back(HeroGridColumnData::Of(hero, model->ContainsHero(hero), order->Setting(), false));
  heroGridController.Show(columns);
}

void HeroPartyEditTab::RefreshScrollerCells() {
  // The grid gets just the heroes now in the party and renews its cells by them, without sorting
  // or filtering again.
  Models::RowList<Models::UserHero> members;
  for (const UserHeroPtr& hero : model->Heroes()) members.Add(hero);
  heroGridController.RefreshCells(members);
}

// --- Weapons and accessories ---

void EquipPartyEditTab::Initialize(const Ref<PartyEditModel>& edited, const Ref<SceneObject>& screenRoot, Subscriptions& whileShown) {
  equipGridController.AllowDragging(screenRoot);
  equipGridController.Empty()->SetModel(edited);
  // One class serves both equipment tabs; `isWeapon`, set on the component, chooses the order, the
  // owned items and the icons.
  Begin(edited, isWeapon ? ListOrder::Kind::Weapon : ListOrder::Kind::Accessory, Owned().size(), whileShown);
  constexpr int sword = 1;
  possessionMarkIcon->SetSprite(
      SpritePackageManager::Instance().FindSprite(SpritePackageHash::EquipMarkIcons, isWeapon ? sword : EmptyCell::Accessories));
  possessionMarkIcon->SetEnabled(true);
  ShowCapacity();
  // The capacity is written once above and again whenever the user's parameters are reloaded; the
  // expansion button itself only opens its popup.
  Postman::GlobalBroker().Receive<Events::UserParamsReloaded>().Subscribe([this] { ShowCapacity(); }).AddTo(whileShown);
  expansionPossessionButton->OnClick().Subscribe([] { Popup::SlotExpansionPopup::Open(); }).AddTo(whileShown);
}

Models::RowList<Models::UserEquip> EquipPartyEditTab::Owned() const {
  return isWeapon ? Models::UserEquips::UserWeapons() : Models::UserEquips::UserAccessorys();
}

void EquipPartyEditTab::ShowCapacity() const { maxPossessionNum->SetText(std::to_string(Models::UserParams::My()->Inventory()->Amount)); }

void EquipPartyEditTab::RefreshGridController() {
  std::vector<EquipGridColumn> columns;
  // Owned() is asked again at each rebuild, so the list is always drawn from the present inventory
  // of its kind.
  for (const auto equip : order->Arranged(Owned()))
    columns.push_back(EquipGridColumnData::Of(equip, false, model->ContainsEquip(equip, isWeapon), order->Setting()));
  equipGridController.Show(columns, isWeapon ? EmptyCell::AnyWeapon : EmptyCell::Accessories);
}

void EquipPartyEditTab::RefreshScrollerCells() {
  Models::RowList<Models::UserEquip> carried;
  for (const HeroEquipEditBundle& slot : model->EditBundles())
    if (const UserEquipPtr& equip = slot.Equip(isWeapon).Value()) carried.Add(equip);
  equipGridController.RefreshCells(carried);
}

}  // namespace Radez::QV::UI
