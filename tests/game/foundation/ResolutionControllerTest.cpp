/*
 * Checks how the picture is fitted to the screen and how cameras share one smaller render texture.
 * The controller's state is static, so the camera test starts and ends with Reset().
 */
#include "game/foundation/rendering/ResolutionController.h"

#include <gtest/gtest.h>

#include "engine/core/Scenes.h"
#include "engine/ui/Screen.h"

namespace Radez::QV::Rendering {
namespace {

using Engine::Camera;

Ref<Camera> MakeCamera() {
  const Ref<SceneObject> object = Engine::NewObject("camera");
  const Ref<Camera> camera = object->AddComponent<Camera>();
  object->AddComponent<CameraQualitySettings>();
  return camera;
}

TEST(Resolution, FollowsTheShapeOfTheScreen) {
  Engine::Screen::Set(1080, 2160);
  // The smaller factor wins: 1280 / 2160 is below 720 / 1080, so the height is filled and the
  // width becomes 1080 * 1280 / 2160 = 640.
  EXPECT_EQ(ResolutionController::GetResolution({720, 1280}), vec2(640, 1280));
  Engine::Screen::Set(720, 1280);
  // The limit is larger than the screen here, and the result stays at the screen's own size.
  EXPECT_EQ(ResolutionController::GetResolution({1080, 1920}), vec2(720, 1280));
}

TEST(Resolution, IsLoweredForAllCamerasThatDrawTheWorld) {
  Engine::Screen::Set(1080, 2160);
  const Ref<Camera> first = MakeCamera();
  ResolutionController::Reset();
  EXPECT_FALSE(first->TargetTexture());

  ResolutionController::Resize({539.5f, 1080});
  const auto texture = first->TargetTexture();
  EXPECT_EQ(texture->Width(), 540);
  // 539.5 already became 540, so this asks for the size in use and must keep the same texture.
  ResolutionController::Resize({540, 1080});
  EXPECT_EQ(first->TargetTexture(), texture);
  const Ref<Camera> second = MakeCamera();
  EXPECT_EQ(second->TargetTexture(), texture);

  // On the screen things lie where they lay before.
  const vec3 point(1, 2, 10), small = first->WorldToScreenPoint(point), real = ResolutionController::WorldToScreenPoint(first, point);
  EXPECT_NEAR(real.x, small.x * 2, 1e-2);
  EXPECT_NEAR(real.y, small.y * 2, 1e-2);

  EXPECT_TRUE(ResolutionController::RenderCamera()->Enabled());
  // The render camera is needed only while a world camera is active.
  for (const Ref<Camera>& camera : {first, second}) camera->Host()->SetActive(false);
  EXPECT_FALSE(ResolutionController::RenderCamera()->Enabled());
  EXPECT_FALSE(first->TargetTexture());
  first->Host()->SetActive(true);
  EXPECT_TRUE(first->TargetTexture());
  ResolutionController::Reset();
  EXPECT_FALSE(first->TargetTexture());
}

}  // namespace
}  // namespace Radez::QV::Rendering
