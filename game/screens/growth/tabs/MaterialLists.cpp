/*
 * Fills two kinds of material list: cells the player picks from with an add and a remove button,
 * and plain rows that set what he has against what is needed. A picking cell keeps no count of its
 * own. It publishes each step as a scene event, and redraws when the item's Amount or the flag for
 * adding changes. The scroller controller takes that flag from the scene and hands the same
 * property to each cell it fills.
 */
#include "game/screens/growth/tabs/MaterialLists.h"

#include "game/data/account/Items.h"
#include "game/data/account/UserItems.h"
#include "game/screens/growth/models/MaterialIcons.h"
#include "game/screens/heroes/items/ItemDetailPopup.h"
#include "game/ui/popup/PopupManager.h"

namespace Radez::QV::UI {

REGISTER(MaterialIcon)
REGISTER(GrowupItemCellView)
REGISTER(EvolveItemCellView)
REGISTER(EvolveItemsView)

void MaterialIcon::OnCreated() {
  GetComponent<Engine::Button>()
      ->OnClick()
      .Where([this] { return static_cast<bool>(item); })
      .SelectMany([this] {
        return Popup::Show<Popup::ItemDetailPopup>({item, GetComponent<Icons::IconView>()->Icon().Shown()});
      })
      .Subscribe()
      .AddTo(this);
}

void MaterialIcon::Show(Models::RowPtr<Models::Item> shown, const Icons::IconInfo& picture) {
  item = std::move(shown);
  GetComponent<Icons::IconView>()->Icon().SetupBasicParts(picture);
}

// --- To choose from ---

void GrowupItemCellView::OnCreated() {
  ScrollerCellViewBase::OnCreated();
  buttons.Bind(setting, addButton, removeButton, [this](int change) { return FluctuationSelectedAmount(change); });
}

void GrowupItemCellView::OnDisabled() {
  ScrollerCellViewBase::OnDisabled();
  buttons.Release();
  following.Clear();
}

void GrowupItemCellView::SetData(const GrowupItem& data, const ReadOnlyProperty<bool>& canAddItem) {
  cellData = data;
  itemName->SetText(data.Item->Name);
  iconView->Show(data.Item, MaterialIcons::Of(*data.Item));
  Engine::CombineLatest(Observable<std::int64_t>(data.Amount), Observable<bool>(canAddItem))
      .Subscribe([this](std::int64_t chosen, bool canAdd) { RefreshSelectedAmount(chosen, canAdd); })
      .AddTo(following);
}

// The step is only announced here; changing Amount is left to whoever receives the event. Amount
// is read after that, and the result says whether it lies strictly between none and all: with a
// maximum of 5, an amount of 4 gives true, 5 or 0 gives false.
bool GrowupItemCellView::FluctuationSelectedAmount(int change) const {
  if (!cellData.UserItem) return false;
  GrowupItemSelectedEvent::Get(cellData.UserItem, change).PublishScene();
  return cellData.Amount.Value() > 0 && cellData.Amount.Value() < cellData.MaxAmout();
}

// Of 5 pieces with 2 chosen, the labels read 2 and 3. Taking back depends on the choice alone, so
// it still works when canAddItem is false.
void GrowupItemCellView::RefreshSelectedAmount(std::int64_t chosen, bool canAddItem) const {
  selectedAmount->SetText(std::to_string(chosen));
  amount->SetText(std::to_string(cellData.MaxAmout() - chosen));
  chosenMark->SetActive(chosen > 0);
  removeButton->SetInteractable(chosen > 0);
  addButton->SetInteractable(canAddItem && chosen < cellData.MaxAmout());
}

void GrowupItemScrollerController::Initialize() {
  ScrollerControllerBase::Initialize();
  // Without this, a second Initialize would leave the earlier subscriptions running beside the new
  // ones.
  listening.Clear();
  Postman::SceneBroker()
      .Receive<OnChangeLongTapStatus>()
      .TakeUntilDestroyed(scroller)
      .Subscribe([this](const auto& status) { scroller->Scroll()->SetEnabled(!status.IsLongTaping()); })
      .AddTo(listening);
  Postman::SceneBroker()
      .Receive<OnChangeCanAddItemStatus>()
      .Subscribe([this](const auto& status) { canAddItem.Set(status.CanAddItem()); })
      .AddTo(listening);
}

// --- Asked for ---

void EvolveItemCellView::Initialize(const EvolveItem& item) {
  iconView->Show(item.Item, item.IconInfo);
  needAmountText->SetText(std::to_string(item.NeedAmount));
  amountText->SetText(std::to_string(item.Amount));
  // Either colour is set outright, since a cell that is filled again may still wear the other one.
  amountText->SetColor(item.IsShort() ? nonItemTextColor : originColor);
}

// Cells are made up to the longest list so far and then kept. After three items, a list of two
// hides the third cell, and an empty list hides them all.
void EvolveItemsView::Initialize(const std::vector<EvolveItem>& data) {
  while (cells.size() < data.size()) cells.push_back(Engine::Instantiate(cellView, Transform()));
  for (std::size_t index = 0; index < cells.size(); ++index) {
    cells[index]->Host()->SetActive(index < data.size());
    if (index < data.size()) cells[index]->Initialize(data[index]);
  }
}

}  // namespace Radez::QV::UI
