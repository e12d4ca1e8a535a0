#pragma once
// A list that makes views only for the cells in sight. Whoever has the data is its source:
//
//   Ref<ListCellView> ShopController::GetCellView(ListView& list, int dataIndex, int) {
//     const auto view = list.GetCellView(cellTemplate).As<ShopCellView>();
//     view->SetData(products[dataIndex]);
//     return view;
//   }
#include <deque>

#include "engine/maths/Ease.h"
#include "engine/ui/controls/ScrollRect.h"

namespace Engine {

class ListView;

// What shows one cell. It comes out of sight and back for another one: whatever belongs to a cell ends when the view is disabled.
class ListCellView : public Component {
  FIELDS(ListCellView, (std::string, cellIdentifier))

public:
  // The same for all copies of a template: its object's name, unless it was given another.
  const std::string& CellIdentifier() const { return cellIdentifier.empty() ? Name() : cellIdentifier; }
  int DataIndex() const { return dataIndex; }
  int CellIndex() const { return cellIndex; }  // runs on without end in a list that loops
  bool IsActiveCell() const { return isActiveCell; }
  virtual void RefreshCellView() {}

private:
  friend class ListView;
  int dataIndex = 0;
  int cellIndex = 0;
  bool isActiveCell = false;
};

// A plain object. When it goes, lists simply ask nobody any more.
class ListDataSource {
public:
  virtual ~ListDataSource() = default;
  virtual int GetNumberOfCells(ListView& list) = 0;
  virtual float GetCellViewSize(ListView& list, int dataIndex) = 0;  // along the list
  virtual Ref<ListCellView> GetCellView(ListView& list, int dataIndex, int cellIndex) = 0;

private:
  friend class ListView;
  struct Life {  // a copy lives by itself
    Life() = default;
    Life(const Life&) {}
    Life& operator=(const Life&) { return *this; }
    std::shared_ptr<int> token = std::make_shared<int>();
  };
  Life life;
};

// A snap that has come to its end.
struct ListSnap {
  Ref<ListView> list;
  int cellIndex = 0;
  int dataIndex = 0;
  Ref<ListCellView> cellView;
};

enum class ListDirection : std::uint8_t { Vertical, Horizontal };
ENUM_NAMES(ListDirection, Vertical, Horizontal)

// It stands beside its scroll rectangle, which may be locked at any time: orders from code work all the same.
class ListView : public Component {
  FIELDS(ListView, (ListDirection, direction), (bool, loop), (bool, snapping), (float, spacing), (vec2, padding),
         (bool, standsAtEnd),  // with few cells the room that is left lies before the first, not behind the last
         (Seconds, snapDuration, 0.3), (Ease, snapEase, Ease::OutCubic))

public:
  void OnFrame() override;
  const ClassInfo* NeededTransform() const override;

  // --- Its cells ---
  void Initialize();  // any number of times
  void SetDataSource(ListDataSource* source);
  void ClearAll();  // there are no cells until the next reload
  // Asks for the count and all sizes anew, and shows the list at a position from 0, its start, to 1.
  void ReloadData(float position = 0);
  void ReloadInPlace();  // the same, and the list stays where it is, as far as the new ends allow
  void RefreshVisibleRange();
  void RefreshActiveCellViews();
  // Inside the source's function of that name: a view that has come out of sight, or a new copy.
  Ref<ListCellView> GetCellView(const Ref<ListCellView>& original);

  int CellCount() const { return static_cast<int>(sizes.size()); }
  int StartDataIndex() const;  // of what is in sight; -1 when there is nothing
  int EndDataIndex() const;
  Ref<ListCellView> ViewOf(int dataIndex) const;  // none when it is out of sight

  // --- Where it is ---
  // 0 at the first cell, 1 at the last, beyond that while it is pulled past an end. 0 when everything fits.
  float Position() const;
  int CellIndexAt(float position) const;  // the cell on which it would come to rest there
  const Ref<ScrollRect>& Scroll() const;
  bool IsScrolling() const;                                   // dragged, or rolling out
  bool IsTweening() const { return snap && snap->isMoving; }  // a snap moves it
  Observable<bool> OnScrollingChanged() const { return scrollingChanged; }
  Observable<bool> OnTweeningChanged() const { return tweeningChanged; }

