#include "game/ui/lists/ScrollerControllerBase.h"

#include "game/foundation/events/App.h"

namespace Radez::QV::UI {

void ScrollerController::InitializeScroller() {
  scroller->Initialize();
  scroller->SetDataSource(this);
  scroller->ClearAll();
}

void ScrollerController::Reload(const Ref<ScrollerCellViewBase>& cellViewPrefab, bool isRefreshActiveCellViews, float scrollPosition) {
  scroller->ClearAll();
  scroller->ReloadData(scrollPosition);
  scroller->RefreshVisibleRange();
  if (cellViewPrefab) Events::ScrollerElementsTweenPlay::Get(cellViewPrefab->CellIdentifier()).PublishGlobal();
  if (isRefreshActiveCellViews) scroller->RefreshActiveCellViews();
}

float ScrollerController::SizeOf(const ScrollerCellViewBase& cellViewPrefab) const {
  return scroller->Direction() == Engine::ListDirection::Horizontal ? cellViewPrefab.CellWidth() : cellViewPrefab.CellHeight();
}

ReadOnlyProperty<bool> ScrollerController::IsScrolling() const {
  return scroller->OnScrollingChanged().ToProperty(scroller->IsScrolling());
}
ReadOnlyProperty<bool> ScrollerController::IsTweening() const { return scroller->OnTweeningChanged().ToProperty(scroller->IsTweening()); }
ReadOnlyProperty<bool> ScrollerController::IsMoving() const {
  return Engine::CombineLatest<bool, bool>(IsScrolling(), IsTweening())
      .Select([](bool isScrolling, bool isTweening) { return isScrolling || isTweening; })
      .DistinctUntilChanged()
      .DebounceFrames(5)
      .ToProperty();
}

}  // namespace Radez::QV::UI
