/*
 * Plays finger events into the input system and checks which messages come out, and in which
 * order. The fixture subscribes to the messages before the first frame; Touch puts in one event
 * and runs the stage, and the names of the messages gather in a trace that each check takes and
 * empties. The last tests leave the fixture aside: one drives a real battle from press to
 * movement, the other checks the rounding of directions.
 */
#include <gtest/gtest.h>

#include "driver/Dojo.h"
#include "engine/input/Input.h"
#include "engine/ui/Graphic.h"
#include "engine/ui/controls/Button.h"
#include "game/foundation/events/InputSystems.h"
#include "game/world/input/InputSystem.h"
#include "tests/support/GameStage.h"
#include "tests/support/Trace.h"

namespace Radez::QV::InputSystems {
namespace {

using Kind = Engine::WindowEvent::Kind;

// The battle's own input object on a screen of 96 dots an inch, at 30 frames a second: a centimetre is 38 dots.
class Touches : public testing::Test {
protected:
  Touches() {
    using namespace Events::InputSystems;
    Hear<BeginInput, EndInput, Aborted, Tap, Flick, BeginJoystickMove, JoystickMove, EndJoystickMove, BeginLongPress, EndLongPress>();
    stage.Frames();
  }

  // Subscribes once for each message type, by a fold over the comma. A message is noted by its
  // bare type name, with a 2 added when its finger is not the first in order, and its data is kept
  // in last for checks on the joystick.
  template <class... Messages>
  void Hear() {
    (Postman::GlobalBroker()
         .Receive<Messages>()
         .Subscribe([this](const Messages& message) {
           heard.Add(std::string(Engine::Detail::WithoutNamespaces(Engine::TypeName<Messages>())) +
                     (message.EventData()->Order == 1 ? "" : "2"));
           last = *message.EventData();
         })
         .AddTo(input),
     ...);
  }
  // The offset counts from the middle of the screen and not from the finger's last position, so a
  // path of 7, 14, 21 moves 7 dots in each step.
  void Touch(Kind kind, vec2 offset = {}, int finger = 0) {
    Engine::Input::Put({.kind = kind, .finger = finger, .position = middle + offset});
    stage.Frames();
  }

