/*
 * Builds a camera rig and its tuning from templates and follows the camera's place and angles over
 * many frames. The hero is announced by an event before any tuning exists, so the cameraman has to
 * remember him until the tuning arrives. The yaw is then changed to see which way round the camera
 * turns.
 */
#include "game/world/input/Cameraman.h"

#include <gtest/gtest.h>

#include "engine/data/content/BuiltIn.h"
#include "game/battle/runtime/BattleAdjusters.h"
#include "game/foundation/events/Battle.h"
#include "tests/support/ContentFolder.h"

namespace Radez::QV::InputSystems {
namespace {

TEST(Cameraman, WaitsForItsTuningThenFollowsTheHeroAndTurnsTheShorterWay) {
  const Engine::ContentFolder content;
  content.Write("templates/Rig.yaml", R"(
name: Rig
components: [Cameraman]
children:
  - name: forcus
  - name: pivot
    children: [{name: offset, children: [{name: rig, children: [{name: controlledCamera, tag: MainCamera, components: [Camera]}]}]}]
)");
  content.Write("templates/Tuning.yaml", R"(
name: Tuning
components:
  - BattleAdjusters:
      CameramanAdjusters: {distance: 10, pivotPitch: 30, pivotYaw: 350, trackingSmoothTime: 0.2, pivotRotationSmoothTime: 0.2}
)");
  const auto cameraman = Engine::Instantiate(Engine::BuiltIn::Load<SceneObject>("Rig"))->GetComponent<Cameraman>();
  const Ref<Engine::Transform> hero = Engine::NewObject("hero")->Transform(), eye = cameraman->ControlledCamera()->Transform();
  hero->SetPosition({5, 0, 5});
  Events::CameraControllers::FocusOn::Get(hero).PublishScene();
  Engine::FrameLoop::Steps(3);
  EXPECT_EQ(eye->Position(), vec3(0));

  Engine::Instantiate(Engine::BuiltIn::Load<SceneObject>("Tuning"));
  Engine::FrameLoop::Steps(60);
  // A point ten metres along the view must be the hero, so distance and aim are checked together.
  EXPECT_NEAR(glm::distance(eye->Position() + eye->Forward() * 10.0f, hero->Position()), 0, 0.02f);
  // At a pitch of 30 degrees and a distance of 10 the eye is 10 * sin 30 = 5 above the hero, who
  // stands at height 0.
  EXPECT_NEAR(eye->Position().y, 5, 0.02f);

  cameraman->Adjusters()->SetPivotYaw(10);
  for (int frame = 0; frame < 60; ++frame) {
    Engine::FrameLoop::Step();
    // From 350 to 10 the shorter way is 20 degrees through 0, on which the yaw is never more than
    // 10 from 0. The long way would break this in some frame.
    ASSERT_LT(std::abs(Engine::DeltaAngle(0, eye->Euler().y)), 10.1f);
  }
  // Up on the screen means away from the camera along the ground: the yaw of 10 counts, the pitch
  // does not.
  const vec3 away = Engine::TurnAbout(Engine::Axis::Up, 10) * Engine::Axis::Forward;
  EXPECT_NEAR(glm::distance(ThirdPersonViewUtility::ScreenToMainCameraDirection({0, 1}), away), 0, 0.01f);
}

}  // namespace
}  // namespace Radez::QV::InputSystems
