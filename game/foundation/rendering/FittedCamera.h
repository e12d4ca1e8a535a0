#pragma once
#include "engine/render/Camera.h"
#include "engine/ui/Screen.h"
#include "game/foundation/EngineNames.h"

namespace Radez::QV::Rendering {

// Beside a camera: on a longer phone, and in a window that is pulled narrower, it sees more above and below, instead of less to the sides.
class FittedCamera : public Engine::Component {
  FIELDS(FittedCamera)

public:
  void OnCreated() override { Fit(); }
  void OnFrame() override { Fit(); }

private:
  void Fit();

  float fittedHeight = Engine::Screen::LeastUnits.y;  // of the canvas
};

}  // namespace Radez::QV::Rendering
