#pragma once
#include "game/foundation/EngineNames.h"

namespace Radez::QV::Utilities::Screens {

// Keeps an object before a camera of fixed vertical view as wide on the screen as it was designed to be, whatever the screen's shape.
class AspectFitter : public Engine::Component {
  FIELDS(AspectFitter, (float, width, 720), (float, height, 1280))  // of the design

public:
  void OnStarted() override { Apply(); }
  void Apply();
};

}  // namespace Radez::QV::Utilities::Screens