  // --- Snaps: a cell comes to rest with its middle on the middle of the list, as far as the ends allow ---
  // Each one ends in exactly one event, in a later frame, also when nothing had to move. A later snap, a reload or a drag takes its place,
  // and then its event does not come. While the list is inactive, it waits.
  void SnapToNearest();
  void SnapTo(int dataIndex, bool immediate = false);
  // The next cell when forward in a horizontal list, the one before in a vertical one. With `loop` the ends are neighbours.
  void SnapToAdjacent(bool forward, bool loop = false);
  void StopTween();
  Observable<ListSnap> OnSnapped() const { return snapped; }
  // The same at its begin: what is chosen by a page belongs to the one that comes, or a quick tap would still mean the one that goes.
  Observable<ListSnap> OnAimed() const { return aimed; }
  int AimedIndex() const;  // of that cell, or where it stands; -1 when there is none

  // --- Settings ---
  ListDirection Direction() const { return direction; }
  void SetDirection(ListDirection value) { direction = value; }  // before the next Initialize
  bool Loop() const { return loop; }
  void SetLoop(bool value);  // an endless carousel, unless everything fits
  bool Snapping() const { return snapping; }
  void SetSnapping(bool value) { snapping = value; }  // by itself, when it has rolled out
  float Spacing() const { return spacing; }
  void SetSpacing(float value) { spacing = value; }
  vec2 Padding() const { return padding; }
  void SetPadding(vec2 value) { padding = value; }          // before the first cell, behind the last
  void SetStandsAtEnd(bool value) { standsAtEnd = value; }  // before the next reload
  Seconds SnapDuration() const { return snapDuration; }

private:
  struct Snap {
    int cell;
    double from;
    bool isMoving;
    double elapsed = 0;
  };
  struct Range {
    int first = 0;
    int last = -1;
  };

  // Places are units from the start of the list's content.
  int Axis() const { return direction == ListDirection::Horizontal ? 0 : 1; }
  double ViewLength() const;
  double Length() const;
  double Offset() const;  // the place at the start of the view
  void MoveTo(double offset);
  bool IsLooping() const;
  int DataIndexOf(int cell) const;
  double StartOf(int cell) const;
  double EndOf(int cell) const;
  int CellAt(double place) const;
  Range InSight() const;
  double RestOf(int cell) const;
  int Nearest(double offset) const;
  std::pair<double, double> Ends() const;
  double OffsetAt(float position) const;

  void ReadSizes();
  void ReadAnew();
  void PrepareContent();
  void Settle();
  Ref<ListCellView> MakeView(int cell);
  void PutAway(const Ref<ListCellView>& view);

  int AimedCell() const { return current ? *current : Nearest(Offset()); }
  void StartSnap(int cell, bool immediate);
  void StepSnap();
  void DropSnap();
  void OnGrabbed();
  void TellState();

  Ref<ScrollRect> scroll;
  ScrollMovement ownMovement{};  // when it is not endless
  bool isEndless = false;
  Ref<SceneObject> pool;
  std::vector<Ref<ListCellView>> pooled;

  ListDataSource* source = nullptr;
  std::weak_ptr<int> sourceLife;
  std::vector<float> sizes;
  std::vector<double> starts;  // and where one more cell would start
  std::deque<Ref<ListCellView>> shown;
  int firstShown = 0;
  int requested = 0;
  Ref<ListCellView> handedOut;
  bool isSettling = false;

  std::optional<Snap> snap;
  std::optional<int> current;  // where steps to a neighbour count from
  bool wasDragged = false;     // and has not come to rest since
  bool toldScrolling = false, toldTweening = false;
  Subject<bool> scrollingChanged, tweeningChanged;
  Subject<ListSnap> snapped, aimed;
};

}  // namespace Engine
