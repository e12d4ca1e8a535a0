#pragma once
#include "game/screens/heroes/lists/EmptyCell.h"
#include "game/ui/lists/GridScrollerControllerBase.h"

namespace Radez::QV::UI {

// What the lists of the player's heroes and of his equipment have in common. They turn their pages by themselves, under the finger.
template <class TCellView>
class OwnedGrid : public GridScrollerControllerBase<TCellView> {
  using Base = GridScrollerControllerBase<TCellView>;

public:
  // From now on things can be lifted with a long tap, and dragged about inside that object. Before the list is shown.
  void AllowDragging(const Ref<SceneObject>& root) { screenRoot = root; }
  const Ref<EmptyCell>& Empty() const { return empty; }

  int CurrentIndex() const { return this->scroller->EndDataIndex(); }
  void Snap(int page) { this->scroller->SnapTo(std::clamp(page, 0, std::max(this->CellCount() - 1, 0)), true); }

  const std::vector<typename Base::ColumnData>& Columns() const { return shown; }  // of all pages

protected:
  FIELDS(OwnedGrid, (Ref<EmptyCell>, empty))

  void ShowColumns(const std::vector<typename Base::ColumnData>& columns) {
    shown = columns;
    this->Initialize();
    this->Register(this->CreateCells(columns));
    empty->SetEnabled(columns.empty());
  }
  void SetupBeforeInitializeCell(const typename Base::CellData&, TCellView& page) override {
    for (const auto& column : page.ColumnViews()) column->SetScreenRoot(screenRoot);
  }

private:
  std::vector<typename Base::ColumnData> shown;
  Ref<SceneObject> screenRoot;
};

}  // namespace Radez::QV::UI
