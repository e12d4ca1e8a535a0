/*
 * Works out how large rectangles want to be and places the children of layout groups. Wanted
 * merges what graphics, a layout group and a LayoutElement on one rectangle ask for; ContentFit
 * applies it to its own rectangle, a LineLayout to the children it controls. Place runs Arrange,
 * which gathers Cells, sizes them and hands each to Put, and then writes the changed places to the
 * children. In ContentFit and LineLayout widths come before heights, since a text's height follows
 * from its width.
 */
#include "engine/ui/Layout.h"

#include "engine/ui/Graphic.h"

namespace Engine {

REGISTER(LayoutElement)
REGISTER(ContentFit)
REGISTER(HorizontalLayout)
REGISTER(VerticalLayout)
REGISTER(GridLayout)

namespace {

// What stands on a rectangle, asked along one axis.
template <class Ask>
WantedSize Wanted(const RectTransform& place, int axis, Ask ask) {
  const RectParts& parts = place.Parts();
  WantedSize wanted;
  const auto add = [&](const UiComponent& part) {
    const WantedSize more = ask(part);
    wanted = {std::max(wanted.Min, more.Min), std::max(wanted.Preferred, more.Preferred)};
  };
  for (const Graphic* graphic = parts.Graphic; graphic; graphic = graphic->Next())
    if (graphic->Enabled()) add(*graphic);
  if (parts.Layout && parts.Layout->Enabled()) add(*parts.Layout);
  if (parts.Element && parts.Element->Enabled()) {
    // Negative sizes say nothing. Others replace what graphics and layout asked for, be it smaller
    // or larger.
    if (parts.Element->MinSize()[axis] >= 0) wanted.Min = parts.Element->MinSize()[axis];
    if (parts.Element->PreferredSize()[axis] >= 0) wanted.Preferred = parts.Element->PreferredSize()[axis];
  }
  // A minimum of 50 lifts a preferred 30 to 50. The clamp in LineLayout::Measure relies on this
  // order.
  wanted.Preferred = std::max(wanted.Preferred, wanted.Min);
  return wanted;
}
WantedSize WantedWidthOf(const RectTransform& place) {
  return Wanted(place, 0, [](const UiComponent& part) { return part.WantedWidth(); });
}
WantedSize WantedHeightOf(const RectTransform& place, float width) {
  return Wanted(place, 1, [width](const UiComponent& part) { return part.WantedHeight(width); });
}

float Fitting(Fit fit, float own, const WantedSize& wanted) {
  return fit == Fit::None ? own : fit == Fit::Min ? wanted.Min : wanted.Preferred;
}

}  // namespace

// --- What a child says ---

void LayoutElement::SetMinSize(vec2 value) {
  if (std::exchange(minSize, value) != value) Rectangle()->MarkWantedSize();
}
void LayoutElement::SetPreferredSize(vec2 value) {
  if (std::exchange(preferredSize, value) != value) Rectangle()->MarkWantedSize();
}
void LayoutElement::SetIgnore(bool value) {
  if (std::exchange(ignore, value) != value) Rectangle()->MarkWantedSize();
}

void ContentFit::SetHorizontal(Fit value) {
  if (std::exchange(horizontal, value) != value) Rectangle()->MarkWantedSize();
}
void ContentFit::SetVertical(Fit value) {
  if (std::exchange(vertical, value) != value) Rectangle()->MarkWantedSize();
}

vec2 ContentFit::Fitted(vec2 size) const {
  const RectTransform& place = *Rectangle();
  if (horizontal != Fit::None) size.x = Fitting(horizontal, size.x, WantedWidthOf(place));
  if (vertical != Fit::None) size.y = Fitting(vertical, size.y, WantedHeightOf(place, size.x));
  return size;
}

// --- Groups ---

void LayoutGroup::OnEnabled() {
  UiComponent::OnEnabled();
  Changed();
}

void LayoutGroup::Changed() {
  ForgetPlaces();
  Rectangle()->MarkUnplaced();
  Rectangle()->MarkWantedSize();
}

// The list is reused: each call empties and refills it, so the cells of an earlier call, sizes
// included, are lost.
std::vector<LayoutGroup::Cell>& LayoutGroup::Cells() const {
  cells.clear();
  for (const Engine::Transform* child : Transform()->Children()) {
    RectTransform* place = RectTransform::Of(child);
    if (!place || !child->Host()->ActiveSelf()) continue;
    const LayoutElement* element = place->Parts().Element;
    if (!element || !element->Enabled() || !element->Ignore()) cells.push_back({place});
  }
  return cells;
}

vec2 LayoutGroup::OwnSize(const RectTransform& child, vec2 room) {
  const vec2 size = (child.anchorMax - child.anchorMin) * room + child.sizeDelta;
  const ContentFit* fit = child.Parts().Fit;
  return fit && fit->Enabled() ? fit->Fitted(size) : size;
}

void LayoutGroup::Put(const Cell& cell, vec2 corner) {
  const vec2 share = Share(alignment);
  // Corners are measured down from the top left, while shares count from the bottom, hence 1 -
  // share.y. Room left over around the child is split by the alignment.
  corner += vec2(padding.x, padding.y) + (cell.Room - cell.Size) * vec2(share.x, 1 - share.y);
  newPlaces.push_back({cell.Child, corner, cell.Size});
}

void LayoutGroup::Place() {
  newPlaces.clear();
  Arrange();
  // After the swap newPlaces holds the previous arrangement to compare with.
  std::swap(places, newPlaces);
  for (std::size_t i = 0; i < places.size(); ++i) {
    // A child whose place has not changed may have been moved by code: then it stays there.
    const ChildPlace& place = places[i];
    if (i < newPlaces.size() && newPlaces[i] == place) continue;
    place.child->anchorMin = place.child->anchorMax = vec2(0, 1);
    place.child->sizeDelta = place.size;
    // A corner of (10, 20), a size of (100, 40) and a pivot of (0.5, 0.5) give (60, -40): down is
    // negative here.
    place.child->anchoredPosition = vec2(place.corner.x, -place.corner.y - place.size.y) + place.child->pivot * place.size;
  }
}

// --- Rows and columns ---

void LineLayout::SetControl(bool width, bool height) {
  Write(controlsWidth, width);
  Write(controlsHeight, height);
}
void LineLayout::SetSpread(bool width, bool height) {
  Write(spreadsWidth, width);
  Write(spreadsHeight, height);
}

void LineLayout::Arrange() {
  const vec2 room = Rectangle()->Size() - PaddingSize();
  std::vector<Cell>& cells = Cells();
  // Heights of texts follow from their widths.
  Measure(cells, 0, room.x);
  Measure(cells, 1, room.y);
  float used = Gaps(cells);
  for (const Cell& cell : cells) used += cell.Room[line];
  const vec2 share = Share(Alignment());
  vec2 corner(0);
  // In a row, a room of 300 with 200 used and a share of 0.5 starts at 50.
  corner[line] = (room[line] - used) * (line == 0 ? share.x : 1 - share.y);
  for (const Cell& cell : cells) {
    Put(cell, corner);
    corner[line] += cell.Room[line] + spacing;
  }
}

void LineLayout::Measure(std::vector<Cell>& cells, int axis, float room) const {
  for (Cell& cell : cells) {
    if (Controls(axis)) {
      cell.Wanted = axis == 0 ? WantedWidthOf(*cell.Child) : WantedHeightOf(*cell.Child, cell.Size.x);
    } else {
      vec2 all(0);
      all[axis] = room;
      const float own = OwnSize(*cell.Child, all)[axis];
      cell.Wanted = {own, own};
    }
  }
  if (axis == line) return ShareOut(cells, axis, room);
  // Across the line a wish of 20 to 80 becomes 50 in a room of 50 and 80 in one of 200, or 200 if
  // the group controls and spreads that axis.
  for (Cell& cell : cells) {
    cell.Room[axis] = room;
    cell.Size[axis] =
        Controls(axis) && Spreads(axis) ? std::max(room, cell.Wanted.Min) : std::clamp(room, cell.Wanted.Min, cell.Wanted.Preferred);
  }
}

void LineLayout::ShareOut(std::vector<Cell>& cells, int axis, float room) const {
  WantedSize sum;
  for (const Cell& cell : cells) sum = {sum.Min + cell.Wanted.Min, sum.Preferred + cell.Wanted.Preferred};
  // With 150 left after the gaps and sums of 100 and 200, each child gets half of its way. Equal
  // sums never reach the division, as one of the two tests before it holds.
  room -= Gaps(cells);
  // All get what they prefer, or an equal part of the way there.
  const float part = room >= sum.Preferred ? 1 : room <= sum.Min ? 0 : (room - sum.Min) / (sum.Preferred - sum.Min);
  // 30 left over among three children adds 10 to each room.
  const float more = Spreads(axis) && room > sum.Preferred ? (room - sum.Preferred) / static_cast<float>(cells.size()) : 0;
  for (Cell& cell : cells) {
    cell.Size[axis] = Lerp(cell.Wanted.Min, cell.Wanted.Preferred, part);
    cell.Room[axis] = cell.Size[axis] + more;
    // Controlled children fill the extra room; others keep their size and are aligned in it by
    // Put.
    if (Controls(axis)) cell.Size[axis] = cell.Room[axis];
  }
}

WantedSize LineLayout::Sum(const std::vector<Cell>& cells, int axis) const {
  WantedSize sum;
  for (const Cell& cell : cells) {
    if (axis == line)
      sum = {sum.Min + cell.Wanted.Min, sum.Preferred + cell.Wanted.Preferred};
    else
      sum = {std::max(sum.Min, cell.Wanted.Min), std::max(sum.Preferred, cell.Wanted.Preferred)};
  }
  const float around = PaddingSize()[axis] + (axis == line ? Gaps(cells) : 0);
  return {sum.Min + around, sum.Preferred + around};
}

WantedSize LineLayout::WantedWidth() const {
  std::vector<Cell>& cells = Cells();
  // A room of 0 counts stretched children that are not controlled by their size delta alone,
  // unless a ContentFit sizes them.
  Measure(cells, 0, 0);
  return Sum(cells, 0);
}

WantedSize LineLayout::WantedHeight(float width) const {
  std::vector<Cell>& cells = Cells();
  // Children first get the widths they will have at this width, as heights of texts depend on
  // them.
  Measure(cells, 0, width - PaddingSize().x);
  Measure(cells, 1, 0);
  return Sum(cells, 1);
}

// --- Grids ---

int GridLayout::ColumnsFor(float width) const {
  // At least 1, so that fixed rows never yield 0 columns, by which callers divide.
  const int count = std::max(static_cast<int>(Cells().size()), 1);
  if (columns > 0) return columns;
  if (rows > 0) return (count + rows - 1) / rows;
  // Without padding, a width of 320 with cells of 100 and gaps of 10 holds (320 + 10) / 110 = 3
  // columns. One gap is added because the last column needs none; 0.001 forgives rounding.
  return std::max(static_cast<int>((width - PaddingSize().x + spacing.x + 0.001f) / std::max(cellSize.x + spacing.x, 0.001f)), 1);
}

void GridLayout::Arrange() {
  const vec2 room = Rectangle()->Size() - PaddingSize();
  // ColumnsFor refills the list that Cells() returns, so it is called before any cell is written.
  const int across = ColumnsFor(Rectangle()->Size().x);
  std::vector<Cell>& cells = Cells();
  const int count = static_cast<int>(cells.size());
  const vec2 places(std::min(across, count), (count + across - 1) / across);
  const vec2 share = Share(Alignment());
  // Spacing is added back since the last place has none after it.
  const vec2 begin = (room - places * (cellSize + spacing) + spacing) * vec2(share.x, 1 - share.y);
  for (int i = 0; i < count; ++i) {
    cells[i].Size = cells[i].Room = cellSize;
    Put(cells[i], begin + vec2(i % across, i / across) * (cellSize + spacing));
  }
}

WantedSize GridLayout::WantedWidth() const {
  const auto count = static_cast<float>(Cells().size());
  const auto widthOf = [this](float number) { return PaddingSize().x + std::max(number * (cellSize.x + spacing.x) - spacing.x, 0.0f); };
  if (columns > 0 || rows > 0) {
    const float width = widthOf(std::min(static_cast<float>(ColumnsFor(0)), count));
    return {width, width};
  }
  // One column at the least, and a nearly square grid by preference: 7 cells ask for ceil(2.65) =
  // 3 columns.
  return {widthOf(std::min(count, 1.0f)), widthOf(std::ceil(std::sqrt(count)))};
}

WantedSize GridLayout::WantedHeight(float width) const {
  const int count = static_cast<int>(Cells().size()), across = ColumnsFor(width);
  const auto lines = static_cast<float>((count + across - 1) / across);
  const float height = PaddingSize().y + std::max(lines * (cellSize.y + spacing.y) - spacing.y, 0.0f);
  return {height, height};
}

}  // namespace Engine
