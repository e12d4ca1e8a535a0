/*
 * Checks how layout groups size and place their children from the sizes these ask for. Each test
 * puts a group on a stage, gives it children, changes settings and reads the result back as text
 * through Areas. Mostly no frame runs between a change and the read, so the expectations hold only
 * if asking for an area brings the pending layout up to date first.
 */
#include "engine/ui/Layout.h"

#include <gtest/gtest.h>

#include "engine/ui/Label.h"
#include "tests/support/Stage.h"

namespace Engine {
namespace {

class Layouts : public testing::Test {
protected:
  template <class T>
  Ref<T> Group(vec2 size) {
    const Ref<SceneObject> object = stage.Place("group", vec2(0), size);
    return object->AddComponent<T>();
  }
  // Both sizes go in through a LayoutElement, because the child has no content of its own to
  // measure.
  static RectTransform& Child(const Ref<LayoutGroup>& group, const std::string& name, vec2 wanted, vec2 least = vec2(0)) {
    const Ref<SceneObject> child = NewObject(name, Ref<Transform>(group->Transform()));
    const Ref<LayoutElement> element = child->AddComponent<LayoutElement>();
    element->SetPreferredSize(wanted);
    element->SetMinSize(least);
    return *RectTransform::Of(child);
  }
  // Each child's area, counted from the group's top left corner: x, y, width, height.
  static std::string Areas(const Ref<LayoutGroup>& group) {
    std::string text;
    const Rect all = group->Rectangle()->WorldArea();
    for (const Transform* child : group->Transform()->Children()) {
      const Rect area = RectTransform::Of(child)->WorldArea();
      // World y points up but the text counts down from the top, so the offset is the group's top
      // minus the child's.
      for (const float value : {area.min.x - all.min.x, all.max.y - area.max.y, area.Size().x, area.Size().y})
        text += (text.empty() || text.back() == ' ' ? "" : ",") + std::to_string(static_cast<int>(std::round(value)));
      text += " ";
    }
    return text;
  }

