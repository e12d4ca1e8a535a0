/*
 * Fills the bag popup: the chosen tab decides which stacks ShowList gets, ShowList sorts them,
 * drops the used up ones and hands the rest to the scroller, and a cell then draws its stack.
 * Name, description and picture come from the stack's Item row, and only the count from the stack
 * itself. IconOfStack serves both the loading of pictures and the drawing of a cell, so both ask
 * for the same picture.
 */
#include "game/screens/heroes/items/PossessionItemsPopup.h"

#include "game/data/account/Items.h"
#include "game/data/account/UserItems.h"
#include "game/ui/icons/Pictures.h"

namespace Radez::QV::UI {

REGISTER(PossessionItemCellView)

namespace {

Icons::IconInfo IconOfStack(const Models::UserItem& stack) {
  const auto item = stack.Item();
  return Icons::IconInfo::ItemIconInfo(item->IconAssetBundleName(), Icons::Icon::ValueType::Amount, std::to_string(stack.Amount),
                                       item->Rarity);
}

// Materials stand in the order in which the player comes to need them, supplies by their ids alone.
Models::SortKey PlaceInBag(const Models::UserItem& stack) {
  using enum Protocol::ItemType;
  static constexpr Protocol::ItemType order[] = {HeroEnhance, EquipEnhance, HeroEvolve, HeroAwake, EquipAwake};
  // A type that is not in the list gets its length, 5, as rank and stands after all materials.
  // EquipEnhance with id 40 gives {1, 40} and comes before HeroEvolve with id 7, {2, 7}.
  const auto rank = std::ranges::find(order, static_cast<Protocol::ItemType>(stack.Item()->ItemType)) - std::begin(order);
  return {static_cast<std::uint64_t>(rank), stack.ItemId};
}

}  // namespace

void PossessionItemCellView::SetData(const Models::RowPtr<Models::UserItem>& stack) const {
  iconView->Icon().SetupBasicParts(IconOfStack(*stack));
  nameText->SetText(stack->Item()->Name);
  description->SetText(stack->Item()->Description);
}

namespace Popup {

REGISTER(PossessionItemsPopup)

void PossessionItemsPopup::Initialize(const PopupInitializeBaseData& /*data*/) {
  // The scroller has to be ready before the tabs are listened to, since ShowList registers its
  // cells there.
  scrollerController.Initialize();
  tabGroup->InitializeTab(0);
  tabGroup->CurrentTabIndex()
      .Subscribe([this](int tab) { ShowList(tab == 0 ? Models::UserItems::CommonItems() : Models::UserItems::MaterialItems()); })
      .AddTo(Disposables());
}

void PossessionItemsPopup::ShowList(const Models::RowList<Models::UserItem>& stacks) {
  std::vector<Models::RowPtr<Models::UserItem>> cells;
  std::vector<Icons::IconInfo> icons;
  for (const auto stack : stacks.OrderBy(PlaceInBag)) {
    if (stack->Amount == 0) continue;  // used up
    cells.push_back(stack);
    icons.push_back(IconOfStack(*stack));
  }
  // The cells are registered without waiting for the pictures.
  LoadPictures(icons).Subscribe().AddTo(Disposables());
  // Asked before the move below, after which cells no longer tells whether anything was found.
  emptyCaution->SetActive(cells.empty());
  scrollerController.Register(std::move(cells));
}

}  // namespace Popup
}  // namespace Radez::QV::UI
