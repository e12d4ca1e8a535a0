/*
 * Tests a paged grid by showing numbers, three to a row, in a list just as wide as one row.
 * NumberList cuts its numbers into cells and registers them with the grid; a tap then reaches the
 * column's OnSelect first and the grid's subscribers after it, and both write to one shared log.
 * The fixture builds the scene from templates, plays clicks, drags and wheel turns, and reads the
 * result from the page dots, the side buttons and that log. A last test, built only with the
 * address sanitizer, counts allocations while scrolling.
 */
#include <gtest/gtest.h>
#if __has_feature(address_sanitizer)
#include <sanitizer/allocator_interface.h>
#endif

#include "engine/audio/Audio.h"
#include "engine/core/Single.h"
#include "engine/data/content/BuiltIn.h"
#include "engine/input/Input.h"
#include "engine/ui/Screen.h"
#include "game/ui/lists/GridScrollerControllerBase.h"
#include "game/ui/lists/ScrollerSnapping.h"
#include "game/ui/media/UiSounds.h"
#include "tests/support/SoundSheets.h"
#include "tests/support/Stage.h"
#include "tests/support/Trace.h"

namespace Radez::QV::UI {

// Numbers in rows of three, and a row is a page.
class NumberColumnView : public GridColumnViewBase<int> {
  FIELDS(NumberColumnView)

public:
  // One log serves all columns and lists, and taking it empties it, so entries of two grids stand
  // together in the order in which they came.
  static Trace& Log() { return Engine::Single<Trace>(); }
  void OnInitialize(const int& number) override { shown = number; }
  // A view may be refreshed only with the number it was last initialized with; a reused row that
  // skipped OnInitialize would fail here.
  void OnRefresh(const int& number) override { EXPECT_EQ(number, shown); }
  void OnSelect(const int& number) override { Log().Add("select " + std::to_string(number)); }

private:
  int shown = 0;
};
REGISTER(NumberColumnView)
class NumberCellView : public GridCellViewBase<NumberColumnView, int> {
  FIELDS(NumberCellView)
};
REGISTER(NumberCellView)
using NumberGrid = GridScrollerControllerBase<NumberCellView>;

class NumberList : public Engine::Component {
  FIELDS(NumberList, (NumberGrid, grid))

public:
  // The grid is initialized before anything is subscribed or shown. The subscription is tied to
  // this component and ends with it.
  void OnCreated() override {
    grid.Initialize();
    grid.OnSelectColumnAsObservable()
        .Subscribe(
            [](int number, const Ref<NumberColumnView>& view) { NumberColumnView::Log().Add(view->Name() + std::to_string(number)); })
        .AddTo(this);
  }
  // Fills in 1 to count; 8, for example, becomes the rows 1 2 3, 4 5 6 and 7 8.
  void Show(int count) {
    std::vector<int> numbers(static_cast<std::size_t>(count));
    std::ranges::generate(numbers, [next = 1]() mutable { return next++; });
    grid.Register(grid.CreateCells(numbers));
  }
  NumberGrid& Grid() { return grid; }
};
REGISTER(NumberList)

namespace {

class Grids : public testing::Test {
protected:
  Grids() {
    // Three columns of 200 fill the width of 600, so a row is exactly a page. The row itself is
    // inactive because it is only the pattern from which the cells are made.
    folder.Write("templates/Numbers.yaml", R"(
name: numbers
rect: {size: [600, 200]}
components: [{NumberList: {grid: {cellViewPrefab: row, pageIndicator: {target: dots}}}}]
children:
  - name: scroller
    rect: fill
    components: [{ListView: {direction: Horizontal}}, RaycastArea, RectMask, {ScrollerSnapping: {scroller: scroller, handler: scroller}},
                 DragScrollHandler]
  - {name: dots, rect: {size: [600, 20], y: -110}, components: [GridLayout]}
  - {name: leftButton, rect: {size: [40, 40], x: -320}, components: [Button, RaycastArea]}
  - {name: rightButton, rect: {size: [40, 40], x: 320}, components: [Button, RaycastArea]}
  - name: row
    active: false
    rect: {size: [600, 200]}
    components: [NumberCellView]
    children:
      - {name: a, rect: {size: [200, 200], x: -200}, components: [NumberColumnView, Button, RaycastArea]}
      - {name: b, rect: {size: [200, 200]}, components: [NumberColumnView, Button, RaycastArea]}
      - {name: c, rect: {size: [200, 200], x: 200}, components: [NumberColumnView, Button, RaycastArea]}
)");
    // The two sprites differ in pixelsPerUnit alone, which is how Page tells the present page's
    // dot (2) from the others (1).
    folder.Write("resources/SpritePackages/PageIndicator.yaml",
                 "type: SpritePackage\nsettings: [{no: 0, sprite: {pixelsPerUnit: 1}}, {no: 1, sprite: {pixelsPerUnit: 2}}]");
    // The sound sheet is written before the sounds are prepared, and the grid is made last, when
    // templates, sprites and sounds are all in place.
    Engine::WriteSystemSheets({"SE_0004"});
    Media::PrepareSounds();
    numbers = Add();
  }
  Ref<NumberList> Add() {
    return Instantiate(Engine::BuiltIn::Load<NumberList>("Numbers"), Ref<Engine::Transform>(stage.CanvasPlace().Host()->Transform()));
  }
  Ref<Engine::ListView> List() const { return numbers->Host()->FindBelow("scroller")->GetComponent<Engine::ListView>(); }
  // Looks in the first row in sight, so the same name means another number after a page turn. Ask
  // again after each move instead of keeping the result.
  Ref<SceneObject> Column(const char* name) const { return List()->ViewOf(List()->StartDataIndex())->Host()->FindBelow(name); }
  // The dots when all has come to rest, that of the present page as "*", and "!" when the sound of a page was heard.
  std::string Page() {
    stage.Frames(30);
    std::string text;
    for (const auto& dot : numbers->Host()->FindBelow("dots")->GetComponentsInChildren<Engine::Image>())
      text += dot->Sprite()->PixelsPerUnit() == 2 ? '*' : '.';
    // At rest just one row is in sight, and its index must be the place of the "*": for "..*" both
    // are 2.
    EXPECT_EQ(List()->StartDataIndex(), List()->EndDataIndex());
    EXPECT_EQ(List()->StartDataIndex(), static_cast<int>(text.find('*')));
    // The audio log only grows. Its size is kept from call to call, so "!" stands for a sound
    // since the previous call to Page.
    const std::size_t heard = Engine::Audio::Log().size();
    return std::exchange(lastHeard, heard) == heard ? text : text + '!';
  }
  static std::string TakeLog() { return NumberColumnView::Log().Take(); }

