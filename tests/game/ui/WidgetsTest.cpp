/*
 * Builds small widgets from YAML templates on a test stage, steps frames and compares what can be
 * seen with worked-out values. Frames stand for time at thirty to the second, so the expected
 * widths, colours and counts follow from the frame numbers. Where order matters, as with tabs and
 * level-ups, events are gathered in a trace, and each reading of it covers only what happened
 * since the last one.
 */
#include <gtest/gtest.h>

#include "engine/core/Single.h"
#include "engine/data/content/BuiltIn.h"
#include "game/foundation/events/App.h"
#include "game/foundation/rendering/SortingLayers.h"
#include "game/ui/AdditiveExp.h"
#include "game/ui/BGRotater.h"
#include "game/ui/ButtonEffect.h"
#include "game/ui/GaugeUI.h"
#include "game/ui/SharedUiCamera.h"
#include "game/ui/SwingableNumberText.h"
#include "game/ui/TabGroup.h"
#include "tests/support/ContentFolder.h"
#include "tests/support/Stage.h"
#include "tests/support/Trace.h"

namespace Radez::QV::UI {

struct Numbers : Engine::Component {
  FIELDS(Numbers, (SwingableNumberText, gold), (AdditiveExp, exp))
};
REGISTER(Numbers)

// Says when it opens and closes, and whether it can be seen then.
struct NoisyTabView : TabView {
  // Shared by all views, since they are made from a template and the test cannot hand them a trace
  // of its own.
  static Trace& Log() { return Engine::Single<Trace>(); }
  // The mark follows the name, so a page that was already inactive would show up as "close
  // p(hidden)" and fail the comparison.
  void Say(const char* what) const { Log().Add(what + Name() + (Host()->ActiveSelf() ? "" : "(hidden)")); }
  void OnOpen() override { Say("open "); }
  void OnClose() override {
    // The base goes first, so the log tells the state that it leaves behind: the page is still
    // active here and is hidden only afterwards.
    TabView::OnClose();
    Say("close ");
  }
};
REGISTER(NoisyTabView)
struct TabbedScreen : Engine::Component {
  FIELDS(TabbedScreen, (TabViewController, tabs))
};
REGISTER(TabbedScreen)

namespace {

using Engine::Ref;

class Widgets : public testing::Test {
protected:
  // From the template of that text, on the stage.
  template <class T>
  Ref<T> Make(std::string_view yaml) {
    // The template has to be on disk before it is loaded by its name. The instance goes under the
    // canvas, so rects and clicks work as on a real screen.
    folder.Write("templates/Made.yaml", yaml);
    return Instantiate(Engine::BuiltIn::Load<T>("Made"), Ref<Engine::Transform>(stage.CanvasPlace().Host()->Transform()));
  }

