#include "game/foundation/rendering/FittedCamera.h"

#include "engine/ui/Screen.h"

namespace Radez::QV::Rendering {

REGISTER(FittedCamera)

void FittedCamera::OnCreated() {
  const Ref<Engine::Camera> camera = GetComponent<Engine::Camera>();
  camera->SetFieldOfView(Engine::Screen::FittedFieldOfView(camera->FieldOfView()));
}

}  // namespace Radez::QV::Rendering
