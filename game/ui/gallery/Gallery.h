#pragma once
#include "engine/ui/Label.h"
#include "game/foundation/EngineNames.h"

namespace Radez::QV::UI {

// A scene to look at: every part of the interface's frame, one button each. What the player did last stands at the top.
class Gallery : public Engine::Component {
  FIELDS(Gallery, (Ref<Engine::Label>, news))

public:
  // Three popups over one another.
  Routine BuyLanterns();
};

}  // namespace Radez::QV::UI
