#pragma once
#include "engine/tween/Tween.h"
#include "game/battle/runtime/Fwd.h"
#include "game/foundation/EngineNames.h"

namespace Radez::QV::Battle {

class BattleCameraController;

// A boss has a moment to himself: the camera finds him, he roars, and for as long as that takes nobody acts and nobody is hurt. In a room
// every player sees it, each through his own camera.
class BossEntranceController : public Engine::Component {
  FIELDS(BossEntranceController, (Ref<BattleCameraController>, cameraController), (float, pitch),  // degrees from above
         (float, room),    // the picture is so many times as high as he is
         (float, lowest),  // metres; who is lower gets as much room as if he were so high, for his arms reach as far
         (float, middle),  // which part of his height is in the middle
         (Seconds, approach), (Seconds, fade))

public:
  void OnCreated() override;

private:
  Routine Present(Ref<Actor> boss, vec3 size);
  Engine::Tween LookAt(vec3 place, vec3 size) const;
  void ShowHud(bool isShown) const;
};

}  // namespace Radez::QV::Battle
