#pragma once
// The player's heroes, page by page. A screen places a copy of templates/heroes/HeroGrid that is named like its field:
//
//   std::vector<HeroGridColumn> columns;
//   for (const auto hero : order.Arranged(UserHeroes::All()))
//     columns.push_back(HeroGridColumnData::Of(hero, false, order.Setting(), false));
//   heroGridController.Show(columns);
#include "game/screens/heroes/lists/DragIcons.h"
#include "game/screens/heroes/lists/OwnedGrid.h"
#include "game/ui/SortedParameterLabel.h"

namespace Radez::QV::UI {

struct HeroGridColumnData {
  static std::shared_ptr<HeroGridColumnData> Of(Models::RowPtr<Models::UserHero> hero, bool isInParty,
                                                std::shared_ptr<const SortFilterSetting> setting, bool evolvable) {
    return std::make_shared<HeroGridColumnData>(HeroGridColumnData{std::move(hero), isInParty, std::move(setting), evolvable});
  }

  Models::RowPtr<Models::UserHero> UserHero;
  bool IsInParty = false;  // he is grey then, and cannot be touched
  std::shared_ptr<const SortFilterSetting> Setting;
  bool Evolvable = false;
  ReactiveProperty<bool> IsSelected{false};
};
using HeroGridColumn = std::shared_ptr<HeroGridColumnData>;

class HeroGridColumnView : public GridColumnViewBase<HeroGridColumn> {
  FIELDS(HeroGridColumnView, (Ref<Icons::IconView>, iconView), (SortedParameterLabel, parameterLabel), (Ref<SceneObject>, selectedLabel),
         (HeroDraggableIcon, draggable), (Ref<SceneObject>, evolvable))

public:
  void SetScreenRoot(const Ref<SceneObject>& root) { screenRoot = root; }
  void OnInitialize(const HeroGridColumn& data) override;
  void OnRefresh(const HeroGridColumn& data) override;

private:
  Ref<SceneObject> screenRoot;
  SubscriptionSlot selection;
};

class HeroGridCellView : public GridCellViewBase<HeroGridColumnView, HeroGridColumn> {
  FIELDS(HeroGridCellView)
};

class HeroGridScrollerController : public OwnedGrid<HeroGridCellView> {
public:
  void Show(const std::vector<HeroGridColumn>& columns);  // from the first page
  void RefreshCells(const Models::RowList<Models::UserHero>& inParty);
};

}  // namespace Radez::QV::UI
