#pragma once
// What a finger swipes and taps on the map of a region: a list of cells that show nothing, one for each area that the player has reached.
#include "engine/ui/Graphic.h"
#include "engine/ui/controls/Button.h"
#include "game/screens/worldmap/WorldMessages.h"
#include "game/ui/lists/ScrollerControllerBase.h"

namespace Radez::QV::UI {

class AreaCellView : public ScrollerCellViewBase {
  FIELDS(AreaCellView, (Ref<Engine::Button>, selectButton), (Ref<Engine::RaycastArea>, panel))

public:
  void OnCreated() override;
  void SetData(std::function<void()> action) { onSelectCell = std::move(action); }

private:
  std::function<void()> onSelectCell;
};

class AreaScrollerController : public ScrollerControllerBase<AreaCellView, AreaCellData> {
public:
  Observable<AreaCellData> SnappedCell() const;  // when it has come to rest
  // Where it stands, or for which it makes. None while it is empty.
  Models::RowPtr<Models::Area> AimedArea() const;
  float GetScrollPosition() const { return scroller->Position(); }
  // For an area that is not listed, the list stays where it is.
  void JumpToArea(const Models::Area& area) const { scroller->SnapTo(IndexOf(area), true); }
  void SnapToArea(const Models::Area& area) const { scroller->SnapTo(IndexOf(area)); }

  float GetCellViewSize(Engine::ListView& list, int dataIndex) override;

protected:
  void Fill(AreaCellView& view, const AreaCellData& data) override;

private:
  int IndexOf(const Models::Area& area) const;
};

}  // namespace Radez::QV::UI
