#pragma once
#include "engine/render/Camera.h"
#include "engine/ui/Canvas.h"
#include "game/foundation/EngineNames.h"

namespace Radez::QV::UI {

// The one camera that shows the interface. None while no scene has brought it.
class SharedUiCamera : public Engine::Component {
  FIELDS(SharedUiCamera, (Ref<Engine::Camera>, uiCamera))

public:
  void OnCreated() override;
  void OnDestroyed() override;

  static const ReactiveProperty<Ref<SharedUiCamera>>& Instance();
  const Ref<Engine::Camera>& UiCamera() const { return uiCamera; }
};

// Gives a canvas its camera: at the depth of the canvas's layer, and the shared one as soon as that is there.
class SyncCameraDepth : public Engine::Component {
  FIELDS(SyncCameraDepth, (Ref<Engine::Canvas>, targetCanvas), (Ref<Engine::Camera>, targetCamera), (bool, useSharedUiCamera, true))

public:
  void OnCreated() override;

private:
  void Share(const Ref<Engine::Camera>& shared, float depth) const;
};

struct UIUtility {
  // Where something in the world lies on a rectangle of the interface, from its pivot; none when that is seen edge on.
  static std::optional<vec2> ScreenPointToLocalPointInRectangle(const Engine::Camera& worldCamera, const Engine::RectTransform& rectangle,
                                                                vec3 worldPosition);
};

}  // namespace Radez::QV::UI
