/*
 * Lets the world's cameras draw into a texture of chosen size, which a further camera copies to
 * the screen. One shared state holds the cameras, the texture and that further camera. Resize,
 * Reset, Add and Remove change the state and then pass it on through DrawInto. Without a texture
 * the cameras draw straight to the screen.
 */
#include "game/foundation/rendering/ResolutionController.h"

#include "engine/core/Scenes.h"
#include "engine/core/Single.h"
#include "engine/maths/Rounding.h"
#include "engine/ui/Screen.h"

namespace Radez::QV::Rendering {

REGISTER(CameraQualitySettings)

using Engine::Camera;
using Engine::RenderTexture;

namespace {

struct State {
  std::vector<Ref<Camera>> cameras;
  Ref<Camera> renderCamera;
  std::shared_ptr<Engine::AssetSet> owner;  // of the texture
  Ref<RenderTexture> texture;               // none: they draw to the screen
};
State& Now() { return Engine::Single<State>(); }

void DrawInto(const Ref<RenderTexture>& texture) {
  for (const Ref<Camera>& camera : Now().cameras)
    if (camera) camera->SetTargetTexture(texture);
  ResolutionController::RenderCamera()->SetFinalCopy(texture);
  // With no camera to fill the texture there is nothing to copy, so the copying camera rests.
  ResolutionController::RenderCamera()->SetEnabled(texture && !Now().cameras.empty());
}

}  // namespace

vec2 ResolutionController::GetResolution(vec2 expected) {
  const float height = std::min(expected.y, static_cast<float>(Engine::Screen::Height()));
  // Only the expected height counts. On a screen of 1080 by 1920 an expected height of 1280 gives
  // 1080 / 1920 * 1280 = 720 across.
  return {static_cast<float>(Engine::Screen::Width()) / static_cast<float>(Engine::Screen::Height()) * height, height};
}

void ResolutionController::Resize(vec2 size) {
  const int width = Engine::Ceil<int>(size.x), height = Engine::Ceil<int>(size.y);
  State& now = Now();
  // Compared after rounding up, so sizes that differ by a fraction can keep the same texture.
  if (now.texture && now.texture->Width() == width && now.texture->Height() == height) return;
  now.owner = std::make_shared<Engine::AssetSet>();
  now.texture = now.owner->Add(std::make_unique<RenderTexture>());
  now.texture->SetSmooth(false);
  now.texture->Resize(width, height);
  DrawInto(now.texture);
}

void ResolutionController::Reset() {
  if (!HasResolutionChanged()) return;
  // The cameras let go of the texture before its owner is dropped.
  DrawInto({});
  Now().texture = {};
  Now().owner = nullptr;
}

bool ResolutionController::HasResolutionChanged() { return static_cast<bool>(Now().texture); }

void ResolutionController::Add(const Ref<Camera>& camera) {
  auto& cameras = Now().cameras;
  if (!camera || std::ranges::find(cameras, camera) != cameras.end()) return;
  cameras.push_back(camera);
  if (HasResolutionChanged()) DrawInto(Now().texture);
}

void ResolutionController::Remove(const Ref<Camera>& camera) {
  if (std::erase(Now().cameras, camera) == 0) return;
  // One that leaves draws to the screen again, as DrawInto no longer reaches it.
  if (camera) camera->SetTargetTexture({});
  // Needed also for the last one, since this switches the copying camera off.
  if (HasResolutionChanged()) DrawInto(Now().texture);
}

Ref<Camera> ResolutionController::RenderCamera() {
  Ref<Camera>& camera = Now().renderCamera;
  // Made at the first call, and again should it have been destroyed.
  if (!camera) {
    const Ref<SceneObject> object = Engine::NewObject("Render Camera");
    Engine::KeepAcrossScenes(object);
    camera = object->AddComponent<Camera>();
    camera->SetCullingMask(0);
    camera->SetDepth(std::numeric_limits<float>::lowest());  // behind whatever else reaches the screen
    camera->SetEnabled(false);
  }
  return camera;
}

vec3 ResolutionController::WorldToScreenPoint(const Ref<Camera>& camera, vec3 point) {
  // The texture is asked about first, so this does not create the render camera when none is
  // needed.
  if (!HasResolutionChanged() || !RenderCamera()->Enabled()) return camera->WorldToScreenPoint(point);
  // The detour through the viewport, which is a share of the picture, takes the texture's size out
  // of the result.
  return RenderCamera()->ViewportToScreenPoint(camera->WorldToViewportPoint(point));
}

}  // namespace Radez::QV::Rendering
