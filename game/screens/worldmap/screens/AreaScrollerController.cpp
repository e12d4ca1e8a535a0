/*
 * Runs the unseen swipe list over a region's map and turns its movement and taps into a choice of
 * area. A cell connects its button once, when created; Fill then hands it the action to run, which
 * publishes the aimed area as a SelectAreaEvent. The list's indices are used directly on the cells
 * vector, so the two must stay in step.
 */
#include "game/screens/worldmap/screens/AreaScrollerController.h"

#include "game/screens/worldmap/WorldController.h"

namespace Radez::QV::UI {

REGISTER(AreaCellView)

AreaCellData::AreaCellData(Models::RowPtr<Models::Area> area) : Area(std::move(area)), AreaLevel(Area->AreaLevels()) {
  // Places come from the first level alone; an area without levels keeps an empty list.
  if (!AreaLevel.empty()) Locations = AreaLevel.First()->Locations();
}

void AreaCellView::OnCreated() {
  ScrollerCellViewBase::OnCreated();
  selectButton->OnClick().Subscribe([this] { onSelectCell(); }).AddTo(this);
  World::WorldController::Instance()->IsScrollable().Subscribe([this](bool isOn) { panel->SetEnabled(isOn); }).AddTo(this);
}

Observable<AreaCellData> AreaScrollerController::SnappedCell() const {
  return scroller->OnSnapped().Select([this](const Engine::ListSnap& snap) { return cells[static_cast<std::size_t>(snap.dataIndex)]; });
}

Models::RowPtr<Models::Area> AreaScrollerController::AimedArea() const {
  return cells.empty() ? nullptr : cells[static_cast<std::size_t>(scroller->AimedIndex())].Area;
}

// A cell is as high as the list, on every screen: only then does its resting place match that of its island.
float AreaScrollerController::GetCellViewSize(Engine::ListView& list, int) {
  return list.GetComponent<Engine::RectTransform>()->Rect().Size().y;
}

// Whichever cell is tapped, the action opens the area at which the list is aimed, and it does
// nothing while the list is still scrolling.
void AreaScrollerController::Fill(AreaCellView& view, const AreaCellData&) {
  view.SetData([this] {
    if (!scroller->IsScrolling()) Events::SelectAreaEvent::Get(cells[static_cast<std::size_t>(scroller->AimedIndex())]).PublishScene();
  });
}

int AreaScrollerController::IndexOf(const Models::Area& area) const {
  return static_cast<int>(std::ranges::find(cells, area.Id, [](const AreaCellData& cell) { return cell.Area->Id; }) - cells.begin());
}

}  // namespace Radez::QV::UI
