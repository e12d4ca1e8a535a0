#pragma once
// The player's weapons or accessories, page by page: a copy of templates/heroes/EquipGrid that is named like its field. The screen decides
// what can be selected, and says so to the entries; their marks follow.
#include "game/screens/heroes/lists/DragIcons.h"
#include "game/screens/heroes/lists/OwnedGrid.h"
#include "game/ui/SortedParameterLabel.h"

namespace Radez::QV::UI {

struct EquipGridColumnData {
  static std::shared_ptr<EquipGridColumnData> Of(Models::RowPtr<Models::UserEquip> equip, bool isSelected, bool isEquipped,
                                                 std::shared_ptr<const SortFilterSetting> setting, int selectedNumber = 0,
                                                 bool evolvable = false);
  void SetSelected(bool isSelected, int number = 0) const {
    IsSelected.Set(isSelected);
    SelectedNumber.Set(number);
  }

  Models::RowPtr<Models::UserEquip> UserEquip;
  std::shared_ptr<const SortFilterSetting> Setting;
  bool Evolvable = false;
  ReactiveProperty<bool> IsSelected{false};
  ReactiveProperty<int> SelectedNumber{0};  // its place among several that are selected, from 1
  ReactiveProperty<bool> IsEquippedInParty{false};
};
using EquipGridColumn = std::shared_ptr<EquipGridColumnData>;

class EquipGridColumnView : public GridColumnViewBase<EquipGridColumn> {
  FIELDS(EquipGridColumnView, (Ref<Icons::IconView>, iconView), (SortedParameterLabel, parameterLabel), (Ref<SceneObject>, selectedLabel),
         (Ref<SceneObject>, equipLabel), (Ref<SceneObject>, numberRoot), (Ref<Engine::Label>, selectedNumber),
         (EquipDraggableIcon, draggable), (Ref<SceneObject>, evolvable))

public:
  void SetScreenRoot(const Ref<SceneObject>& root) { screenRoot = root; }
  void OnInitialize(const EquipGridColumn& data) override;

private:
  void ShowMarks(const EquipGridColumnData& data) const;

  Ref<SceneObject> screenRoot;
  SubscriptionSlot marks;
};

class EquipGridCellView : public GridCellViewBase<EquipGridColumnView, EquipGridColumn> {
  FIELDS(EquipGridCellView)
};

class EquipGridScrollerController : public OwnedGrid<EquipGridCellView> {
public:
  // From the first page. The type is what the list says it lacks when it is empty: see EmptyCell.
  void Show(const std::vector<EquipGridColumn>& columns, std::uint8_t equipType);
  void RefreshCells(const Models::RowList<Models::UserEquip>& inParty);

  // Those that are selected now, in the order of their numbers.
  std::vector<EquipGridColumn> SelectedColumns() const;
  EquipGridColumn LastSelectedColumn() const;
};

}  // namespace Radez::QV::UI
