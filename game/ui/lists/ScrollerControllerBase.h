#pragma once
// The data behind a list on the screen. A plain member of the component that shows the list; two classes and a template make a new one:
//
//   class PresentCellView : public ScrollerCellViewBase {
//   public:
//     void SetData(const PresentData& data);
//   };
//   struct PresentScrollerController : ScrollerControllerBase<PresentCellView, PresentData> {};
//
//   class PresentPopup : ... {
//     FIELDS(PresentPopup, (PresentScrollerController, presents))           // content: presents: {scroller: list, cellViewPrefab: cell}
//     ...  presents.Initialize();  presents.Register(items);                // once; and each time when the items have changed
//
// Lists that turn page by page derive from PagedScrollerControllerBase, rows of several items from GridScrollerControllerBase.
#include "game/ui/lists/ScrollerCellViewBase.h"

namespace Radez::QV::UI {

// What all of them have in common, whatever they show.
class ScrollerController : public Engine::ListDataSource {
public:
  // They follow the list from the call on: keep what you get. A list that moves has not come to rest before 5 frames without motion.
  ReadOnlyProperty<bool> IsScrolling() const;  // dragged, or rolling out
  ReadOnlyProperty<bool> IsTweening() const;
  ReadOnlyProperty<bool> IsMoving() const;  // either; it has no value until it has come to rest, or stayed in motion, for those 5 frames

protected:
  FIELDS(ScrollerController, (Ref<Engine::ListView>, scroller))

  void InitializeScroller();
  // Asks for everything anew; the cells then come in.
  void Reload(const Ref<ScrollerCellViewBase>& cellViewPrefab, bool isRefreshActiveCellViews, float scrollPosition);
  // Along the list.
  float SizeOf(const ScrollerCellViewBase& cellViewPrefab) const;
};

template <class TCellView, class TCellData, class TScroller = ScrollerController>
class ScrollerControllerBase : public TScroller {
public:
  using CellView = TCellView;
  using CellData = TCellData;

  virtual void Initialize() {
    cells.clear();
    this->InitializeScroller();
  }
  virtual void Register(std::vector<TCellData> newCells) {
    cells = std::move(newCells);
    Reload(true, 0);
  }
  // The same list after a change: it stays where the player left it, and nothing comes in anew.
  void Renew(std::vector<TCellData> newCells) {
    if (cells.empty()) return Register(std::move(newCells));
    cells = std::move(newCells);
    this->scroller->ReloadInPlace();
  }
  int CellCount() const { return static_cast<int>(cells.size()); }

  int GetNumberOfCells(Engine::ListView&) override { return CellCount(); }
  float GetCellViewSize(Engine::ListView&, int) override { return this->SizeOf(*cellViewPrefab); }
  Ref<Engine::ListCellView> GetCellView(Engine::ListView& list, int dataIndex, int) override {
    const Ref<TCellView> view = list.GetCellView(cellViewPrefab).template As<TCellView>();
    Fill(*view, cells[static_cast<std::size_t>(dataIndex)]);
    return view;
  }

protected:
  FIELDS(ScrollerControllerBase, (Ref<TCellView>, cellViewPrefab))

  // By the view's own SetData, unless the list does it itself.
  virtual void Fill(TCellView& view, const TCellData& data) {
    if constexpr (requires { view.SetData(data); })
      view.SetData(data);
    else
      throw std::logic_error("nobody fills the cells of " + this->scroller->Name());
  }
  void Reload(bool isRefreshActiveCellViews, float scrollPosition) {
    TScroller::Reload(cellViewPrefab, isRefreshActiveCellViews, scrollPosition);
  }

  std::vector<TCellData> cells;
};

}  // namespace Radez::QV::UI