  Engine::ContentFolder folder;
  Engine::Stage stage;  // ten frames take a third of a second
  Trace trace;
};

// --- Gauges ---

TEST_F(Widgets, AGaugeGoesToItsValue) {
  const auto gauge =
      Make<RectTransformToGaugeUI>("{name: bar, rect: {size: [200, 10]}, components: [{RectTransformToGaugeUI: {duration: 0.2}}]}");
  const auto width = [&] { return gauge->Target()->Size().x; };
  EXPECT_FALSE(gauge->IsTweening());
  gauge->SetImmediate(0.25f);
  EXPECT_EQ(width(), 50);
  EXPECT_EQ(gauge->Target()->Size().y, 10);
  gauge->Set(0.5f);
  // Three frames are 0.1 s, half of the duration, so the width is halfway from 50 to 100.
  stage.Frames(3);
  EXPECT_TRUE(gauge->IsTweening());
  EXPECT_NEAR(width(), 75, 0.1);
  gauge->Set(1);
  EXPECT_NEAR(width(), 100, 0.1) << "the first change jumps to its end";
  // Eight frames are about 0.27 s, more than the 0.2 s that the change takes.
  stage.Frames(8);
  EXPECT_EQ(width(), 200);
  EXPECT_FALSE(gauge->IsTweening());
}

TEST_F(Widgets, AGaugeWithASpeedTurnsRoundOnItsWay) {
  const auto gauge =
      Make<ImageToGaugeUI>("{name: bar, components: [{Image: {fillAmount: 0}}, {ImageToGaugeUI: {duration: 1, speedBased: true}}]}");
  const Engine::Tween first = gauge->Set(1);
  // With speedBased the duration is the time for the whole range: half a second fills half the
  // gauge. The way back from 0.5 to 0.25 then takes a quarter of a second, which the nine frames
  // below cover.
  stage.Frames(15);
  gauge->Set(0.25f);
  // The first tween is turned round, not finished, so the fill goes on from 0.5 and does not jump
  // to 1.
  EXPECT_TRUE(first.IsPlaying());
  EXPECT_NEAR(gauge->Target()->FillAmount(), 0.5, 0.01);
  stage.Frames(9);
  EXPECT_NEAR(gauge->Target()->FillAmount(), 0.25, 0.01);
}

// --- Buttons ---

TEST_F(Widgets, AButtonAnswersTheFinger) {
  folder.Write("resources/Effect.yaml", R"(
type: ButtonEffectSetting
pressed: {scaleTween: {to: 0.9}, colorTween: {colorTint: "#808080"}}
disable: {swapColor: "#800000"}
)");
  const auto button = Make<Engine::Button>(R"(
name: button
components: [Button, {ButtonEffect: {setting: Effect}}, {Image: {color: "#ffffff"}}]
)");
  const auto image = button->GetComponent<Engine::Image>();
  // Colour and scale in one string, the scale in per cent: "808080FF 90" is a grey button at nine
  // tenths of its size.
  const auto looks = [&] { return image->Color().ToHex() + " " + std::to_string(std::lround(button->Transform()->LocalScale().x * 100)); };
  stage.Press(button);
  stage.Frames(4);
  EXPECT_EQ(looks(), "808080FF 90");
  stage.Release();
  stage.Frames(4);
  EXPECT_EQ(looks(), "FFFFFFFF 100");

  // Off and on again between two frames leaves no trace; off during a click does, though the colours were just on their way back.
  button->SetInteractable(false);
  button->SetInteractable(true);
  stage.Frames();
  EXPECT_EQ(looks(), "FFFFFFFF 100");
  // A colour set from outside becomes the one to return to: the button comes back yellow at the
  // end of this part, not white as in the template.
  image->SetColor(Colour::Yellow);
  // Switches the button off from within its own click, while the release is still being handled.
  button->OnClick().Subscribe([&] { button->SetInteractable(false); }).AddTo(button);
  stage.Click(button);
  stage.Frames(6);
  EXPECT_EQ(looks(), "800000FF 100");
  stage.Press(button);
  stage.Frames(4);
  stage.Release();
  EXPECT_EQ(looks(), "800000FF 100") << "it hears nothing while it is off";
  button->SetInteractable(true);
  stage.Frames();
  EXPECT_EQ(looks(), "FFFF00FF 100");

  // One that is switched off under the finger stays small until it is pressed again.
  stage.Press(button);
  stage.Frames(4);
  button->SetInteractable(false);
  stage.Release();
  stage.Frames(6);
  EXPECT_EQ(looks(), "800000FF 90");
}

// --- Tabs ---

TEST_F(Widgets, TabsShowOnePageAtATime) {
  // Page q alone has a canvas and a raycaster, so it is hidden by turning these off, while p and r
  // are made inactive. The default index 1 makes q the first page.
  const auto screen = Make<TabbedScreen>(R"(
name: screen
components: [{TabbedScreen: {tabs: {tabGroup: bar, tabViews: [p, q, r]}}}]
children:
  - name: bar
    components: [{TabGroup: {tabButtons: [a, b, c], defaultIndex: 1}}]
    children:
      - {name: a, rect: {size: [100, 50], x: -200}, components: [Button, RaycastArea]}
      - {name: b, rect: {size: [100, 50]}, components: [Button, RaycastArea]}
      - {name: c, rect: {size: [100, 50], x: 200}, components: [Button, RaycastArea]}
  - {name: p, components: [NoisyTabView]}
  - {name: q, components: [NoisyTabView, Canvas, Raycaster]}
  - {name: r, components: [NoisyTabView]}
)");
  // Subscribed before Initialize so that the first choice is logged too. The index comes before
  // the pages' own words, which shows that it changes before the old page closes and the new one
  // opens.
  screen->tabs.TabGroup()->CurrentTabIndex().Subscribe([](int index) { NoisyTabView::Log().Add(std::to_string(index)); }).AddTo(screen);
  const auto log = [] { return NoisyTabView::Log().Take(); };
  screen->tabs.Initialize();
  EXPECT_EQ(log(), "1 open q");
  const Ref<Engine::Canvas> canvas = stage.Find("q")->GetComponent<Engine::Canvas>();
  EXPECT_TRUE(canvas->Enabled());
  stage.Click("b");
  EXPECT_EQ(log(), "") << "the chosen tab cannot be chosen again";
  stage.Click("a");
  EXPECT_EQ(log(), "0 close q open p");
  EXPECT_FALSE(canvas->Enabled());
  EXPECT_TRUE(canvas->Host()->ActiveSelf()) << "a page with a canvas lives on";
  stage.Click("c");
  EXPECT_FALSE(stage.Find("p")->ActiveSelf());
  screen->tabs.CurrentTabViewClose();
  // The second call finds nothing open, so "close r" stands in the log only once.
  screen->tabs.CurrentTabViewClose();
  EXPECT_EQ(log(), "2 close p open r close r");
}

// --- Numbers ---

TEST_F(Widgets, ANumberCountsToItsTarget) {
  const Ref<Numbers> numbers = stage.Spawn<Numbers>();
  SwingableNumberText& gold = numbers->gold;
  const auto text = [&] { return gold.DisplayText()->Text(); };
  // Even a skipped count needs a frame to reach its end, so it is not complete right after the
  // call.
  gold.ExecuteTween(500, {.isSkipTween = true, .initialValue = 100});
  EXPECT_FALSE(gold.IsComplete());
  stage.Frames();
  EXPECT_EQ(text(), "500");
  EXPECT_TRUE(gold.IsComplete());

  // Near this value neighbouring doubles lie 1024 apart, so the text can match the current number
  // to its last digit only if both come from the same whole number.
  gold.ExecuteTween(9'000'000'000'000'000'001, {.prefix = "+{0}"});
  stage.Frames(4);
  EXPECT_FALSE(gold.IsComplete());
  EXPECT_EQ(text(), "+" + std::to_string(gold.Current().Value()));
  // A call during a running count changes its target but not its prefix, hence "+20" and not
  // "-20".
  gold.ExecuteTween(20, {.prefix = "-{0}"});
  gold.ForceComplete();
  EXPECT_EQ(text(), "+20");
  EXPECT_TRUE(gold.IsComplete());
}

TEST_F(Widgets, ExperienceFillsLevelAfterLevel) {
  const Ref<Numbers> numbers = stage.Spawn<Numbers>();
  AdditiveExp& exp = numbers->exp;
  const Ref<Engine::Image> gauge = stage.Find("expGauge")->GetComponent<Engine::Image>();
  // Both streams go into one trace, which shows that the level-up event comes before the new level
  // is displayed. The leading 0 in the first state is the level held at subscription.
  trace.Follow(Postman::GlobalBroker().Receive<Events::LevelUpEvent>().Select([](const auto& event) { return event.Key(); }));
  trace.Follow(Observable<std::uint16_t>(exp.NowDisplayLevel()));
  // The gain runs from 50/100 on level 3 through all 200 of level 4 to 25/50 on level 5.
  AdditiveExp::Gain gain{.key = "hero", .beforeLevel = 3, .beforeExp = 50, .afterLevel = 5, .afterExp = 25, .maxLevel = 80};
  gain.requiredExpToNextLevels = {{3, 100}, {4, 200}, {5, 50}};
  const auto state = [&] {
    return trace.Take() + " " + std::to_string(std::lround(gauge->FillAmount() * 100)) + "% " +
           std::to_string(exp.NowDisplayExp().Value()) + "/" + std::to_string(exp.NowDisplayNeedExp().Value()) +
           (exp.IsMax().Value() ? " max" : "") + (exp.IsAdditived().Value() ? " done" : "");
  };
  exp.Initialize(gain);
  stage.Frames(5);
  EXPECT_EQ(state(), "0 3 50% 50/100");
  exp.PlayAdditive();
  // Each level's share takes one second, whatever its size. Half a second covers half of the 50
  // points still missing on level 3, hence 75/100. One second later level 3 is done and level 4 is
  // half full, and after 1.5 s more the last share has ended.
  stage.Frames(15);
  EXPECT_EQ(state(), " 75% 75/100");
  stage.Frames(30);
  EXPECT_EQ(state(), "hero 4 50% 100/200");
  stage.Frames(45);
  EXPECT_EQ(state(), "hero 5 50% 25/50 done");

  // Up to the highest level, for which the table has no line.
  gain.maxLevel = 5;
  gain.requiredExpToNextLevels.Remove(5);
  exp.Initialize(gain);
  EXPECT_FALSE(exp.IsAdditived().Value());
  exp.PlayAdditive();
  stage.Frames(2);
  exp.ForceAdditiveComplete();
  // Finishing by force still passes through each level and sends its event. At the highest level
  // the bar is full and the points read 0, although the gain says 25, while the need shown is
  // level 4's 200.
  EXPECT_EQ(state(), "3 hero 4 hero 5 100% 0/200 max done");
  gain.beforeLevel = 5;
  exp.Initialize(gain);
  // A hero who starts at the highest level is done without PlayAdditive, and the trace stays empty
  // because the displayed level does not change.
  EXPECT_EQ(state(), " 100% 0/200 max done");
}

// --- Scenery and cameras ---

TEST_F(Widgets, AStageShowsTheSceneryThatFacesTheViewer) {
  // The huge duration keeps the scenery from turning noticeably by itself, so the angle is the one
  // that the test sets.
  std::string yaml = "name: stage\ncomponents: [{BGRotater: {rotateDuration: 100000, blds: [";
  for (int i = 0; i < 8; ++i) yaml += "b" + std::to_string(i) + ", ";
  yaml += "], spotlights: [s0, s1, s2, s3, s4, s5]}}]\nchildren:\n  - {name: rotateBG, rotation: [0, 0.1, 0]}\n";
  for (int i = 0; i < 8; ++i) yaml += "  - {name: b" + std::to_string(i) + "}\n";
  for (int i = 0; i < 6; ++i) yaml += "  - {name: s" + std::to_string(i) + "}\n";
  const Ref<BGRotater> rotater = Make<BGRotater>(yaml);
  const auto shown = [&] {
    // The rotater needs a frame to act on a new angle before its children are looked at.
    stage.Frames();
    std::string text;
    for (const Engine::Transform* child : rotater->Transform()->Children())
      if (child->Host()->ActiveSelf() && child->Name() != "rotateBG") text += child->Name() + " ";
    return text;
  };
  EXPECT_EQ(shown(), "b0 b1 s0 s1 s2 s3 s4 ");
  // With eight pieces of 45 degrees each, 350 falls into the last eighth of the circle, between b7
  // and b0. The names come in template order, so b0 is still written first.
  stage.Find("rotateBG")->Transform()->SetEuler({0, 350, 0});
  EXPECT_EQ(shown(), "b0 b7 s0 s1 s2 s3 s5 ");
}

TEST_F(Widgets, ACanvasTakesTheSharedCameraAsSoonAsItIsThere) {
  const auto canvas = Make<Engine::Canvas>(R"(
name: canvas
components: [{Canvas: {sortingLayer: Popup}}, {SyncCameraDepth: {targetCanvas: canvas, targetCamera: own}}]
children: [{name: own, components: [Camera]}]
)");
  const Ref<Engine::Camera> own = stage.Find("own")->GetComponent<Engine::Camera>();
  EXPECT_EQ(own->Depth(), SortingLayers::NameToValue("Popup"));
  EXPECT_TRUE(own->Enabled());
  const Ref<SharedUiCamera> shared = stage.Spawn<SharedUiCamera>();
  // No frame is stepped in between: the shared camera takes over during its own spawning.
  EXPECT_FALSE(own->Enabled());
  EXPECT_EQ(canvas->WorldCamera(), shared->UiCamera());
  EXPECT_EQ(shared->UiCamera()->Depth(), own->Depth());
  // The destruction takes effect with the next frame, after which nobody may find the shared
  // camera any more.
  Destroy(Ref<SceneObject>(shared->Host()));
  stage.Frames();
  EXPECT_FALSE(SharedUiCamera::Instance().Value());
}

}  // namespace
}  // namespace Radez::QV::UI
