/*
 * Tests three kinds of list: a scroller whose cells fade in by turns, a cell that opens and closes
 * with a term, and a row in the scene along which a camera travels. The small types at the top
 * give each general base its data and its cell, and registering them lets the templates name them.
 * The fixture's Make writes such a template and places a copy on the canvas. Motion advances with
 * stage frames, and terms with the server clock, which the test sets by hand.
 */
#include <gtest/gtest.h>

#include "engine/data/Localization.h"
#include "engine/data/content/BuiltIn.h"
#include "game/foundation/time/TimeCounter.h"
#include "game/foundation/time/Times.h"
#include "game/ui/lists/ListAlignController.h"
#include "game/ui/lists/ScrollerControllerBase.h"
#include "game/ui/lists/TermCellViewBase.h"
#include "tests/support/ContentFolder.h"
#include "tests/support/Stage.h"
#include "tests/support/Trace.h"

namespace Radez::QV::UI {

using TimeManagements::Times;

// The object takes its text as its name, so that a test can find the cell by what it shows.
struct TextCellView : ScrollerCellViewBase {
  FIELDS(TextCellView, (Ref<Engine::CanvasGroup>, group))
  void SetData(const std::string& text) { Host()->SetName(text); }
};
REGISTER(TextCellView)
using TextScroller = ScrollerControllerBase<TextCellView, std::string>;
struct TextList : Engine::Component {
  FIELDS(TextList, (TextScroller, texts))
};
REGISTER(TextList)

struct Shop : ICellData {
  Engine::DateTime From, To;  // without them it is always open
};
struct ShopCellView : TermCellViewBase {
  FIELDS(ShopCellView)
  void SetData(std::shared_ptr<const ICellData> data) override {
    // The base gets the data first, then the timer is set from it. The cast below is unchecked and
    // holds only because this cell is given nothing but a Shop.
    TermCellViewBase::SetData(data);
    const auto& shop = static_cast<const Shop&>(*data);
    ViewRemainingTimer(shop.From, shop.To);
  }
};
REGISTER(ShopCellView)

struct LetterCell : ListAlignCell {
  FIELDS(LetterCell)
};
REGISTER(LetterCell)
struct LetterRow : ListAlignControllerOf<char, LetterCell> {
  FIELDS(LetterRow)
};
REGISTER(LetterRow)

namespace {

using namespace std::chrono_literals;

class GameLists : public testing::Test {
protected:
  template <class T>
  Ref<T> Make(std::string_view yaml) {
    // A fresh name for each template, so that a later one never replaces or returns an earlier
    // one.
    const std::string name = "Made" + std::to_string(++made);
    folder.Write("templates/" + name + ".yaml", yaml);
    return Instantiate(Engine::BuiltIn::Load<T>(name), Ref<Engine::Transform>(stage.CanvasPlace().Host()->Transform()));
  }

