#pragma once
#include "engine/ui/Label.h"
#include "game/foundation/EngineNames.h"

namespace Radez::QV::UI {

// A scene to look at: every part of the interface's frame, one button each. What the player did last stands at the top.
class Gallery : public Engine::Component {
  FIELDS(Gallery, (Ref<Engine::Label>, news))

public:
  Routine BuyLanterns();  // three popups over one another
  void Toast();           // one after the other, and somebody who talks
  Routine BeBusy();       // for three seconds no touch gets through
};

}  // namespace Radez::QV::UI
