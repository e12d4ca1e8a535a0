/*
 * Publishes the interface camera as a reactive value and hands it to canvases. SyncCameraDepth
 * waits for a value that is not null, so canvas and camera may be created in either order, and a
 * later camera replaces the earlier one. UIUtility stands apart from this and only converts
 * positions.
 */
#include "game/ui/SharedUiCamera.h"

#include "engine/core/Single.h"
#include "engine/ui/Screen.h"
#include "game/foundation/rendering/SortingLayers.h"

namespace Radez::QV::UI {

REGISTER(SharedUiCamera)
REGISTER(SyncCameraDepth)

const ReactiveProperty<Ref<SharedUiCamera>>& SharedUiCamera::Instance() {
  struct Holder {
    ReactiveProperty<Ref<SharedUiCamera>> instance{Ref<SharedUiCamera>()};
  };
  return Engine::Single<Holder>().instance;
}

void SharedUiCamera::OnCreated() { Instance().Set(this); }
void SharedUiCamera::OnDestroyed() {
  // A newer camera may have taken the place already; its entry has to stay.
  if (Instance().Value() == this) Instance().Set({});
}

void SyncCameraDepth::OnCreated() {
  const auto depth = static_cast<float>(SortingLayers::NameToValue(targetCanvas->SortingLayer()));
  if (targetCamera) targetCamera->SetDepth(depth);
  if (useSharedUiCamera)
    SharedUiCamera::Instance()
        .NotNull()
        .Subscribe([this, depth](const Ref<SharedUiCamera>& shared) { Share(shared->UiCamera(), depth); })
        .AddTo(this);
}

void SyncCameraDepth::Share(const Ref<Engine::Camera>& shared, float depth) const {
  // Switching off comes before switching on: the canvas may already have the shared camera, which
  // would otherwise end up disabled.
  if (const Ref<Engine::Component>& before = targetCanvas->WorldCamera()) before->SetEnabled(false);
  if (targetCamera) targetCamera->SetEnabled(false);
  targetCanvas->SetWorldCamera(shared);
  shared->SetEnabled(true);
  shared->SetDepth(depth);
}

std::optional<vec2> UIUtility::ScreenPointToLocalPointInRectangle(const Engine::Camera& worldCamera, const Engine::RectTransform& rectangle,
                                                                  vec3 worldPosition) {
  // By shares of the view: the camera may draw into a smaller picture than the screen.
  const vec2 share(worldCamera.WorldToViewportPoint(worldPosition));
  // A share of 0.5 on a screen 1920 wide gives 960.
  return Engine::Ui::ScreenPointToLocal(rectangle, share * Engine::Screen::WholeArea().Size());
}

}  // namespace Radez::QV::UI
