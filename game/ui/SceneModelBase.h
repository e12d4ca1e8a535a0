#pragma once
#include "game/foundation/EngineNames.h"

namespace Radez::QV::UI {

// What the screens of one scene share: the party that is being edited, the gachas on display. Its scene root names it.
class SceneModelBase : public Engine::Component {
  FIELDS(SceneModelBase)

public:
  virtual void Initialize() = 0;  // before the first screen
};

}  // namespace Radez::QV::UI
