#pragma once
#include "game/foundation/EngineNames.h"

namespace Radez::QV::UI {

// On an object that only adorns its place and covers much of the picture, as a mist does: players who chose Low graphics go without it.
class LeftOutOnLow : public Engine::Component {
  FIELDS(LeftOutOnLow)

public:
  void OnCreated() override;
};

}  // namespace Radez::QV::UI
