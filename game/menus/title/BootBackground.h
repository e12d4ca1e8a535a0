#pragma once
#include "game/foundation/EngineNames.h"

namespace Radez::QV::UI {

// What the player sees from the first frame until the title gets ready.
class BootBackground : public Engine::Component {
  FIELDS(BootBackground, (Ref<SceneObject>, root))

public:
  void ChangeVisible(bool isVisible) const { root->SetActive(isVisible); }
};

}  // namespace Radez::QV::UI