  const vec2 middle{360, 640};
  // Declared before the input object, so that the stage stands when the object is added.
  GameStage stage;
  Ref<SceneObject> input = GameStage::Add("battle/Input");
  Trace heard;
  InputEventData last;
};

TEST_F(Touches, AreToldApartByTheirPathAndTheirTime) {
  // A wobble of up to 7 dots is still a tap, while a reach of 10 starts the joystick even if the
  // finger comes back. The flick still moves 60 - 25 = 35 dots in its last step; with a second 60
  // that step is 0 and no flick follows. Twenty zeros hold the finger for 20 / 30 of a second,
  // about 0.67.
  const struct {
    const char* gesture;
    std::vector<float> path;  // dots to the right, in each frame between the press and the release
    const char* messages;
  } cases[] = {
      {"a click", {}, "Tap"},
      {"a click that wobbles", {4, 7, 5}, "Tap"},
      {"there and back is no tap", {10, 0, 0}, "BeginJoystickMove JoystickMove JoystickMove EndJoystickMove"},
      {"a slow drag", {7, 14, 21}, "BeginJoystickMove JoystickMove JoystickMove EndJoystickMove"},
      {"a flick", {25, 60}, "BeginJoystickMove JoystickMove JoystickMove EndJoystickMove Flick"},
      {"a fast drag that stops", {25, 60, 60}, "BeginJoystickMove JoystickMove JoystickMove JoystickMove EndJoystickMove"},
      {"one jerk", {60}, "BeginJoystickMove JoystickMove EndJoystickMove"},
      {"a held finger taps by itself", std::vector<float>(20), "BeginLongPress Tap Tap EndLongPress"},
      {"held, then dragged",
       {0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 20},
       "BeginLongPress Tap EndLongPress BeginJoystickMove JoystickMove EndJoystickMove"},
  };
  for (const auto& [gesture, path, messages] : cases) {
    Touch(Kind::FingerDown);
    for (const float right : path) Touch(Kind::FingerMoved, {right, 0});
    // The release comes where the path ended, so that it adds no movement of its own.
    Touch(Kind::FingerUp, {path.empty() ? 0 : path.back(), 0});
    EXPECT_EQ(heard.Take(), std::string("BeginInput ") + messages + " EndInput") << gesture;
    // A message that came late, in this third of a second, would stand before the next row's
    // BeginInput and fail it.
    stage.Frames(10);
  }
}

TEST_F(Touches, DragTheJoystickAlongSoThatTurningRoundIsQuick) {
  // 1.5 centimetres are about 57 dots. With the finger at 640 + 300 = 940 the origin is pulled up
  // to about 883, so at 840 the finger is already below it and points down, though it is still
  // above the press at 640.
  const float radius = InputSystem::Instance().Value()->Settings().PhysicalUnitToDot(1.5f);
  Touch(Kind::FingerDown);
  Touch(Kind::FingerMoved, {0, 300});
  EXPECT_NEAR(last.JoystickOrigin.y, middle.y + 300 - radius, 0.01f);
  EXPECT_EQ(last.JoystickDirection, vec2(0, 1));
  Touch(Kind::FingerMoved, {0, 200});
  EXPECT_EQ(last.JoystickDirection, vec2(0, -1));
}

TEST_F(Touches, HandTheJoystickToTheFingerThatStaysHoweverTheFirstLeaves) {
  for (const auto& [leaving, messages] : {std::pair{Kind::FingerUp, "Tap EndInput"}, {Kind::FingerLost, "Aborted"}}) {
    for (const int finger : {0, 1, 2}) Touch(Kind::FingerDown, {}, finger);
    Touch(Kind::FingerUp, {}, 2);
    EXPECT_EQ(heard.Take(), "BeginInput BeginInput2") << "a third finger is not read";
    Touch(leaving, {}, 0);
    EXPECT_EQ(heard.Take(), messages);
    // The second finger's messages now come without the 2: it has become the first in order.
    Touch(Kind::FingerUp, {}, 1);
    EXPECT_EQ(heard.Take(), "Tap EndInput");
  }
}

TEST_F(Touches, OnAButtonAreTheButtons) {
  const auto button = stage.Place("button", {0, 0}, {100, 100});
  button->AddComponent<Engine::Image>();
  button->AddComponent<Engine::Button>();
  stage.Click(button);
  EXPECT_EQ(heard.Take(), "");
}

TEST(TheFinger, MovesTheHeroOfARealBattleWithinTwoFrames) {
  Roads::Driver driver(HOUSE_ROOT);
  const Roads::Dojo dojo(driver, {10});
  // A reference, so it shows the hero's later positions, while start is a copy from before the
  // press.
  const Engine::Transform& hero = *Roads::Dojo::Hero()->Transform();
  const vec3 start = hero.Position();
  driver.Press({360, 500});
  driver.Move({400, 500});
  driver.Frames(2);
  EXPECT_GT(hero.Position().x - start.x, 0.1f);
  EXPECT_NEAR(hero.Position().z, start.z, 0.05f);
}

TEST(Directions, SnapToTheNearestOfSoMany) {
  // With four directions (-1, -1.1) goes to straight down, which is about 42 degrees away, against
  // 48 to the left; with eight the diagonal is nearer. A count of 0 gives (1, 0) even for a
  // direction straight up.
  const std::tuple<vec2, int, vec2> cases[] = {{{0.2f, 1}, 4, {0, 1}},
                                               {{1, -0.2f}, 4, {1, 0}},
                                               {{-1, -1.1f}, 4, {0, -1}},
                                               {{-1, -1.1f}, 8, {-0.707f, -0.707f}},
                                               {{0, 1}, 0, {1, 0}}};
  for (const auto& [direction, count, snapped] : cases)
    EXPECT_LT(glm::distance(InputSystemUtility::Digitized(direction, count), snapped), 0.001f) << Engine::ToText(direction) << count;
}

}  // namespace
}  // namespace Radez::QV::InputSystems
