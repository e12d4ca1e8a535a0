/*
 * Checks that a message darkens the world's picture over time and brings it back. A profile and a
 * template are written to a content folder, the template is instantiated, and each published
 * change is followed by some frames, after which the red channel is read: 1 is the untouched
 * picture, 0 the dark one.
 */
#include "game/ui/ColorGradingCamera.h"

#include <gtest/gtest.h>

#include "engine/data/content/BuiltIn.h"
#include "game/ui/BGRotater.h"
#include "tests/support/ContentFolder.h"
#include "tests/support/Stage.h"

namespace Radez::QV::UI {
namespace {

TEST(ColorGradingCamera, DarkensTheWorldAndGoesBackFromWhereverItIs) {
  const Engine::ContentFolder folder;
  folder.Write("resources/Grading.yaml", "type: PostProfile");
  folder.Write("templates/World.yaml", R"(
name: world
components:
  - Camera
  - PostProcessing: {profile: Grading}
  - ColorGradingCamera:
      backGroundCamera: world
      colorGradingSettings: [{channelRed: [0, 0, 0], ease: Linear, duration: 0.3}]
)");
  const auto shared = Engine::BuiltIn::Load<Engine::PostProfile>("Grading");
  const auto effects = Engine::Instantiate(Engine::BuiltIn::Load<Engine::PostProcessing>("World"));
  const Engine::Stage stage;
  const auto red = [&] { return effects->Profile()->Mixer()[0].x; };
  const auto ask = [&](bool isDark, int frames) {
    BackgroundColorChange::Get(0, isDark).PublishScene();
    stage.Frames(frames);
    return red();
  };
  EXPECT_EQ(red(), 1);
  EXPECT_EQ(ask(true, 10), 0);
  EXPECT_EQ(ask(false, 10), 1);
  const float half = ask(true, 4);
  EXPECT_NEAR(half, 0.5f, 0.15f);
  // Turning back halfway must start from the colour reached; a start from full dark would lie
  // below it after one frame.
  EXPECT_GT(ask(false, 1), half);
  stage.Frames(10);
  EXPECT_EQ(red(), 1);
  BackgroundColorChange::Get(3, true).PublishScene();  // no such look
  // The camera works on a profile of its own, so the loaded one, which others may share, is
  // unchanged.
  EXPECT_EQ(shared->Mixer()[0].x, 1);
  EXPECT_FALSE(shared->Grading().Enabled);
}

}  // namespace
}  // namespace Radez::QV::UI
