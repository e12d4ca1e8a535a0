#pragma once
#include "engine/render/Camera.h"
#include "game/foundation/EngineNames.h"

namespace Radez::QV::Rendering {

// Beside a camera that keeps its field of view: on a longer phone it sees more above and below, instead of less to the sides.
class FittedCamera : public Engine::Component {
  FIELDS(FittedCamera)

public:
  void OnCreated() override;
};

}  // namespace Radez::QV::Rendering
