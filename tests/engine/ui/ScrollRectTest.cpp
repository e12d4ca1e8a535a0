/*
 * Checks how a ScrollRect moves its content with the finger, rolls on after the release, springs
 * back from its ends and can be locked. The fixture hangs tall content by its top edge, so Way
 * starts at 0 and grows to 5000 - 400 = 4600 at the bottom, while the vertical position falls from
 * 1 to 0. The button over the content takes part in each press, so scrolling has to work through
 * it and must not click it.
 */
#include <gtest/gtest.h>

#include "engine/ui/Graphic.h"
#include "engine/ui/RectTransform.h"
#include "engine/ui/controls/Button.h"
#include "engine/ui/controls/ScrollRect.h"
#include "tests/support/Stage.h"
#include "tests/support/Trace.h"

namespace Engine {
namespace {

// A window of 400 x 400 over content of 400 x 5000, with a button that covers it.
class Scrolling : public testing::Test {
protected:
  void SetUp() override {
    scroll = stage.Place("scroll", {0, 0}, {400, 400})->AddComponent<ScrollRect>();
    const Ref<SceneObject> inner = stage.Place("content", {0, 0}, {400, 5000}, scroll->Transform());
    content = Ref<RectTransform>(RectTransform::Of(inner));
    // With anchor and pivot at the top, the anchored y is exactly the way scrolled.
    content->SetAnchors({0.5f, 1}, {0.5f, 1});
    content->SetPivot({0.5f, 1});
    content->SetAnchoredPosition({0, 0});
    button = inner->AddComponent<Button>();
    inner->AddComponent<RaycastArea>();
    scroll->SetContent(content);
    scroll->SetHorizontal(false);
  }
  float Way() const { return content->AnchoredPosition().y; }

  Stage stage;
  Ref<ScrollRect> scroll;
  Ref<RectTransform> content;
  Ref<Button> button;
};

TEST_F(Scrolling, FollowsTheFingerAndRollsOut) {
  EXPECT_EQ(scroll->Position().y, 1);
  stage.Press(scroll);
  // The 70 to the side must be lost, because the fixture has turned horizontal scrolling off.
  stage.MoveBy({70, 100});
  EXPECT_NEAR(Way(), 100, 0.01);
  EXPECT_EQ(content->AnchoredPosition().x, 0);
  EXPECT_NEAR(scroll->Position().y, 1 - 100.0 / 4600, 0.001);
  stage.MoveBy({0, 50});
  stage.MoveBy({0, 50});
  EXPECT_NEAR(Way(), 200, 0.01);
  EXPECT_GT(scroll->Velocity().y, 1000);
  Clock::SetScale(0);
  stage.Release();
  const float speed = scroll->Velocity().y;
  FrameLoop::Steps(30);
  // Thirty steps leave an eighth of the speed, which is a half for every ten.
  EXPECT_NEAR(scroll->Velocity().y, speed / 8, 1) << "the game's time stands, the list does not";
  stage.Press(scroll);
  EXPECT_EQ(scroll->Velocity(), vec2(0)) << "a press on a button inside stops it";
  const float way = Way();
  stage.Release();
  FrameLoop::Steps(5);
  EXPECT_EQ(Way(), way);
}

TEST_F(Scrolling, DoesNotRollWhenTheFingerRestedFirst) {
  stage.Press(scroll);
  stage.MoveBy({0, 100});
  EXPECT_GT(scroll->Velocity().y, 0);
  // Frames without a move bring the velocity to zero while the finger is still down, so nothing is
  // left to roll at the release.
  FrameLoop::Steps(5);
  EXPECT_EQ(scroll->Velocity(), vec2(0)) << "whoever follows the velocity stands, too";
  stage.Release();
  EXPECT_FALSE(scroll->IsMoving());
  EXPECT_NEAR(Way(), 100, 0.01);
}

TEST_F(Scrolling, SpringsBackFromBeyondItsEnds) {
  struct Case {
    ScrollMovement movement;
    float pulled, back, rest;
  };
  // An elastic list follows at half the way beyond its end: -200 gives -100, and going back by 100
  // gives -50. A clamped one stays at its end, and a free one follows fully and rests where it was
  // left.
  for (const Case& c : {Case{ScrollMovement::Elastic, -100, -50, 0}, Case{ScrollMovement::Clamped, 0, 0, 0},
                        Case{ScrollMovement::Free, -200, -100, -100}}) {
    SCOPED_TRACE(static_cast<int>(c.movement));
    scroll->SetMovement(c.movement);
    stage.Press(scroll);
    stage.MoveBy({0, -200});
    EXPECT_NEAR(Way(), c.pulled, 0.01);
    stage.MoveBy({0, 100});
    EXPECT_NEAR(Way(), c.back, 0.01) << "the finger still holds the same point";
    // Lets the speed die first, so that only the spring can move the content after the release.
    FrameLoop::Steps(5);
    stage.Release();
    FrameLoop::Steps(30);
    EXPECT_NEAR(Way(), c.rest, 0.01);
    EXPECT_FALSE(scroll->IsMoving());
    // Back to the top, because the next case uses the same list.
    scroll->SetPosition({0, 1});
  }
}

TEST_F(Scrolling, CanBeLockedAndMovedByCode) {
  Trace clicks;
  button->OnClick().Subscribe([&] { clicks.Add("click"); });
  stage.Drag(scroll, {0, 120});
  EXPECT_EQ(clicks.Take(), "");
  EXPECT_GT(scroll->Velocity().y, 0);
  scroll->SetEnabled(false);
  EXPECT_EQ(scroll->Velocity(), vec2(0));
  const float way = Way();
  stage.Drag(scroll, {0, 120});
  EXPECT_EQ(Way(), way);
  // With the list locked the drag belongs to the button, which is still under the finger at the
  // release.
  EXPECT_EQ(clicks.Take(), "click");
  scroll->SetEnabled(true);
  // The fixture has turned the other axis off, so no direction is left for the finger. Code can
  // move the content all the same.
  scroll->SetVertical(false);
  stage.Drag(scroll, {0, 120});
  FrameLoop::Steps(5);
  EXPECT_EQ(Way(), way);
  scroll->SetPosition({0, 0});
  EXPECT_NEAR(Way(), 4600, 0.01);
}

}  // namespace
}  // namespace Engine
