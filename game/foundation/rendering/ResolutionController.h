#pragma once
#include "engine/render/Camera.h"
#include "game/foundation/EngineNames.h"

namespace Radez::QV::Rendering {

// Lower qualities draw the world into a smaller texture, which one more camera stretches over the screen. The canvas stays sharp.
struct ResolutionController {
  // What to draw at: no higher than expected nor than the screen, and shaped like that.
  static vec2 GetResolution(vec2 expected);

  static void Resize(vec2 size);
  static void Reset();  // at the screen's own resolution again
  static bool HasResolutionChanged();

  // Those that draw the world. They join through CameraQualitySettings.
  static void Add(const Ref<Engine::Camera>& camera);
  static void Remove(const Ref<Engine::Camera>& camera);

  static Ref<Engine::Camera> RenderCamera();  // stays across scenes and sees nothing itself
  // On the real screen, whatever the camera draws into.
  static vec3 WorldToScreenPoint(const Ref<Engine::Camera>& camera, vec3 point);
};

// Beside a camera that draws the world.
class CameraQualitySettings : public Engine::Component {
  FIELDS(CameraQualitySettings)

public:
  void OnEnabled() override { ResolutionController::Add(GetComponent<Engine::Camera>()); }
  void OnDisabled() override { ResolutionController::Remove(GetComponent<Engine::Camera>()); }
};

}  // namespace Radez::QV::Rendering