  Engine::ContentFolder folder;
  Engine::Stage stage;
  Trace trace;
  int made = 0;
};

TEST_F(GameLists, LetTheirCellsComeInOneAfterTheOther) {
  // The cell's name serves as object, identifier and tween target alike. Two lists with different
  // names keep their templates apart.
  const auto make = [this](const std::string& cell) {
    return Make<TextList>(R"(
name: texts
rect: {size: [300, 300]}
components: [{TextList: {texts: {scroller: texts, cellViewPrefab: )" +
                          cell + R"(}}}, ListView, RaycastArea]
children:
  - name: )" + cell + R"(
    active: false
    rect: {top: 0, height: 100}
    components:
      - CanvasGroup
      - TextCellView: {cellIdentifier: )" +
                          cell + ", group: " + cell + ", tweenInfo: {fadeTweens: [{target: " + cell +
                          ", from: 0, to: 1, duration: 0.1}]}}\n");
  };
  const Ref<TextList> list = make("one"), other = make("two");
  other->Transform()->SetLocalPosition({0, 400, 0});
  other->texts.Initialize();
  other->texts.Register({"x"});
  // Time enough for the other list's cell to come in fully before the first list starts.
  stage.Frames(20);
  list->texts.Initialize();
  const ReadOnlyProperty<bool> isMoving = list->texts.IsMoving();
  // Followed before any data is registered, so the trace begins with the present value, "0".
  trace.Follow<bool>(isMoving);
  list->texts.Register({"a", "b", "c", "d"});
  // Opacity in tenths: 10 is fully seen, 5 half, 0 not yet.
  const auto alphas = [&] {
    std::string text;
    for (const char* name : {"a", "b", "c", "x"})
      text += std::to_string(std::lround(10 * stage.Find(name)->GetComponent<Engine::CanvasGroup>()->Alpha())) + " ";
    return text;
  };
  EXPECT_EQ(alphas(), "0 0 0 10 ") << "the other list stays as it is";
  stage.Frames(3, 0.05s);
  // After 0.15 seconds the fade of "a", 0.1 long, is done, that of "b" is half way, and "c" has
  // not begun.
  EXPECT_EQ(alphas(), "10 5 0 10 ");
  stage.Frames(20);
  // Nothing was added to the first value: cells fading in don't count as the list moving.
  EXPECT_EQ(trace.Take(), "0");

  // A drag and the snap that follows are one motion.
  list->texts.Register({"a", "b", "c", "d", "e", "f", "g"});
  const auto view = list->GetComponent<Engine::ListView>();
  // Seven cells of 100 in a height of 300 leave room to scroll, and 130 lies between two cells, so
  // the snap has a way to go.
  stage.Drag(list, {0, 130}, 8);
  view->SnapToNearest();
  stage.Frames(8);
  // A single "1": had the list stopped between the drag and the snap, a "0" would stand here as
  // well.
  EXPECT_EQ(trace.Take(), "1");
  stage.Frames(30);
  EXPECT_EQ(trace.Take(), "0");
}

TEST_F(GameLists, CloseACellWhenItsTermIsOver) {
  folder.Write("texts/en.yaml", "Words/Remaining_Second: \"{0} s\"\nWords/Remaining_HourMinute: \"{0} h {1}\"");
  Engine::Localization::Use("en");
  // The lambda keeps its own clock and moves it on with each call, then runs frames so that the
  // cell notices. The call with 0 sets the clock before any term is reckoned from it.
  auto pass = [this, now = 1'000'000](int seconds) mutable {
    Times::SetServerUnixTime(now += seconds);
    stage.Frames(30);
  };
  pass(0);
  const Ref<ShopCellView> cell = stage.Spawn<ShopCellView>();
  const auto show = [&](Engine::TimeSpan from, Engine::TimeSpan to) {
    const auto shop = std::make_shared<Shop>();
    // Equal ends leave both dates unset, which is how show(0s, 0s) makes a shop that is always
    // open.
    if (from != to) std::tie(shop->From, shop->To) = std::pair(Times::UtcNow() + from, Times::UtcNow() + to);
    cell->SetData(shop);
  };
  const auto state = [&] {
    return stage.Find("status")->GetComponent<Engine::Label>()->Text() + " " +
           std::to_string(std::lround(100 * stage.Find("gauge")->GetComponent<Engine::Image>()->FillAmount())) + "%" +
           (stage.Find("button")->GetComponent<Engine::Button>()->Interactable() ? " open" : " closed") +
           (stage.Find("remainingTimerRoot")->ActiveSelf() ? "" : " no timer");
  };
  show(-30min, 90min + 1s);
  // 90 minutes and a second are left of 120 and a second: 75%, and the text leaves the second out.
  EXPECT_EQ(state(), "01 h 30 75% open");
  show(1h, 2h);
  EXPECT_EQ(state(), " 0% closed no timer") << "not yet begun";
  // A term that is over looks the same as one still to come.
  show(-30min, -1s);
  EXPECT_EQ(state(), " 0% closed no timer");

  show(-17s, 3s);
  // 3 of 20 seconds are left, 15%; a second later it is 2 of 20, 10%.
  EXPECT_EQ(state(), "3 s 15% open");
  pass(1);
  EXPECT_EQ(state(), "2 s 10% open");
  // The cell now shows something that is always open: the old term does not close it.
  show(0s, 0s);
  pass(5);
  EXPECT_EQ(state(), " 0% open no timer");
  show(-18s, 2s);
  // The time runs out while the cell is on show, and it closes by itself with no new data.
  pass(1);
  pass(1);
  EXPECT_EQ(state(), " 0% closed no timer");
}

TEST_F(GameLists, GoAlongARowInTheScene) {
  const auto row = Make<LetterRow>(R"(
name: row
components: [{LetterRow: {padding: 0.5, isBack: true, duration: 0.2, cell: letter}}]
children:
  - {name: cameraRoot, position: [1, 2, 3]}
  - {name: containsRoot}
  - {name: letter, active: false, position: [0, 7, 0], components: [{LetterCell: {cellSize: 2}}]}
)");
  row->InitializeController({'a', 'b', 'c'});
  const auto shown = [&] {
    std::string text;
    for (const auto& element : row->Elements())
      if (element.Cell->Host()->ActiveSelf()) text += element.Data;
    return text;
  };
  // Cells stand 2 + 0.5 = 2.5 apart, and isBack makes the direction negative: the third is at 2 *
  // -2.5 = -5. Height and depth come from the pattern cell.
  EXPECT_TRUE(Engine::Same(row->Elements()[2].Cell->Transform()->LocalPosition(), vec3(-5, 7, 0)));
  EXPECT_EQ(shown(), "a");
  // Going before the first cell, or to the one in focus, ends at once without a result.
  EXPECT_EQ(Trace::Of(row->MoveNext(false)) + Trace::Of(row->MoveToIndex(0)), "||");

  trace.Follow(row->MoveNext(true));
  // The focus changes when the move begins. Both cells stay active during the move, and the one
  // left behind is switched off at its end.
  EXPECT_EQ(row->FocusElement().Data, 'b');
  EXPECT_EQ(shown(), "ab");
  EXPECT_TRUE(row->IsMoving().Value());
  stage.Frames(7);
  EXPECT_EQ(trace.Take(), ". |");
  EXPECT_EQ(shown(), "b");
  EXPECT_FALSE(row->IsMoving().Value());
  // The camera went one step of 2.5 from where it stood, 1 - 2.5 = -1.5; its other coordinates are
  // kept.
  EXPECT_TRUE(Engine::Same(stage.Find("cameraRoot")->Transform()->LocalPosition(), vec3(-1.5f, 2, 3)));
  trace.Follow(row->MoveToIndexImmediate(2));
  // Even the immediate move leaves the old cell active for a moment; two frames later only the new
  // one is left.
  EXPECT_EQ(shown(), "bc");
  stage.Frames(2);
  EXPECT_EQ(shown(), "c");
  EXPECT_TRUE(row->IsFocusLast());

  // Who is in a hurry goes straight to the last that he asked for.
  trace.Take();
  trace.Follow(row->MoveNext(false));
  stage.Frames(2);
  trace.Follow(row->MoveNext(false));
  // The overtaken move ends without a result, so its caller isn't told that he arrived.
  EXPECT_EQ(trace.Take(), "|");
  const float before = stage.Find("cameraRoot")->Transform()->LocalPosition().x;
  stage.Frames();
  // Going back raises x. The camera is already on its way in the very next frame and doesn't wait
  // for the first move to finish.
  EXPECT_GT(stage.Find("cameraRoot")->Transform()->LocalPosition().x, before);
  stage.Frames(7);
  EXPECT_EQ(trace.Take(), ". |");
  EXPECT_EQ(shown(), "a");
}

}  // namespace
}  // namespace Radez::QV::UI