  Engine::ContentFolder folder;
  Engine::Stage stage;
  Ref<NumberList> numbers;
  std::size_t lastHeard = 0;
};

TEST_F(Grids, PutThingsInRowsOfWhichEachCanBeChosen) {
  // Even an empty list makes one cell, so there is still a row to show.
  EXPECT_EQ(numbers->Grid().CreateCells({}).size(), 1u);
  numbers->Show(8);
  EXPECT_EQ(numbers->Grid().CellCount(), 3);
  stage.Frames(2);
  stage.Click(Column("b"));
  EXPECT_EQ(TakeLog(), "select 2 b2");

  List()->SnapTo(2, true);
  stage.Frames(2);
  // The third row holds only 7 and 8, so its last column is switched off.
  EXPECT_FALSE(Column("c")->ActiveSelf());
  stage.Click(Column("b"));
  EXPECT_EQ(TakeLog(), "select 8 b8") << "the row was used again for other numbers";

  // A second grid of the same kind hears it too.
  const Ref<NumberList> other = Add();
  // Moved up by 300, the second grid of height 200 doesn't cover the first, and the click still
  // lands on the first one's column.
  other->Transform()->SetLocalPosition({0, 300, 0});
  other->Show(0);
  stage.Frames();
  stage.Click(Column("a"));
  // The column reports once, but the subscribers of both lists answer: the stream of chosen
  // columns is shared by all grids of this type.
  EXPECT_EQ(TakeLog(), "select 7 a7 a7");
}

TEST_F(Grids, TurnPageByPage) {
  numbers->Show(9);
  const Ref<SceneObject> left = numbers->Host()->FindBelow("leftButton"), right = numbers->Host()->FindBelow("rightButton");
  const auto buttons = [&] { return std::string(left->ActiveSelf() ? "<" : "") + (right->ActiveSelf() ? ">" : ""); };
  EXPECT_EQ(Page() + buttons(), "*..>");
  // A finger on a column moves the list all the same.
  stage.Drag(Column("a"), {-60, 0}, 3);
  EXPECT_EQ(Page() + buttons(), ".*.!<>");
  EXPECT_EQ(TakeLog(), "") << "and chooses nothing";
  // 280 over 40 frames turns by distance, whereas 100 over 60 frames, further down, springs back.
  stage.Drag(Column("b"), {-280, 10}, 40);  // slowly, but far
  EXPECT_EQ(Page() + buttons(), "..*!<");
  stage.Drag(Column("b"), {-60, 0}, 3);
  EXPECT_EQ(Page(), "..*") << "there is no further one";
  stage.Drag(Column("b"), {100, 0}, 60);
  EXPECT_EQ(Page(), "..*") << "it was neither quick nor far";
  stage.Click(left);
  EXPECT_EQ(Page(), ".*.");
  // The argument false means backwards. On the first page the next such call does nothing and
  // makes no sound.
  numbers->Grid().MoveNext(false);
  EXPECT_EQ(Page() + buttons(), "*..!>");
  numbers->Grid().MoveNext(false);
  EXPECT_EQ(Page(), "*..");
  // The wheel event is placed at the middle of the canvas, over the list, so that the list
  // receives it.
  const auto turnWheel = [](float notches) {
    Engine::Input::Put({.kind = Engine::WindowEvent::Kind::Wheel, .position = Engine::Screen::FromCanvas({0, 0}), .notches = notches});
  };
  turnWheel(-1);
  turnWheel(-1);
  EXPECT_EQ(Page(), ".*.!") << "while a page turns, the wheel turns no other";
  // A positive count goes back, and the list has come to rest by now, so the wheel works again.
  turnWheel(3);
  EXPECT_EQ(Page(), "*..!");

  // New data starts at the first page again, and this jump is silent.
  numbers->Show(6);
  EXPECT_EQ(Page(), "*.");
  List()->SetLoop(true);
  numbers->Show(12);
  // With the loop on, dragging back from the first of four pages leads to the last, and both
  // buttons stay because there is no end.
  stage.Drag(Column("b"), {60, 0}, 3);
  EXPECT_EQ(Page() + buttons(), "...*!<>");
  numbers->Show(3);
  stage.Frames(30);
  EXPECT_EQ(buttons(), "");
  EXPECT_FALSE(numbers->Host()->FindBelow("dots")->ActiveSelf()) << "a single page needs none";
}

#if __has_feature(address_sanitizer)
TEST_F(Grids, ScrollWithoutAskingForMemory) {
  numbers->Show(3000);
  static int allocations = 0;
  // The hooks are plain function pointers, so their lambdas can't capture, and the counter has to
  // be static. Installing returns 0 on failure, hence the check.
  static const int hooks =
      __sanitizer_install_malloc_and_free_hooks([](const volatile void*, std::size_t) { ++allocations; }, [](const volatile void*) {});
  ASSERT_GT(hooks, 0);
  // The speed equals thirty pages of 600 in a second. 3000 numbers make 1000 rows, far more than
  // the two runs can pass.
  const auto turn = [&](int pages) {
    List()->Scroll()->SetVelocity({-600.0f * 30, 0});
    stage.Frames(pages);
  };
  turn(20);
  // Proves that the list did move; if it stood still, the count of zero below would mean nothing.
  // This first run also lets pools and buffers grow before the counter is cleared.
  EXPECT_GT(List()->StartDataIndex(), 5);
  allocations = 0;
  turn(20);
  EXPECT_EQ(allocations, 0);
}
#endif

}  // namespace
}  // namespace Radez::QV::UI
