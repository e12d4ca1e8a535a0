/*
 * Drives a list that makes views only for the cells in sight and can slide to a cell, loop and
 * come to rest on one. Make builds the list over a source whose sizes and templates the test
 * controls, and the list calls back into that source for each view. Orders and drags then move the
 * list, and its snaps arrive in a trace that is read after some frames have run. Positions are
 * checked as shares of the scrollable way and as the range of data indices in sight.
 */
#include "engine/ui/controls/ListView.h"

#include <gtest/gtest.h>

#include "engine/core/Asset.h"
#include "engine/core/ErrorHook.h"
#include "engine/ui/Graphic.h"
#include "engine/ui/RectTransform.h"
#include "engine/ui/controls/Button.h"
#include "tests/support/Stage.h"
#include "tests/support/Trace.h"

namespace Engine {
namespace {

class Card : public ListCellView {
  FIELDS(Card)
public:
  void OnCreated() override { life.Add("made for " + std::to_string(DataIndex())); }
  void RefreshCellView() override { life.Add("refreshed " + std::to_string(DataIndex())); }
  // Shared by all cards, because the list makes the views itself and a test has no hold of them
  // beforehand.
  static Trace life;
};
Trace Card::life;
REGISTER(Card)

struct Cards : ListDataSource {
  int GetNumberOfCells(ListView&) override { return static_cast<int>(sizes.size()); }
  float GetCellViewSize(ListView&, int dataIndex) override { return sizes[static_cast<std::size_t>(dataIndex)]; }
  // Called by the list, and asks the list in turn for a view of the right template: with two
  // templates, even cells get the first and odd ones the second. The view is noted before onFill
  // runs, so one whose filling throws is counted as well.
  Ref<ListCellView> GetCellView(ListView& list, int dataIndex, int) override {
    const Ref<ListCellView> view = list.GetCellView(templates[static_cast<std::size_t>(dataIndex) % templates.size()]);
    shown.insert(view);
    if (onFill) onFill(*view);
    return view;
  }
  std::vector<float> sizes;
  std::vector<Ref<ListCellView>> templates;
  // A view that is handed out again is not added twice, so the size tells how many different views
  // were ever made. The order by instance id only serves the set.
  std::set<Ref<ListCellView>, decltype([](const auto& a, const auto& b) { return a.InstanceId() < b.InstanceId(); })> shown;
  std::function<void(ListCellView&)> onFill;
};

// A window of 400 x 400 in the middle of the screen.
class Lists : public testing::Test {
protected:
  // The trace is static and would carry entries from one test into the next.
  Lists() { Card::life.Take(); }
  ~Lists() override { Card::life.Take(); }

  // Can be called several times in a test; list then refers to the newest one. Templates that a
  // test has set beforehand are kept.
  void Make(ListDirection direction, std::vector<float> sizes, bool loop = false) {
    list = stage.Place("list", {0, 0}, {400, 400})->AddComponent<ListView>();
    list->AddComponent<RaycastArea>();
    list->SetDirection(direction);
    list->SetLoop(loop);
    source.sizes = std::move(sizes);
    if (source.templates.empty()) source.templates = {MakeTemplate("card")};
    list->OnSnapped()
        .Subscribe([this](const ListSnap& snap) {
          EXPECT_TRUE(snap.cellView) << "the cell is in sight";
          trace.Add("snapped " + std::to_string(snap.dataIndex));
        })
        .AddTo(list);
    list->Initialize();
    list->SetDataSource(&source);
    list->ClearAll();
    list->ReloadData();
  }
  Ref<ListCellView> MakeTemplate(const std::string& name) {
    auto* object = new SceneObject(name, ClassOf<RectTransform>());
    const Ref<Card> card = object->AddComponent<Card>();
    object->AddComponent<Button>();
    object->AddComponent<RaycastArea>();
    assets->AddTemplate(*object);
    return card;
  }
  // These are data indices, so in a looping list the first can be the greater, as in 3..0. Without
  // cells it reads -1..-1.
  std::string Sight() const { return std::to_string(list->StartDataIndex()) + ".." + std::to_string(list->EndDataIndex()); }
  std::string Rest() {
    stage.Frames(60);
    return trace.Take();
  }
  // Lets go in the middle of a drag, as the game's paging does: the list goes one cell on, or to the nearest.
  void Flick(vec2 units, std::optional<bool> forward) {
    const Ref<PointerTrigger> finger = PointerTrigger::Of(list);
    Subscriptions bag;
    // The handlers live in the bag for this one drag only. Taking hold turns off the list's own
    // snapping and any slide, so that nothing competes with the order given on release.
    finger->OnBeginDrag()
        .Subscribe([&] {
          list->SetSnapping(false);
          list->StopTween();
        })
        .AddTo(bag);
    finger->OnEndDrag()
        .Subscribe([&] {
          if (forward) return list->SnapToAdjacent(*forward, list->Loop());
          list->SetSnapping(true);
          list->SnapToNearest();
        })
        .AddTo(bag);
    stage.Drag(list, units);
  }

