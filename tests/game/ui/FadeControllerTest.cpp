/*
 * Checks that a delayed fade leaves the picture alone until its time comes and then starts in the
 * new colour at the given opacity.
 */
#include "game/ui/FadeController.h"

#include <gtest/gtest.h>

#include "tests/support/Stage.h"

namespace Radez::QV::UI {
namespace {

TEST(FadeController, BeginsInItsColourWhenItsTimeComes) {
  Engine::Stage stage;
  const auto fade = stage.Spawn<FadeController>();
  EXPECT_EQ(fade->Image()->Color(), Colour::White.WithAlpha(0));
  fade->Fade(Colour::Red.WithAlpha(0.5f), 1, 500ms).Delay(200ms).Ease(Engine::Ease::Linear);
  stage.Frames(5);
  EXPECT_EQ(fade->Image()->Color(), Colour::White.WithAlpha(0));
  stage.Frames(9);
  // Halfway from 0.5 to 1 is 0.75; the tolerance allows for whole frames.
  EXPECT_NEAR(fade->Image()->Color().a, 0.75f, 0.05f);
  EXPECT_EQ(fade->Image()->Color().WithAlpha(1), Colour::Red);
  stage.Frames(10);
  EXPECT_EQ(fade->Image()->Color(), Colour::Red);
}

}  // namespace
}  // namespace Radez::QV::UI
