#pragma once
// A list whose cells are rows of several things, like the player's heroes; it turns row by row. Its three parts:
//
//   class HeroColumnView : public GridColumnViewBase<HeroColumnData> { ... void OnInitialize(const HeroColumnData& data) override; ... };
//   class HeroCellView : public GridCellViewBase<HeroColumnView, HeroColumnData> {};
//   struct HeroGridScrollerController : GridScrollerControllerBase<HeroCellView> {};
//
//   grid.Initialize();
//   grid.Register(grid.CreateCells(heroes));
//   grid.OnSelectColumnAsObservable().Subscribe([this](const HeroColumnData& hero, const Ref<HeroColumnView>& view) { ... }).AddTo(this);
#include "game/foundation/Extensions.h"
#include "game/foundation/Postman.h"
#include "game/ui/lists/PagedScrollerControllerBase.h"

namespace Radez::QV::UI {

// A row of the grid; the last one may be shorter than the others.
template <class T>
struct GridCellData {
  std::vector<T> Columns;
};

// One thing of a row.
template <class TColumnData>
class GridColumnViewBase : public Engine::Component {
  FIELDS(GridColumnViewBase, (Ref<Engine::Button>, button))  // none: its own object is one

public:
  using ColumnData = TColumnData;

  Ref<Engine::Button> Button() const { return button ? button : GetComponent<Engine::Button>(); }

  virtual void OnInitialize(const TColumnData& /*data*/) {}  // it shows another one from now on
  virtual void OnRefresh(const TColumnData& /*data*/) {}     // the same one, which may have changed
  virtual void OnSelect(const TColumnData& /*data*/) {}
};

// Tells the list, or what stands around it, of presses on a button in it: flicks are measured there.
Subscription HandOnTouches(const Ref<Engine::Button>& button, const Ref<SceneObject>& list);

template <class TColumnView, class TColumnData, class TCellData = GridCellData<TColumnData>>
class GridCellViewBase : public ScrollerCellViewBase {
  FIELDS(GridCellViewBase, (std::vector<Ref<TColumnView>>, columnViews))  // none given: all below it

public:
  using ColumnView = TColumnView;
  using ColumnData = TColumnData;
  using CellDataType = TCellData;

  int ColumnCount() { return static_cast<int>(ColumnViews().size()); }
  const std::vector<Ref<TColumnView>>& ColumnViews() {
    if (columnViews.empty()) columnViews = this->template GetComponentsInChildren<TColumnView>(Engine::IncludeInactive);
    return columnViews;
  }
  const TCellData& CellData() const { return cellData; }

  void Initialize(const TCellData& data, const Ref<SceneObject>& scrollerRoot) {
    if (std::exchange(root, scrollerRoot) != scrollerRoot) Listen();
    cellData = data;
    for (std::size_t i = 0; i < ColumnViews().size(); ++i) {
      const Ref<TColumnView>& view = columnViews[i];
      const bool isFilled = i < cellData.Columns.size();
      view->Host()->SetActive(isFilled);
      if (!isFilled) continue;
      SetupBeforeInitializeColumn(cellData.Columns[i], *view);
      view->OnInitialize(cellData.Columns[i]);
      SetupAfterInitializeColumn(cellData.Columns[i], *view);
    }
  }
  void RefreshCellView() override {
    for (std::size_t i = 0; i < std::min(columnViews.size(), cellData.Columns.size()); ++i) columnViews[i]->OnRefresh(cellData.Columns[i]);
  }

protected:
  virtual void SetupBeforeInitializeColumn(const TColumnData& /*data*/, TColumnView& /*view*/) {}
  virtual void SetupAfterInitializeColumn(const TColumnData& /*data*/, TColumnView& /*view*/) {}

private:
  // Once: the buttons stay while the row shows one line after the other.
  void Listen() {
    listening.Clear();
    for (std::size_t i = 0; i < ColumnViews().size(); ++i) {
      const Ref<TColumnView>& view = columnViews[i];
      view->Button()->OnClick().Subscribe([this, i] { Select(i); }).AddTo(listening);
      HandOnTouches(view->Button(), root).AddTo(listening);
    }
  }
  void Select(std::size_t column) {
    // The receivers may bring other data into this very row.
    const std::pair<TColumnData, Ref<TColumnView>> selection(cellData.Columns.at(column), columnViews[column]);
    selection.second->OnSelect(selection.first);
    Postman::SceneBroker().Publish(selection);
  }

  TCellData cellData;
  Ref<SceneObject> root;
  Subscriptions listening;
};

template <class TCellView, class TCellData = typename TCellView::CellDataType>
class GridScrollerControllerBase : public ScrollerControllerBase<TCellView, TCellData, PagedScroller> {
  using Base = ScrollerControllerBase<TCellView, TCellData, PagedScroller>;

public:
  using ColumnData = typename TCellView::ColumnData;
  using ColumnView = typename TCellView::ColumnView;
  using Selection = std::pair<ColumnData, Ref<ColumnView>>;

  // As many things a row as the template has places for. Nothing gives one empty row.
  std::vector<TCellData> CreateCells(const std::vector<ColumnData>& source) const {
    std::vector<TCellData> rows;
    for (const auto slice : ExtensionMethods::BufferSlice(source, this->cellViewPrefab->ColumnCount()))
      rows.emplace_back().Columns.assign(slice.begin(), slice.end());
    return rows;
  }
  void Register(std::vector<TCellData> rows) override {
    Base::Register(std::move(rows));
    if (this->CellCount() > 0) this->scroller->SnapTo(0);
    selections.Clear();
    Postman::SceneBroker()
        .Receive<Selection>()
        .Subscribe([this](const Selection& selection) { onSelect.OnNext(selection); })
        .AddTo(selections);
    this->InitializeIndicator();
  }
  // Also what was chosen in another grid of the scene that shows the same kind of things.
  Observable<Selection> OnSelectColumnAsObservable() const { return onSelect; }

protected:
  virtual void SetupBeforeInitializeCell(const TCellData& /*row*/, TCellView& /*cellView*/) {}
  virtual void SetupAfterInitializeCell(const TCellData& /*row*/, TCellView& /*cellView*/) {}

  void Fill(TCellView& view, const TCellData& row) override {
    SetupBeforeInitializeCell(row, view);
    view.Initialize(row, this->scroller->Host());
    SetupAfterInitializeCell(row, view);
  }

private:
  Subject<Selection> onSelect;
  Subscriptions selections;
};

}  // namespace Radez::QV::UI
