#pragma once
#include "engine/maths/Rect.h"
#include "engine/ui/Align.h"
#include "engine/ui/RectTransform.h"

namespace Engine {

// Says what size its object wants in a layout, over what its graphics would say.
class LayoutElement : public UiComponent {
  FIELDS(LayoutElement, (vec2, minSize, -1, -1), (vec2, preferredSize, -1, -1), (bool, ignore))

public:
  vec2 MinSize() const { return minSize; }  // below 0: not given
  vec2 PreferredSize() const { return preferredSize; }
  bool Ignore() const { return ignore; }  // the layout leaves it where it is
  void SetMinSize(vec2 value);
  void SetPreferredSize(vec2 value);
  void SetIgnore(bool value);

protected:
  void Enlist(RectParts& parts) override { parts.Element = this; }
};

// Gives its rectangle the size that its content wants.
enum class Fit : std::uint8_t { None, Min, Preferred };
ENUM_NAMES(Fit, None, Min, Preferred)

class ContentFit : public UiComponent {
  FIELDS(ContentFit, (Fit, horizontal), (Fit, vertical))

public:
  Fit Horizontal() const { return horizontal; }
  Fit Vertical() const { return vertical; }
  void SetHorizontal(Fit value);
  void SetVertical(Fit value);
  vec2 Fitted(vec2 size) const;

protected:
  void Enlist(RectParts& parts) override { parts.Fit = this; }
};

// Places the active children, in their order, when something has changed that their places follow from: its own size and settings, the
// children's count, order and wanted sizes. What code moves in between stays where it was moved to.
class LayoutGroup : public UiComponent {
  FIELDS(LayoutGroup, (vec4, padding), (Align, alignment))

public:
  void OnEnabled() override;

  vec4 Padding() const { return padding; }  // left, top, right, bottom
  void SetPadding(vec4 value) { Write(padding, value); }
  Align Alignment() const { return alignment; }  // of the children where there is more room than they take
  void SetAlignment(Align value) { Write(alignment, value); }

  void Place();
  void ForgetPlaces() { places.clear(); }  // the children are others, or stand in another order
  virtual bool DecidesSizes() const = 0;   // those of the children

protected:
  void Enlist(RectParts& parts) override { parts.Layout = this; }
  virtual void Arrange() = 0;  // puts each cell
  void Changed();
  template <class T>
  void Write(T& field, const T& value) {
    if (field == value) return;
    field = value;
    Changed();
  }
  vec2 PaddingSize() const { return {padding.x + padding.z, padding.y + padding.w}; }

  struct Cell {
    RectTransform* Child;
    WantedSize Wanted;  // along the axis that was measured last
    vec2 Size{0};
    vec2 Room{0};  // the child stands somewhere in it
  };
  // One for each child that it places.
  std::vector<Cell>& Cells() const;
  // The size of a child that keeps its own.
  static vec2 OwnSize(const RectTransform& child, vec2 room);
  // The corner is counted from the top left, to the right and downwards.
  void Put(const Cell& cell, vec2 corner);

private:
  struct ChildPlace {
    RectTransform* child;
    vec2 corner;
    vec2 size;
    bool operator==(const ChildPlace&) const = default;
  };
  mutable std::vector<Cell> cells;
  std::vector<ChildPlace> places, newPlaces;
};

// A row or a column.
class LineLayout : public LayoutGroup {
  FIELDS(LineLayout, (float, spacing), (bool, controlsWidth, true), (bool, controlsHeight, true), (bool, spreadsWidth),
         (bool, spreadsHeight))

public:
  float Spacing() const { return spacing; }
  void SetSpacing(float value) { Write(spacing, value); }
  // It gives the children the sizes that they want, else they keep their own.
  void SetControl(bool width, bool height);
  // Room that is left over is shared out among the children.
  void SetSpread(bool width, bool height);

  bool DecidesSizes() const override { return controlsWidth && controlsHeight; }
  WantedSize WantedWidth() const override;
  WantedSize WantedHeight(float width) const override;

protected:
  void Arrange() override;
  explicit LineLayout(int axis) : line(axis) {}

private:
  bool Controls(int axis) const { return axis == 0 ? controlsWidth : controlsHeight; }
  bool Spreads(int axis) const { return axis == 0 ? spreadsWidth : spreadsHeight; }
  void Measure(std::vector<Cell>& cells, int axis, float room) const;
  void ShareOut(std::vector<Cell>& cells, int axis, float room) const;
  WantedSize Sum(const std::vector<Cell>& cells, int axis) const;
  float Gaps(const std::vector<Cell>& cells) const { return cells.empty() ? 0 : spacing * static_cast<float>(cells.size() - 1); }

  int line;  // 0: to the right, 1: downwards
};

class HorizontalLayout : public LineLayout {
  FIELDS(HorizontalLayout)

public:
  HorizontalLayout() : LineLayout(0) {}
};

class VerticalLayout : public LineLayout {
  FIELDS(VerticalLayout)

public:
  VerticalLayout() : LineLayout(1) {}
};

// Cells of one size, line by line from the top left.
class GridLayout : public LayoutGroup {
  FIELDS(GridLayout, (vec2, cellSize, 100, 100), (vec2, spacing), (int, columns), (int, rows))

public:
  vec2 CellSize() const { return cellSize; }
  void SetCellSize(vec2 value) { Write(cellSize, value); }
  vec2 Spacing() const { return spacing; }
  void SetSpacing(vec2 value) { Write(spacing, value); }
  // At most one of the two is fixed; 0 is as many as there is room for.
  int Columns() const { return columns; }
  void SetColumns(int value) { Write(columns, value); }
  int Rows() const { return rows; }

  bool DecidesSizes() const override { return true; }
  WantedSize WantedWidth() const override;
  WantedSize WantedHeight(float width) const override;

protected:
  void Arrange() override;

private:
  int ColumnsFor(float width) const;
};

}  // namespace Engine