  Stage stage;
};

TEST_F(Layouts, ShareOutARow) {
  struct Case {
    float width;
    Align alignment;
    bool controls, spreads;
    const char* areas;
  };
  // With padding and spacing the row needs 5 + 40 + 10 + 60 + 5 = 120. At 200 the 80 left over
  // stand before the children when aligned right, or go 40 to each when spread. At 90 the children
  // share 70: their least sizes take 40 and the other 30 cover half of the missing 60, so they get
  // 10 + 15 and 30 + 15. At 40 the least sizes hold and the row runs over. Without control the
  // children keep their own 100 x 100.
  const Case cases[] = {
      {200, Align::TopLeft, true, false, "5,5,40,20 55,5,60,30 "},
      {200, Align::BottomRight, true, false, "85,75,40,20 135,65,60,30 "},
      {200, Align::TopLeft, true, true, "5,5,80,90 95,5,100,90 "},
      {90, Align::TopLeft, true, false, "5,5,25,20 40,5,45,30 "},  // too narrow: half way down to what they need
      {40, Align::TopLeft, true, false, "5,5,10,20 25,5,30,30 "},
      {220, Align::Centre, false, false, "5,0,100,100 115,0,100,100 "},
  };
  for (const Case& each : cases) {
    const Ref<HorizontalLayout> row = Group<HorizontalLayout>({each.width, 100});
    Child(row, "a", {40, 20}, {10, 0});
    Child(row, "b", {60, 30}, {30, 0});
    row->SetPadding(vec4(5));
    row->SetSpacing(10);
    row->SetAlignment(each.alignment);
    row->SetControl(each.controls, each.controls);
    row->SetSpread(each.spreads, each.spreads);
    EXPECT_EQ(Areas(row), each.areas) << each.width;
  }
}

TEST_F(Layouts, PlaceAnewOnlyWhatChanged) {
  const Ref<VerticalLayout> column = Group<VerticalLayout>({100, 300});
  RectTransform& first = Child(column, "first", {100, 20});
  RectTransform& second = Child(column, "second", {100, 20});
  EXPECT_EQ(Areas(column), "0,0,100,20 0,20,100,20 ");

  // A thumbnail flies to the middle under the live group.
  second.SetLocalPosition({0, 0, 0});
  Stage::Frames(2);
  // Local zero is the middle of the 300 high column, so a child of 20 has its top at 150 - 10 =
  // 140.
  EXPECT_EQ(Areas(column), "0,0,100,20 0,140,100,20 ");
  first.GetComponent<LayoutElement>()->SetPreferredSize({50, 20});
  EXPECT_EQ(Areas(column), "0,0,50,20 0,140,100,20 ") << "another child's width";
  // Another child's height moves it, and so does a change in their number.
  first.GetComponent<LayoutElement>()->SetPreferredSize({50, 30});
  EXPECT_EQ(Areas(column), "0,0,50,30 0,30,100,20 ");
  second.SetLocalPosition({0, 0, 0});
  // One child goes and another comes before the next read, so there are two again. Comparing the
  // number alone would miss this and leave the second in the middle.
  Destroy(first.Host());
  Child(column, "third", {100, 10});
  EXPECT_EQ(Areas(column), "0,0,100,20 0,20,100,10 ") << "replaced within one call";
  // An inactive child takes no room but keeps its last area, so both now start at the top.
  second.Host()->SetActive(false);
  EXPECT_EQ(Areas(column), "0,0,100,20 0,0,100,10 ");
  second.Host()->SetActive(true);
  second.SetSiblingIndex(-1);
  EXPECT_EQ(Areas(column), "0,0,100,10 0,10,100,20 ");
  // Once ignored, the second stays at 10, and the fourth follows the third directly at 10 + 5 =
  // 15.
  second.GetComponent<LayoutElement>()->SetIgnore(true);
  column->SetSpacing(5);
  Child(column, "fourth", {100, 10});
  EXPECT_EQ(Areas(column), "0,0,100,10 0,10,100,20 0,15,100,10 ");
}

TEST_F(Layouts, GrowWithTheirContent) {
  // A list of rows that are as high as their texts, in a popup that is not active yet.
  const Ref<VerticalLayout> list = Group<VerticalLayout>({200, 10});
  list->Host()->SetActive(false);
  list->SetPadding({0, 10, 0, 10});
  list->SetSpread(true, false);
  list->AddComponent<ContentFit>()->SetVertical(Fit::Preferred);
  const Ref<HorizontalLayout> row = NewObject("row", Ref<Transform>(list->Transform()))->AddComponent<HorizontalLayout>();
  row->SetSpread(true, true);
  const Ref<Label> label = NewObject("label", Ref<Transform>(row->Transform()))->AddComponent<Label>();
  label->SetFontSize(20);
  label->SetText("一行");
  const float line = label->PreferredSize().y;
  EXPECT_NEAR(line, 22, 1);
  EXPECT_FLOAT_EQ(list->Rectangle()->Size().y, 20 + line);
  // Twelve full-width characters of size 20 need about 240, more than the list's 200, so the text
  // breaks. The new height has to pass from the label through the row to the list.
  label->SetText("二行になる長い文章です。");
  EXPECT_FLOAT_EQ(label->Rectangle()->Size().y, 2 * line);
  EXPECT_FLOAT_EQ(list->Rectangle()->Size().y, 20 + 2 * line);
}

TEST_F(Layouts, FillAGrid) {
  const Ref<GridLayout> grid = Group<GridLayout>({100, 100});
  grid->SetCellSize({30, 20});
  grid->SetSpacing({5, 5});
  for (int i = 0; i < 4; ++i) Child(grid, "cell", vec2(0));
  // Three cells and two gaps fill the width exactly, 3 * 30 + 2 * 5 = 100, so the fourth begins a
  // new row.
  EXPECT_EQ(Areas(grid), "0,0,30,20 35,0,30,20 70,0,30,20 0,25,30,20 ");
  grid->SetColumns(2);
  grid->SetAlignment(Align::BottomRight);
  // Two columns take 65 and two rows 45, so the block starts at 100 - 65 = 35 and 100 - 45 = 55.
  EXPECT_EQ(Areas(grid), "35,55,30,20 70,55,30,20 35,80,30,20 70,80,30,20 ");
  grid->AddComponent<ContentFit>()->SetHorizontal(Fit::Preferred);
  EXPECT_EQ(grid->Rectangle()->Size().x, 65);
}

}  // namespace
}  // namespace Engine
