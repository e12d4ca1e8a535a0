/*
 * Shows equipment in a grid whose marks follow the state of its columns. The screen and the views
 * share each column by pointer, so a change of selection, number or party use made on the column
 * reaches the view through its subscription, with no refresh of the cells. The controller keeps no
 * list of what is selected but works it out from the columns when asked.
 */
#include "game/screens/heroes/lists/EquipGrid.h"

#include "game/data/equipment/UserEquips.h"

namespace Radez::QV::UI {

REGISTER(EquipGridColumnView)
REGISTER(EquipGridCellView)

EquipGridColumn EquipGridColumnData::Of(Models::RowPtr<Models::UserEquip> equip, bool isSelected, bool isEquipped,
                                        std::shared_ptr<const SortFilterSetting> setting, int selectedNumber, bool evolvable) {
  // Only the plain members are given here; the reactive ones start from their defaults and are set
  // below.
  const auto column = std::make_shared<EquipGridColumnData>(EquipGridColumnData{std::move(equip), std::move(setting), evolvable});
  column->SetSelected(isSelected, selectedNumber);
  column->IsEquippedInParty.Set(isEquipped);
  return column;
}

void EquipGridColumnView::OnInitialize(const EquipGridColumn& data) {
  draggable.Initialize(data->UserEquip, screenRoot);
  iconView->Icon().SetupBasicParts(IconOf(*data->UserEquip));
  parameterLabel.SetParameter(*data->UserEquip, *data->Setting);
  evolvable->SetActive(data->Evolvable);
  // SetSelected changes two properties one after the other, so the marks may be drawn in between
  // with the old number. Each run reads all three values, and the last one leaves them right.
  Merge(data->IsSelected.AsUnit(), data->SelectedNumber.AsUnit(), data->IsEquippedInParty.AsUnit())
      .Subscribe([this, data] { ShowMarks(*data); })
      .AddTo(marks);
}

void EquipGridColumnView::ShowMarks(const EquipGridColumnData& data) const {
  selectedLabel->SetActive(data.IsSelected.Value());
  // A selected piece shows only the mark of selection, even when it is also equipped.
  equipLabel->SetActive(data.IsEquippedInParty.Value() && !data.IsSelected.Value());
  // Numbers start from 1, so 0 hides the number: a piece can be selected without one.
  numberRoot->SetActive(data.SelectedNumber.Value() > 0);
  selectedNumber->SetText(std::to_string(data.SelectedNumber.Value()));
}

void EquipGridScrollerController::Show(const std::vector<EquipGridColumn>& columns, std::uint8_t equipType) {
  Empty()->SetText(false, equipType);
  ShowColumns(columns);
}

// Pieces are compared by Id. Columns that are not in the given party have their mark taken away,
// so an empty list clears them all.
void EquipGridScrollerController::RefreshCells(const Models::RowList<Models::UserEquip>& inParty) {
  for (const EquipGridColumn& column : Columns())
    column->IsEquippedInParty.Set(
        static_cast<bool>(inParty.First([&](const Models::UserEquip& equip) { return equip.Id == column->UserEquip->Id; })));
}

std::vector<EquipGridColumn> EquipGridScrollerController::SelectedColumns() const {
  std::vector<EquipGridColumn> selected = Columns();
  std::erase_if(selected, [](const EquipGridColumn& column) { return !column->IsSelected.Value(); });
  // Columns numbered 3 and 1 come out as 1, 3. The sort is stable, so where all numbers are 0 the
  // order of the list remains.
  std::ranges::stable_sort(selected, {}, [](const EquipGridColumn& column) { return column->SelectedNumber.Value(); });
  return selected;
}

// The one with the highest number, or null when nothing is selected. Among equal numbers it is the
// one furthest down the list.
EquipGridColumn EquipGridScrollerController::LastSelectedColumn() const {
  const std::vector<EquipGridColumn> selected = SelectedColumns();
  return selected.empty() ? nullptr : selected.back();
}

}  // namespace Radez::QV::UI
