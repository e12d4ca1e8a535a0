#pragma once
#include "game/foundation/EngineNames.h"

namespace Radez::QV::UI {

// What the screens of one scene share: the party that is being edited, the gachas on display. Its scene root names it.
class SceneModelBase : public Engine::Component {
  FIELDS(SceneModelBase)

public:
  virtual void Initialize() = 0;  // before the first screen
  // Asked before the player is led out of the scene by anything but its own buttons. True: go. He may have to answer first; without a
  // value he stays.
  virtual Observable<bool> MayBeLeft() { return Engine::Return(true); }
};

}  // namespace Radez::QV::UI