  // Members are destroyed from the last to the first: the source goes before the stage, and this
  // set goes after it.
  std::shared_ptr<AssetSet> assets = std::make_shared<AssetSet>();
  Stage stage;
  Cards source;
  Ref<ListView> list;
  Trace trace;
};

// Each page fills the window, so a list at rest shows exactly one cell, and the scrollable way is
// 1200 - 400 = 800.
const std::vector<float> threePages(3, 400);

TEST_F(Lists, MakeViewsForWhatIsInSight) {
  Make(ListDirection::Vertical, std::vector<float>(1000, 100));
  EXPECT_EQ(Sight(), "0..3");
  EXPECT_EQ(Card::life.Take(), "made for 0 made for 1 made for 2 made for 3") << "a view knows its cell when it is created";
  stage.Press(list);
  for (int i = 0; i < 300; ++i) {
    // In sum 250 - 50 = 200 moves of 390 lead to 78000, which puts cell 780 at the top.
    stage.MoveBy({0, i < 250 ? 390 : -390});  // on, and some of the way back
    const RectTransform& content = *list->Scroll()->Content();
    // Four cells fill the window, and a fifth shows when its edges cut two: at 390 it reaches from
    // cell 3 to cell 7.
    ASSERT_LE(content.ChildCount(), 5);
    int expected = list->StartDataIndex();
    for (const Transform* child : content.Children()) ASSERT_EQ(child->Host()->GetComponent<Card>()->DataIndex(), expected++);
    ASSERT_EQ(expected - 1, list->EndDataIndex());
  }
  EXPECT_EQ(Sight(), "780..783");
  EXPECT_LE(source.shown.size(), 9u) << "views are used again, whatever the way";
  // The view stands where its cell is.
  const Ref<ListCellView> view = list->ViewOf(781);
  // Cell 781 begins 100 below the window's top edge, which is at 200.
  EXPECT_NEAR(RectTransform::Of(view->Transform())->WorldArea().max.y, 100, 0.1);
  EXPECT_NEAR(RectTransform::Of(view->Transform())->WorldArea().min.y, 0, 0.1);
  stage.Release();
}

TEST_F(Lists, StayWhereTheyAreWhenTheirCellsChange) {
  Make(ListDirection::Vertical, std::vector<float>(20, 100));
  // Cell 10 in the middle means a top of 1050 - 200 = 850. With 19 cells the list still reaches
  // 1500, so it can stay there.
  list->SnapTo(10, true);
  stage.Frames(2);
  const std::string before = Sight();
  source.sizes.pop_back();
  list->ReloadInPlace();
  EXPECT_EQ(Sight(), before);
  // Six cells leave 600 - 400 = 200 to scroll, so cell 2 comes first.
  source.sizes.resize(6);
  list->ReloadInPlace();
  EXPECT_EQ(Sight(), "2..5") << "at the end of what is left";
  source.sizes.resize(2);
  list->ReloadInPlace();
  EXPECT_EQ(Sight(), "0..1");
}

TEST_F(Lists, UseViewsAgainByTheirTemplate) {
  source.templates = {MakeTemplate("low"), MakeTemplate("high")};
  std::vector<float> sizes;
  for (int i = 0; i < 40; ++i) sizes.push_back(i % 2 ? 300 : 50);
  source.onFill = [](ListCellView& view) { EXPECT_EQ(view.CellIdentifier(), view.DataIndex() % 2 ? "high" : "low"); };
  Make(ListDirection::Horizontal, sizes);
  EXPECT_EQ(Sight(), "0..2");
  EXPECT_EQ(RectTransform::Of(list->ViewOf(1)->Transform())->Size().x, 300);
  for (int i = 0; i <= 100; ++i) list->ReloadData(static_cast<float>(i) / 100);
  // The content is 20 * 350 = 7000 wide, and its last 400 hold the end of cell 37 and the whole of
  // 38 and 39.
  EXPECT_EQ(Sight(), "37..39");
  EXPECT_LE(source.shown.size(), 6u);
}

TEST_F(Lists, EndWhatBelongedToACellWhenItsViewIsUsedAgain) {
  Trace ended;
  source.onFill = [&](ListCellView& view) {
    view.WhenDisabled().First().Subscribe([&ended, index = view.DataIndex()] { ended.Add(std::to_string(index)); }).AddTo(&view);
  };
  Make(ListDirection::Vertical, {400, 400});
  const Ref<ListCellView> view = list->ViewOf(0);
  list->ReloadData();
  // The same view comes back for the same cell, yet what the first filling subscribed has to end
  // in between.
  EXPECT_EQ(list->ViewOf(0), view);
  EXPECT_EQ(ended.Take(), "0");
  list->RefreshVisibleRange();
  Card::life.Take();
  list->RefreshActiveCellViews();
  EXPECT_EQ(Card::life.Take(), "refreshed 0");
  // Refreshing keeps the views in use, so nothing that belongs to their cells ends.
  EXPECT_EQ(ended.Take(), "");
}

TEST_F(Lists, TellTheirPosition) {
  struct Case {
    const char* what;
    std::vector<float> sizes;
    float asked, position;
    const char* sight;
  };
  // Half of the scrollable 800 is 400, where page 1 begins. Where nothing can scroll, the position
  // is 0 whatever was asked.
  for (const Case& c :
       {Case{"start", threePages, 0, 0, "0..0"}, Case{"middle", threePages, 0.5f, 0.5f, "1..1"}, Case{"end", threePages, 1, 1, "2..2"},
        Case{"all fits", {100, 100}, 1, 0, "0..1"}, Case{"empty", {}, 0.5f, 0, "-1..-1"}})
    for (const ListDirection direction : {ListDirection::Vertical, ListDirection::Horizontal}) {
      SCOPED_TRACE(c.what);
      Make(direction, c.sizes);
      list->ReloadData(c.asked);
      EXPECT_FLOAT_EQ(list->Position(), c.position);
      EXPECT_EQ(Sight(), c.sight);
      EXPECT_EQ(list->CellCount(), static_cast<int>(c.sizes.size()));
    }

  Make(ListDirection::Vertical, threePages);
  EXPECT_FLOAT_EQ(RectTransform::Of(list->ViewOf(0)->Transform())->WorldArea().max.y, 200) << "it starts at the top";
  stage.Press(list);
  // Beyond an end the content follows at half the finger's way: 160 gives 80, and 80 / 800 = 0.1.
  stage.MoveBy({0, -160});
  EXPECT_FLOAT_EQ(list->Position(), -0.1f);
  EXPECT_EQ(Sight(), "0..0");
  stage.MoveBy({0, 160 + 100});
  EXPECT_EQ(Sight(), "0..1") << "the neighbour counts while it is pulled in";
  // The finger is now 960 from its start, 160 past the end at 800. Half of that counts, so the
  // position is 880 / 800 = 1.1.
  stage.MoveBy({0, 700 + 160});
  EXPECT_FLOAT_EQ(list->Position(), 1.1f);
  stage.Release();
  stage.Frames(30);
  EXPECT_FLOAT_EQ(list->Position(), 1);
}

TEST_F(Lists, TellOneSnapForEachOrderThatStands) {
  // Gives all orders to a fresh list without a frame between them, from left to right. The snap
  // may be told only in a later frame.
  const auto atOnce = [this](auto... orders) {
    Make(ListDirection::Horizontal, threePages);
    (orders(*list), ...);
    EXPECT_EQ(trace.Take(), "") << "whoever subscribes after the order hears of it";
    return Rest();
  };
  const auto nearest = [](ListView& it) { it.SnapToNearest(); };
  const auto jump = [](ListView& it) { it.SnapTo(2, true); };
  const auto slide = [](ListView& it) { it.SnapTo(1); };
  EXPECT_EQ(atOnce(nearest), "snapped 0") << "also when nothing has to move";
  // The order given last stands, and the one it replaces is never told. An order for a missing
  // cell leaves the slide alone, while stopping or reloading ends it.
  EXPECT_EQ(atOnce(nearest, jump), "snapped 2");
  EXPECT_EQ(atOnce(jump, slide), "snapped 1");
  EXPECT_EQ(atOnce(slide, [](ListView& it) { it.SnapTo(3); }), "snapped 1") << "there is no such cell";
  EXPECT_EQ(atOnce(slide, [](ListView& it) { it.StopTween(); }), "");
  EXPECT_EQ(atOnce(slide, [](ListView& it) { it.ReloadData(); }), "");
  EXPECT_EQ(atOnce([this](ListView& it) {
              source.sizes.clear();
              it.ReloadData();
              it.SnapToNearest();
              it.SnapTo(0);
              it.SnapToAdjacent(true, true);
            }),
            "");

  Make(ListDirection::Horizontal, threePages);
  list->Host()->SetActive(false);
  // An order to an inactive list is kept and carried out once the list is active.
  list->SnapTo(1);
  EXPECT_EQ(Rest(), "");
  list->Host()->SetActive(true);
  EXPECT_EQ(Rest(), "snapped 1");
  // The slide may depend neither on the game's clock nor on the ScrollRect being enabled.
  Clock::SetScale(0);
  list->Scroll()->SetEnabled(false);
  list->SnapTo(2);
  EXPECT_EQ(Rest(), "snapped 2") << "a locked list over a frozen game";
  EXPECT_EQ(Sight(), "2..2");
}

TEST_F(Lists, GoOnePageOnWithAFlick) {
  struct Case {
    ListDirection direction;
    int from;
    bool forward, loop;
    const char* snapped;
  };
  using enum ListDirection;
  // In a vertical list, forward is a finger going down, which pulls in the cell before: from 1 it
  // leads to 0, and with a loop from 0 round to 2. At an end without a loop the list goes back to
  // the cell it came from and still tells a snap.
  for (const Case& c : {Case{Horizontal, 0, true, false, "snapped 1"}, Case{Horizontal, 0, false, false, "snapped 0"},
                        Case{Horizontal, 2, true, false, "snapped 2"}, Case{Horizontal, 2, true, true, "snapped 0"},
                        Case{Horizontal, 0, false, true, "snapped 2"}, Case{Vertical, 1, true, false, "snapped 0"},
                        Case{Vertical, 1, false, false, "snapped 2"}, Case{Vertical, 0, true, true, "snapped 2"}}) {
    SCOPED_TRACE(std::string(c.direction == Horizontal ? "horizontal " : "vertical ") + std::to_string(c.from) +
                 (c.forward ? " on" : " back"));
    Make(c.direction, threePages, c.loop);
    list->SnapTo(c.from, true);
    Rest();
    // Forward is to the left, or down.
    const vec2 way = (c.direction == Horizontal ? vec2(150, 0) : vec2(0, 150)) * (c.forward ? -1.0f : 1.0f);
    Flick(way, c.forward);
    EXPECT_EQ(Rest(), c.snapped);
    EXPECT_EQ(list->StartDataIndex(), list->EndDataIndex());
  }
}

TEST_F(Lists, CountStepsFromWhereTheDragBegan) {
  Make(ListDirection::Horizontal, std::vector<float>(5, 400));
  list->SnapToAdjacent(true);
  // The first step is still under way, so this one has to count from its target, not from what is
  // in sight.
  list->SnapToAdjacent(true);
  EXPECT_EQ(Rest(), "snapped 2") << "two taps on the page button";
  // After 300 of 400 page 3 is already the nearest. A step counted from there would end on 4.
  Flick({-300, 0}, true);
  EXPECT_EQ(Rest(), "snapped 3") << "though the next page was nearer when the finger let go";
  Flick({-300, 0}, std::nullopt);
  EXPECT_EQ(Rest(), "snapped 4");
}

TEST_F(Lists, ComeToRestOnACellWhenTheyAreToldTo) {
  Make(ListDirection::Horizontal, std::vector<float>(9, 400));
  list->OnScrollingChanged().Subscribe([&](bool on) { trace.Add(on ? "scrolls" : "stops"); }).AddTo(list);
  list->OnTweeningChanged().Subscribe([&](bool on) { trace.Add(on ? "slides" : "rests"); }).AddTo(list);
  stage.Drag(list, {-390, 0});
  stage.Frames(120);
  EXPECT_EQ(trace.Take(), "scrolls stops");
  // Turning snapping on does not move a list at rest; only the next scrolling that ends leads to a
  // slide.
  list->SetSnapping(true);
  stage.Frames(10);
  EXPECT_EQ(trace.Take(), "");
  stage.Drag(list, {-90, 0});
  stage.Frames(120);
  // How far the list rolls on depends on the speed of the drag, so the page is read and not
  // assumed.
  const int page = list->StartDataIndex();
  EXPECT_EQ(trace.Take(), "scrolls stops slides rests snapped " + std::to_string(page));
  EXPECT_EQ(list->EndDataIndex(), page);
  EXPECT_EQ(list->CellIndexAt(list->Position()), page);

  list->SnapTo(0);
  stage.Frames(2);
  stage.Press(list);
  EXPECT_TRUE(list->IsTweening()) << "a press does not stop it";
  stage.MoveBy({20, 0});
  EXPECT_FALSE(list->IsTweening());
  EXPECT_EQ(trace.Take(), "slides scrolls rests");
  stage.Release();
}

TEST_F(Lists, RunOnWithoutEnd) {
  Make(ListDirection::Horizontal, {400, 400, 400, 400}, true);
  EXPECT_EQ(Sight(), "0..0");
  EXPECT_FLOAT_EQ(list->Position(), 0);
  list->SnapTo(3);
  stage.Frames(3);
  EXPECT_EQ(Sight(), "3..0") << "the shorter way round";
  EXPECT_EQ(Rest(), "snapped 3");
  // The cell index counts on without wrapping, and the data index is its remainder by 4. So cell 3
  // to the left of 0 has -1, and ten steps on lead to 9, which is cell 1.
  EXPECT_EQ(list->ViewOf(3)->CellIndex(), -1);
  EXPECT_FLOAT_EQ(list->Position(), 1);
  for (int i = 0; i < 10; ++i) {
    list->SnapToAdjacent(true);
    Rest();
  }
  EXPECT_EQ(Sight(), "1..1");
  EXPECT_EQ(list->ViewOf(1)->CellIndex(), 9);
  EXPECT_EQ(list->CellIndexAt(list->Position()), 1);
  stage.Press(list);
  // Goes 6200 back from 9 * 400 = 3600 to -2600. There the window cuts cells -7 and -6, whose data
  // indices are 1 and 2.
  for (int i = 0; i < 20; ++i) stage.MoveBy({310, 0});
  EXPECT_EQ(Sight(), "1..2");
  EXPECT_EQ(list->ViewOf(1)->CellIndex(), -7);
  stage.Release();

  Make(ListDirection::Horizontal, {150, 150}, true);
  list->SnapToAdjacent(false);
  EXPECT_EQ(Rest(), "snapped 0") << "what fits does not loop";
}

TEST_F(Lists, RestWithACellInTheMiddleAsFarAsTheEndsAllow) {
  Make(ListDirection::Vertical, std::vector<float>(10, 100));
  struct Case {
    int cell;
    float top;
  };
  // The top is the cell's middle less half the window, kept between 0 and 600. Cell 4 gives 450 -
  // 200 = 250, cell 1 gives -50 and so 0, and cell 9 gives 750 and so 600.
  for (const Case& c : {Case{0, 0}, Case{1, 0}, Case{4, 250}, Case{9, 600}}) {
    list->SnapTo(c.cell, true);
    EXPECT_FLOAT_EQ(list->Scroll()->Content()->AnchoredPosition().y, c.top);
    EXPECT_EQ(Rest(), "snapped " + std::to_string(c.cell));
  }
  EXPECT_EQ(list->CellIndexAt(0), 0) << "of several that rest there, the first";
  list->SetSpacing(10);
  list->SetPadding({20, 30});
  list->ReloadData(1);
  EXPECT_FLOAT_EQ(list->Scroll()->Content()->AnchoredPosition().y, 20 + 10 * 100 + 9 * 10 + 30 - 400);

  // Few cells stand at the end when the list asks for it. Many fill it as ever.
  list->SetStandsAtEnd(true);
  const auto bottomOf = [&](int cell) { return RectTransform::Of(list->ViewOf(cell)->Transform())->WorldArea().min.y; };
  source.sizes = {100, 100};
  list->ReloadData();
  // The window's bottom edge is at -200, and the padding after the last cell stays free above it.
  EXPECT_NEAR(bottomOf(1), -200 + 30, 0.1);
  EXPECT_NEAR(bottomOf(0), -200 + 30 + 100 + 10, 0.1);
  source.sizes.assign(10, 100);
  list->ReloadData();
  EXPECT_NEAR(bottomOf(0), 200 - 20 - 100, 0.1);
}

TEST_F(Lists, OutliveTheirSourceAndItsMistakes) {
  SetErrorHook([this](const std::exception_ptr& error) { trace.Add(MessageOf(error)); });
  source.onFill = [](ListCellView& view) {
    if (view.DataIndex() == 1) throw std::runtime_error("no such product");
  };
  Make(ListDirection::Vertical, std::vector<float>(4, 100));
  // The hook refers to this fixture, so it must not stay set after the test.
  SetErrorHook({});
  EXPECT_EQ(trace.Take(), "no such product");
  EXPECT_EQ(Sight(), "0..3");
  // A cell whose filling threw keeps its view and its place in the range.
  EXPECT_TRUE(list->ViewOf(1));
  // Nothing is being filled at this point, and a view may be asked for only while the list is
  // asking its source.
  EXPECT_THROW(list->GetCellView(source.templates[0]), std::logic_error);
  {
    Cards brief;
    brief.sizes = {10};
    brief.templates = source.templates;
    list->SetDataSource(&brief);
    list->ReloadData();
    EXPECT_EQ(list->CellCount(), 1);
  }
  // The source has just gone out of scope. The list must not reach into it any more and counts as
  // empty.
  list->ReloadData();
  EXPECT_EQ(list->CellCount(), 0);
  stage.Frames(2);
}

}  // namespace
}  // namespace Engine
