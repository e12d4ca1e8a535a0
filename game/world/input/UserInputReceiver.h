#pragma once
#include "game/foundation/EngineNames.h"
#include "game/world/input/Fwd.h"

namespace Radez::QV::InputSystems {

struct UserInputReceiver {
  // From now on the actor obeys the finger and the buttons, until the battle's finish begins. Disposing the result takes all from him
  // but the skill buttons.
  static Subscription Attach(const Ref<Actor>& actor);
};

}  // namespace Radez::QV::InputSystems
