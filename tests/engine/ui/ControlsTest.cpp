/*
 * Checks buttons, toggles and sliders by pressing them as a player would and by setting them from
 * code. The fixture spawns a panel with one of each, and subscribers write what they hear into a
 * trace, which is then compared as text. Taking the trace also empties it, so each expectation
 * covers only what happened since the last one. A final test spawns sliders of its own and looks
 * at their fill and handle.
 */
#include <gtest/gtest.h>

#include "engine/core/ErrorHook.h"
#include "engine/ui/Graphic.h"
#include "engine/ui/controls/Slider.h"
#include "engine/ui/controls/Toggle.h"
#include "tests/support/Stage.h"
#include "tests/support/Trace.h"

namespace Engine {
namespace {

// Tools in a popup of the game.
class ControlPanel : public Component {
  // The field names matter: the tests press the controls on the stage by these very names, such as
  // okButton.
  FIELDS(ControlPanel, (Ref<Button>, okButton), (Ref<Toggle>, musicToggle), (Ref<Slider>, countSlider))
public:
  Ref<Button>& Ok() { return okButton; }
  Ref<Toggle>& Music() { return musicToggle; }
  Ref<Slider>& Count() { return countSlider; }
};
REGISTER(ControlPanel)

class Controls : public testing::Test {
protected:
  // The stage must come before the panel, whose initialiser spawns on it.
  Stage stage;
  Ref<ControlPanel> panel = stage.Spawn<ControlPanel>();
  Trace trace;
};

TEST_F(Controls, WorkOnlyWhileNothingForbidsIt) {
  const Ref<Button> ok = panel->Ok();
  ok->OnClick().Subscribe([&] { trace.Add("click"); });
  PointerTrigger::Of(ok)->OnPointerDown().Subscribe([&] { trace.Add("down"); });
  ok->OnPointerUp().Subscribe([&] { trace.Add("up"); });
  // Gives the events of one click in the order they arrived.
  const auto click = [&] {
    stage.Click("okButton");
    return trace.Take();
  };
  EXPECT_EQ(click(), "down up click");
  ok->SetInteractable(false);
  EXPECT_EQ(click(), "down up") << "it still takes the touch";
  ok->SetInteractable(true);
  // The group sits on the panel, above the button. The button's own switch is still on, yet it is
  // no longer effective.
  const Ref<CanvasGroup> group = panel->AddComponent<CanvasGroup>();
  group->SetInteractable(false);
  EXPECT_FALSE(ok->IsEffective());
  EXPECT_EQ(click(), "down up");
  // A group on the button itself that ignores its parents lifts the panel's ban.
  ok->AddComponent<CanvasGroup>()->SetIgnoreParentGroups(true);
  EXPECT_EQ(click(), "down up click");

  SetErrorHook([this](const std::exception_ptr& error) { trace.Add(MessageOf(error)); });
  // What a subscriber throws ends up in the hook after the earlier subscribers have run. The
  // second click gives the same text, so the throwing subscriber stays subscribed.
  ok->OnClick().Subscribe([] { throw std::runtime_error("oops"); });
  EXPECT_EQ(click(), "down up click oops");
  EXPECT_EQ(click(), "down up click oops");
  // The hook captures this fixture and must not outlive it.
  SetErrorHook({});
}

TEST_F(Controls, TellChangesOnly) {
  panel->Music()->OnValueChanged().Subscribe([&](bool isOn) { trace.Add(isOn ? "on" : "off"); });
  stage.Click("musicToggle");
  EXPECT_EQ(trace.Take(), "on");
  // The click has already switched it on, so this changes nothing and nobody is told. Subscribing
  // does not report the present state either, hence the empty trace.
  panel->Music()->SetIsOn(true);
  panel->Music()->OnValueChanged().Subscribe([&] { trace.Add("late"); });
  EXPECT_EQ(trace.Take(), "");
  panel->Music()->SetIsOn(false);
  EXPECT_EQ(trace.Take(), "off late");
}

TEST_F(Controls, LetASliderAndACounterFollowEachOther) {
  const Ref<Slider> slider = panel->Count();
  slider->SetMin(1);
  slider->SetMax(5);
  slider->SetWholeNumbers(true);
  ReactiveProperty<int> counter(2);
  slider->OnValueChanged().Subscribe([&](float value) {
    // The values stay whole and between 1 and 5, so the first character of a text like 2.000000 is
    // the entire number.
    trace.Add(std::to_string(value).substr(0, 1));
    // Setting the counter sets the slider again. The circle ends there because the slider does not
    // report a value it already has.
    counter.Set(static_cast<int>(value));
  });
  // Subscribing calls back at once with the present value, so the slider moves to 2 and reports
  // it.
  counter.Subscribe([&](int value) { slider->SetValue(static_cast<float>(value)); });
  EXPECT_EQ(trace.Take(), "2");
  // Whole numbers only: 2.4 is rounded to 2, which is no change.
  slider->SetValue(2.4f);
  EXPECT_EQ(trace.Take(), "");
  // Values beyond the range are held at its end, so 99 becomes 5.
  slider->SetValue(99);
  slider->SetValue(std::numeric_limits<float>::quiet_NaN());
  EXPECT_EQ(trace.Take(), "5 1") << "what is no number counts as the lower end";

  // The press lands in the middle of the slider, and halfway between 1 and 5 is 3.
  stage.Press("countSlider");
  EXPECT_EQ(counter.Value(), 3) << "a press moves it, too";
  stage.MoveBy({24, 0});
  EXPECT_EQ(counter.Value(), 4);
  stage.MoveBy({900, 0});
  stage.Release();
  EXPECT_EQ(counter.Value(), 5);
  // Were the click taken, it would put the slider back to 3.
  slider->SetInteractable(false);
  stage.Click("countSlider");
  EXPECT_EQ(counter.Value(), 5);
}

TEST_F(Controls, ShowASlidersValue) {
  struct Case {
    SliderDirection direction;
    vec2 fillMin, fillMax, handle;
  };
  // At a value of 0.25 the fill covers the quarter where the direction starts: 0 to 0.25 for
  // Right, but 0.75 to 1 for Left. The handle sits at the fill's moving end, with both its anchors
  // on one point.
  for (const Case& c : {Case{SliderDirection::Right, {0, 0.5f}, {0.25f, 0.5f}, {0.25f, 0.5f}},
                        Case{SliderDirection::Left, {0.75f, 0.5f}, {1, 0.5f}, {0.75f, 0.5f}},
                        Case{SliderDirection::Up, {0.5f, 0}, {0.5f, 0.25f}, {0.5f, 0.25f}}}) {
    const Ref<Slider> slider = stage.Spawn<Slider>([&](Slider& each) { each.SetDirection(c.direction); });
    slider->SetValue(0.25f);
    const RectTransform &fill = *RectTransform::Of(stage.Find("fill")), &handle = *RectTransform::Of(stage.Find("handle"));
    EXPECT_EQ(fill.AnchorMin(), c.fillMin);
    EXPECT_EQ(fill.AnchorMax(), c.fillMax);
    EXPECT_EQ(handle.AnchorMin(), c.handle);
    EXPECT_EQ(handle.AnchorMax(), c.handle);
    // The next round looks for its parts by the same names and must not find those of this slider.
    Destroy(slider->Host());
  }
  const Ref<Image> gauge = stage.Place("gauge", {0, 0}, {100, 100})->AddComponent<Image>();
  // A filled image shows the value by its fill amount, so the slider has to pass the value on to
  // it.
  gauge->SetKind(ImageKind::Filled);
  const Ref<Slider> slider = stage.Spawn<Slider>([&](Slider& each) { each.SetFill(gauge->Rectangle()); });
  slider->SetValue(0.6f);
  EXPECT_FLOAT_EQ(gauge->FillAmount(), 0.6f);
}

}  // namespace
}  // namespace Engine
