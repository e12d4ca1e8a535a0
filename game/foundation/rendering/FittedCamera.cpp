#include "game/foundation/rendering/FittedCamera.h"

namespace Radez::QV::Rendering {

REGISTER(FittedCamera)

void FittedCamera::Fit() {
  const float height = Engine::Screen::CanvasArea().Size().y;
  if (height == fittedHeight) return;
  const Ref<Engine::Camera> camera = GetComponent<Engine::Camera>();
  const float longer = height / std::exchange(fittedHeight, height);
  camera->SetFieldOfView(glm::degrees(2 * std::atan(std::tan(glm::radians(camera->FieldOfView()) / 2) * longer)));
}

}  // namespace Radez::QV::Rendering
