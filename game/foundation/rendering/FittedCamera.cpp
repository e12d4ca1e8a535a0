/*
 * Refits a camera's field of view when the canvas height changes, starting from the height it was
 * last fitted to.
 */
#include "game/foundation/rendering/FittedCamera.h"

namespace Radez::QV::Rendering {

REGISTER(FittedCamera)

void FittedCamera::Fit() {
  const float height = Engine::Screen::CanvasArea().Size().y;
  if (height == fittedHeight) return;
  const Ref<Engine::Camera> camera = GetComponent<Engine::Camera>();
  camera->SetFieldOfView(Engine::Screen::FittedFieldOfView(camera->FieldOfView(), std::exchange(fittedHeight, height)));
}

}  // namespace Radez::QV::Rendering
