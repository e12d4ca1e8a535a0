#pragma once
#include "game/foundation/EngineNames.h"

namespace Radez::QV::UI {

// Light that bursts out behind something won. A plain member of the popup that shows it; it runs on real time, also when the game stands
// still.
class RewardEffect {
  FIELDS(RewardEffect, (Ref<Engine::Transform>, effectRoot), (Ref<SceneObject>, effectTemplate))

public:
  // From its beginning, in place of one that still shines.
  void Play();

private:
  Ref<SceneObject> generatedEffect;
};

}  // namespace Radez::QV::UI
