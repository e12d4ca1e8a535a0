#include <gtest/gtest.h>

#include "engine/core/Single.h"
#include "engine/core/Transform.h"
#include "engine/render/Camera.h"
#include "engine/render/ParticleSystem.h"
#include "engine/render/PostProcessing.h"
#include "engine/render/Renderer.h"
#include "engine/ui/Screen.h"
#include "engine/ui/Texture.h"

namespace Engine {
namespace {

Ref<Camera> MakeCamera(vec3 position = {0, 0, -10}) {
  const Ref<SceneObject> object = NewObject("camera");
  object->SetTag("MainCamera");
  object->Transform()->SetPosition(position);
  return object->AddComponent<Camera>();
}

TEST(Cameras, TellWhereThingsLieOnTheScreenAndBack) {
  const Ref<Camera> camera = MakeCamera();
  EXPECT_TRUE(Same(camera->WorldToScreenPoint({0, 0, 0}), vec3(360, 640, 10)));
  for (const bool isFlat : {false, true}) {
    camera->SetOrthographic(isFlat);
    for (const vec3& point : {vec3(1, 2, 3), vec3(-2, 0, 40)}) {
      const vec3 back = camera->ScreenToWorldPoint(camera->WorldToScreenPoint(point));
      EXPECT_LT(glm::distance(back, point), 0.001f);
    }
  }
  camera->SetOrthographic(false);
  const vec3 behind = camera->WorldToScreenPoint({1, 0, -20}), beside = camera->WorldToScreenPoint({1, 0, -10});
  EXPECT_LT(behind.z, 0);
  EXPECT_LT(behind.x, 360) << "mirrored";
  EXPECT_TRUE(std::isfinite(beside.x) && std::isfinite(beside.y));

  // A smaller picture of the world shows the same.
  const vec3 part = camera->WorldToViewportPoint({1, 1, 0});
  auto set = std::make_shared<AssetSet>();
  const Ref<RenderTexture> texture = set->Add(std::make_unique<RenderTexture>());
  texture->Resize(360, 640);
  camera->SetTargetTexture(texture);
  EXPECT_TRUE(Same(camera->WorldToViewportPoint({1, 1, 0}), part));
  EXPECT_EQ(camera->TargetSize(), vec2(360, 640));
}

TEST(Cameras, AreDrawnByDepthButThoseForTexturesFirst) {
  const Ref<Camera> a = MakeCamera(), b = MakeCamera(), c = MakeCamera();
  auto set = std::make_shared<AssetSet>();
  a->SetDepth(2);
  b->SetDepth(1);
  c->SetDepth(3);
  c->SetTargetTexture(set->Add(std::make_unique<RenderTexture>()));
  EXPECT_EQ(CamerasInOrder(), (std::vector<Camera*>{c.Get(), b.Get(), a.Get()}));
  EXPECT_EQ(Camera::Main(), a);
  a->SetEnabled(false);
  EXPECT_EQ(Camera::Main(), b);
}

TEST(Renderers, AreVisibleWhenACameraCanSeeThem) {
  const Ref<Camera> camera = MakeCamera();
  const Ref<MeshRenderer> box = NewObject("box")->AddComponent<MeshRenderer>();
  box->SetShape(ShapeKind::Box);
  EXPECT_TRUE(box->IsVisible());
  box->Transform()->SetPosition({0, 0, -20});
  EXPECT_FALSE(box->IsVisible()) << "behind the camera";
  box->Transform()->SetPosition({0, 50, 0});
  EXPECT_FALSE(box->IsVisible());
  box->SetLocalBounds({vec3(0), vec3(100)});
  EXPECT_TRUE(box->IsVisible());
  camera->SetCullingMask(2);
  EXPECT_FALSE(box->IsVisible());
  box->Host()->SetLayer(1);
  EXPECT_TRUE(box->IsVisible());
}

TEST(Renderers, ShareOneBlockOfProperties) {
  const Ref<MeshRenderer> box = NewObject("box")->AddComponent<MeshRenderer>();
  PropertyBlock block;
  box->GetPropertyBlock(block);
  EXPECT_EQ(block.GetColor(ShaderProperty::Flash), Colour::Clear);
  block.SetFloat(ShaderProperty::OutlineSlider, 3);
  box->SetPropertyBlock(block);
  PropertyBlock other;
  box->GetPropertyBlock(other);
  other.SetColor(ShaderProperty::Flash, Colour::White);
  box->SetPropertyBlock(other);
  box->GetPropertyBlock(block);
  EXPECT_EQ(block.GetFloat(ShaderProperty::OutlineSlider), 3);
  EXPECT_EQ(block.GetColor(ShaderProperty::Flash), Colour::White);
}

TEST(Particles, LiveAndEndByTheClock) {
  const Ref<ParticleSystem> effect = NewObject("effect")->AddComponent<ParticleSystem>();
  effect->SetLoop(false);
  effect->SetDuration(0.5f);
  FrameLoop::Steps(10, Seconds(0.1));
  EXPECT_FALSE(effect->IsEmitting());
  EXPECT_TRUE(effect->IsAlive());
  FrameLoop::Steps(10, Seconds(0.1));
  EXPECT_FALSE(effect->IsAlive());

  effect->Host()->SetActive(false);
  effect->Host()->SetActive(true);
  EXPECT_TRUE(effect->IsEmitting()) << "off and on begins anew";
  Clock::SetScale(0);
  FrameLoop::Steps(10, Seconds(0.1));
  EXPECT_EQ(effect->ParticleCount(), 0);
  effect->Advance(0.4f);
  const int moved = effect->ParticleCount();
  EXPECT_GT(moved, 0);
  Clock::SetScale(1);
  FrameLoop::Steps(20, Seconds(0.1));
  EXPECT_EQ(effect->ParticleCount(), moved) << "held by hand until it plays";
  effect->Play();
  effect->Stop();
  FrameLoop::Steps(20, Seconds(0.1));
  EXPECT_FALSE(effect->IsAlive());
}

}  // namespace
}  // namespace Engine
