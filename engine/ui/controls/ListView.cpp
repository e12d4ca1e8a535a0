#include "engine/ui/controls/ListView.h"

#include "engine/core/ErrorHook.h"
#include "engine/ui/RectTransform.h"

namespace Engine {

REGISTER(ListCellView)
REGISTER(ListView)

namespace {

// What is in sight by less does not count: at rest, a page's neighbours are out of sight.
constexpr double barelySeen = 0.5;

int TurnsOf(int cell, int count) { return cell >= 0 ? cell / count : -((count - 1 - cell) / count); }

}  // namespace

const ClassInfo* ListView::NeededTransform() const { return &ClassOf<RectTransform>(); }

// --- Its parts ---

const Ref<ScrollRect>& ListView::Scroll() const {
  if (!scroll) const_cast<ListView*>(this)->Initialize();
  return scroll;
}

void ListView::Initialize() {
  if (scroll) return;
  scroll = GetComponent<ScrollRect>();
  if (!scroll) scroll = AddComponent<ScrollRect>();
  if (direction == ListDirection::Vertical)
    scroll->SetHorizontal(false);
  else
    scroll->SetVertical(false);
  if (!scroll->Content()) {
    RectTransform& content = *RectTransform::Of(NewObject("Content", Transform()));
    content.Fill();
    scroll->SetContent(&content);
  }
  // Views out of sight wait in an object that is never active.
  pool = NewObject("Pool", Transform());
  pool->SetActive(false);
  scroll->OnGrabbed().Subscribe([this] { OnGrabbed(); }).AddTo(this);
  scroll->OnMoved()
      .Subscribe([this] {
        Settle();
        TellState();
      })
      .AddTo(this);
}

void ListView::PrepareContent() {
  // The content begins at the start of the view, so that its place along the axis is the way that it was scrolled.
  RectTransform& content = *scroll->Content();
  const int axis = Axis();
  const float start = direction == ListDirection::Horizontal ? 0.0f : 1.0f;
  vec2 min = content.AnchorMin(), max = content.AnchorMax(), pivot = content.Pivot(), size = content.SizeDelta();
  min[axis] = max[axis] = pivot[axis] = start;
  size[axis] = static_cast<float>(Length());
  content.SetAnchors(min, max);
  content.SetPivot(pivot);
  content.SetSizeDelta(size);
}

// --- Its cells ---

void ListView::SetDataSource(ListDataSource* value) {
  Initialize();
  source = value;
  sourceLife = value ? value->life.token : std::weak_ptr<int>();
}

void ListView::ClearAll() {
  if (isSettling) throw std::logic_error("the list " + Name() + " was emptied while it asked for a cell");
  Initialize();
  DropSnap();
  while (!shown.empty()) {
    PutAway(shown.back());
    shown.pop_back();
  }
  sizes.clear();
  starts.clear();
  current.reset();
  wasDragged = scroll->IsDragging();
  TellState();
}

void ListView::ReloadData(float position) {
  ReadAnew();
  MoveTo(OffsetAt(position));
  TellState();
}

void ListView::ReloadInPlace() {
  const double place = sizes.empty() ? 0 : Offset();
  ReadAnew();
  const auto [first, last] = Ends();
  MoveTo(std::clamp(place, first, last));
  TellState();
}

void ListView::ReadAnew() {
  ClearAll();
  scroll->SetVelocity(vec2(0));
  ReadSizes();
  PrepareContent();
}

void ListView::ReadSizes() {
  if (sourceLife.expired()) return;
  std::vector<float> read(static_cast<std::size_t>(std::max(source->GetNumberOfCells(*this), 0)));
  for (std::size_t i = 0; i < read.size(); ++i) read[i] = std::max(source->GetCellViewSize(*this, static_cast<int>(i)), 0.0f);
  sizes = std::move(read);
  starts.resize(sizes.size() + 1);
  starts[0] = padding[0];
  for (std::size_t i = 0; i < sizes.size(); ++i) starts[i + 1] = starts[i] + sizes[i] + spacing;
  const double room = standsAtEnd ? std::max(ViewLength() - Length(), 0.0) : 0;
  for (double& start : starts) start += room;
}

void ListView::RefreshVisibleRange() { Settle(); }

void ListView::RefreshActiveCellViews() {
  Settle();
  for (const Ref<ListCellView>& view : std::vector(shown.begin(), shown.end()))
    if (view && view->IsActiveCell()) Guarded([&] { view->RefreshCellView(); });
}

void ListView::Settle() {
  if (isSettling || sourceLife.expired() || !scroll || Host()->IsLeaving()) return;
  if (IsLooping() != isEndless) {
    isEndless = !isEndless;
    if (isEndless) ownMovement = scroll->Movement();
    scroll->SetMovement(isEndless ? ScrollMovement::Free : ownMovement);
  }
  isSettling = true;
  const Range sight = InSight();
  const auto lastShown = [this] { return firstShown + static_cast<int>(shown.size()) - 1; };
  // First those that leave, so that their views are free for those that come.
  while (!shown.empty() && firstShown < sight.first) {
    PutAway(shown.front());
    shown.pop_front();
    ++firstShown;
  }
  while (!shown.empty() && lastShown() > sight.last) {
    PutAway(shown.back());
    shown.pop_back();
  }
  if (shown.empty()) firstShown = sight.first;
  while (firstShown > sight.first) {
    shown.push_front(MakeView(firstShown - 1));
    --firstShown;
  }
  while (lastShown() < sight.last) shown.push_back(MakeView(lastShown() + 1));
  isSettling = false;
}

Ref<ListCellView> ListView::MakeView(int cell) {
  requested = cell;
  handedOut = {};
  Ref<ListCellView> view;
  Guarded([&] { view = source->GetCellView(*this, DataIndexOf(cell), cell); });
  if (!view) view = handedOut;  // it could not be filled: the list goes on with the others
  handedOut = {};
  if (!view) return view;

  if (!shown.empty() && cell < firstShown && shown.front()) view->Transform()->SetSiblingIndex(shown.front()->Transform()->SiblingIndex());
  RectTransform& place = *RectTransform::Of(view->Transform());
  const int axis = Axis();
  const bool isHorizontal = direction == ListDirection::Horizontal;
  vec2 min = place.AnchorMin(), max = place.AnchorMax(), size = place.SizeDelta(), position = place.AnchoredPosition();
  min[axis] = max[axis] = isHorizontal ? 0.0f : 1.0f;
  size[axis] = sizes[static_cast<std::size_t>(DataIndexOf(cell))];
  const float pivot = place.Pivot()[axis] * size[axis];
  position[axis] = static_cast<float>(isHorizontal ? StartOf(cell) + pivot : pivot - EndOf(cell));
  place.SetAnchors(min, max);
  place.SetSizeDelta(size);
  place.SetAnchoredPosition(position);
  return view;
}

Ref<ListCellView> ListView::GetCellView(const Ref<ListCellView>& original) {
  if (!isSettling) throw std::logic_error("the list " + Name() + " gives views only while it asks for a cell");
  if (handedOut) PutAway(handedOut);
  const std::string& identifier = original->CellIdentifier();
  const auto fits = [&](const Ref<ListCellView>& view) { return view && view->CellIdentifier() == identifier; };
  Ref<ListCellView> view;
  if (const auto found = std::find_if(pooled.rbegin(), pooled.rend(), fits); found != pooled.rend()) {
    view = *found;
    pooled.erase(std::next(found).base());
    // It may have left in the middle of a motion.
    RectTransform::Of(view->Transform())->SetAnchoredPosition(RectTransform::Of(original->Transform())->AnchoredPosition());
  } else {
    view = Instantiate(original, pool->Transform());
    view->cellIdentifier = identifier;
  }
  handedOut = view;
  view->cellIndex = requested;
  view->dataIndex = DataIndexOf(requested);
  view->isActiveCell = true;
  view->Transform()->SetParent(scroll->Content(), false);
  view->Host()->SetActive(true);
  return view;
}

void ListView::PutAway(const Ref<ListCellView>& view) {
  if (!view || view->Host()->IsLeaving()) return;
  view->isActiveCell = false;
  view->Transform()->SetParent(pool->Transform(), false);
  pooled.push_back(view);
}

int ListView::StartDataIndex() const {
  const_cast<ListView*>(this)->Settle();
  return shown.empty() ? -1 : DataIndexOf(firstShown);
}

int ListView::EndDataIndex() const {
  const_cast<ListView*>(this)->Settle();
  return shown.empty() ? -1 : DataIndexOf(firstShown + static_cast<int>(shown.size()) - 1);
}

Ref<ListCellView> ListView::ViewOf(int dataIndex) const {
  const_cast<ListView*>(this)->Settle();
  const auto found =
      std::find_if(shown.begin(), shown.end(), [&](const Ref<ListCellView>& view) { return view && view->DataIndex() == dataIndex; });
  return found == shown.end() ? Ref<ListCellView>() : *found;
}

// --- Places ---

double ListView::ViewLength() const { return RectTransform::Of(Transform())->Size()[Axis()]; }

double ListView::Length() const { return sizes.empty() ? 0 : starts.back() - spacing + padding[1]; }

double ListView::Offset() const {
  const vec2 place = scroll->Content()->AnchoredPosition();
  return direction == ListDirection::Horizontal ? -place.x : place.y;
}

void ListView::MoveTo(double offset) {
  RectTransform& content = *scroll->Content();
  vec2 place = content.AnchoredPosition();
  place[Axis()] = static_cast<float>(direction == ListDirection::Horizontal ? -offset : offset);
  content.SetAnchoredPosition(place);
  Settle();
}

void ListView::SetLoop(bool value) {
  loop = value;
  Settle();
}

bool ListView::IsLooping() const { return loop && sizes.size() > 1 && Length() > ViewLength(); }

int ListView::DataIndexOf(int cell) const { return cell - TurnsOf(cell, CellCount()) * CellCount(); }

double ListView::StartOf(int cell) const {
  return starts[static_cast<std::size_t>(DataIndexOf(cell))] + TurnsOf(cell, CellCount()) * (starts.back() - starts.front());
}

double ListView::EndOf(int cell) const { return StartOf(cell) + sizes[static_cast<std::size_t>(DataIndexOf(cell))]; }

// The last cell that starts there or before.
int ListView::CellAt(double place) const {
  const double turn = starts.back() - starts.front();
  const double turns = IsLooping() ? std::floor((place - starts.front()) / turn) : 0;
  const auto behind = std::upper_bound(starts.begin(), starts.end() - 1, place - turns * turn);
  return static_cast<int>(turns) * CellCount() + std::max(static_cast<int>(behind - starts.begin()) - 1, 0);
}

ListView::Range ListView::InSight() const {
  const double begin = Offset() + barelySeen, end = Offset() + ViewLength() - barelySeen;
  if (sizes.empty() || begin >= end) return {};
  Range range{CellAt(begin), CellAt(end)};
  if (EndOf(range.first) <= begin) ++range.first;
  if (StartOf(range.last) >= end) --range.last;
  return range;
}

double ListView::RestOf(int cell) const {
  const double middle = (StartOf(cell) + EndOf(cell) - ViewLength()) / 2;
  return IsLooping() ? middle : std::clamp(middle, 0.0, std::max(Length() - ViewLength(), 0.0));
}

int ListView::Nearest(double offset) const {
  int begin = 0, end = CellCount();
  if (IsLooping()) {
    begin = CellAt(offset + ViewLength() / 2) - 1;
    end = begin + 3;
  }
  // Several cells may rest at one place, at the ends: the first of them counts.
  const auto firstAt = [&](double place) {
    int low = begin, high = end;
    while (low < high) {
      const int middle = low + (high - low) / 2;
      if (RestOf(middle) < place)
        low = middle + 1;
      else
        high = middle;
    }
    return low;
  };
  const int behind = firstAt(offset);
  if (behind == begin) return begin;
  const int before = firstAt(RestOf(behind - 1));
  return behind == end || offset - RestOf(before) <= RestOf(behind) - offset ? before : behind;
}

float ListView::Position() const {
  if (sizes.empty()) return 0;
  const auto [first, last] = Ends();
  if (last <= first) return 0;
  double way = Offset() - first;
  if (IsLooping()) {
    const double turn = starts.back() - starts.front();
    way -= std::floor((way + barelySeen) / turn) * turn;
  }
  return static_cast<float>(way / (last - first));
}

std::pair<double, double> ListView::Ends() const {
  if (IsLooping()) return {RestOf(0), RestOf(CellCount() - 1)};
  return {0, std::max(Length() - ViewLength(), 0.0)};
}

double ListView::OffsetAt(float position) const {
  if (sizes.empty()) return 0;
  const auto [first, last] = Ends();
  return first + (last - first) * position;
}

int ListView::CellIndexAt(float position) const { return sizes.empty() ? -1 : Nearest(OffsetAt(position)); }

// --- Snaps ---

void ListView::SnapToNearest() {
  if (!sizes.empty()) StartSnap(Nearest(Offset()), false);
}

void ListView::SnapTo(int dataIndex, bool immediate) {
  const int count = CellCount();
  if (dataIndex < 0 || dataIndex >= count) return;
  int cell = dataIndex;
  if (IsLooping()) {
    // The shorter way round.
    const int from = Nearest(Offset());
    const int forward = (dataIndex - DataIndexOf(from) + count) % count;
    cell = from + (forward * 2 > count ? forward - count : forward);
  }
  StartSnap(cell, immediate);
}

void ListView::SnapToAdjacent(bool forward, bool wraps) {
  const int count = CellCount();
  if (count == 0) return;
  const int from = AimedCell();
  int cell = from + (forward == (direction == ListDirection::Horizontal) ? 1 : -1);
  if (!IsLooping() && (cell < 0 || cell >= count)) cell = wraps ? (cell + count) % count : from;
  StartSnap(cell, false);
}

int ListView::AimedIndex() const { return sizes.empty() ? -1 : DataIndexOf(AimedCell()); }

void ListView::StopTween() {
  if (!snap) return;
  current = Nearest(Offset());
  DropSnap();
  TellState();
}

void ListView::StartSnap(int cell, bool immediate) {
  const double from = Offset(), to = RestOf(cell);
  scroll->SetSteered(true);
  current = cell;
  wasDragged = false;
  snap = Snap{.cell = cell, .from = from, .isMoving = !immediate && std::abs(to - from) > 0.01};
  if (immediate) MoveTo(to);
  TellState();
  const int dataIndex = DataIndexOf(cell);
  aimed.OnNext({Ref<ListView>(this), cell, dataIndex, ViewOf(dataIndex)});
}

void ListView::StepSnap() {
  snap->elapsed += Clock::RealFrameTime();
  const double to = RestOf(snap->cell), duration = snapDuration.count();
  if (snap->isMoving && snap->elapsed < duration) {
    MoveTo(snap->from + (to - snap->from) * Evaluate(snapEase, snap->elapsed, duration));
    return;
  }
  const int cell = snap->cell;
  DropSnap();
  MoveTo(to);
  TellState();
  // Whoever was told so far may have ordered another.
  if (snap) return;
  const int dataIndex = DataIndexOf(cell);
  snapped.OnNext({Ref<ListView>(this), cell, dataIndex, ViewOf(dataIndex)});
}

void ListView::DropSnap() {
  if (!snap) return;
  snap.reset();
  scroll->SetSteered(false);
}

void ListView::OnGrabbed() {
  if (!sizes.empty()) current = Nearest(Offset());
  DropSnap();
  wasDragged = true;
  TellState();
}

// --- From frame to frame ---

void ListView::OnFrame() {
  if (!scroll) return;
  Settle();
  if (snap) {
    StepSnap();
  } else if (wasDragged && !scroll->IsMoving()) {
    wasDragged = false;
    if (snapping) SnapToNearest();
  }
  TellState();
}

bool ListView::IsScrolling() const { return scroll && scroll->IsMoving(); }

void ListView::TellState() {
  const auto tell = [](bool now, bool& told, const Subject<bool>& changed) {
    if (std::exchange(told, now) != now) changed.OnNext(now);
  };
  // A drag that ends in a snap leaves no moment at rest.
  if (IsTweening()) tell(true, toldTweening, tweeningChanged);
  tell(IsScrolling(), toldScrolling, scrollingChanged);
  tell(IsTweening(), toldTweening, tweeningChanged);
}

}  // namespace Engine
