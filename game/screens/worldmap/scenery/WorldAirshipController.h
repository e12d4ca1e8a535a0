#pragma once
#include "engine/tween/TweenPath.h"
#include "game/screens/worldmap/scenery/AreaSettingData.h"

namespace Radez::QV::World {

// The airship comes in to the area that the player opens and leaves with him. Its two courses are laid out around the origin, which is
// where it moors. A flight waits for the one before.
class WorldAirshipController {
  FIELDS(WorldAirshipController, (Ref<Engine::Transform>, root), (Ref<Engine::Transform>, airship), (Ref<SceneObject>, model),
         (Ref<Engine::TweenPath>, landingCoursePath), (Ref<Engine::TweenPath>, takeOffCoursePath))

public:
  // From now on it follows the orders of the scene.
  void Initialize(const ReadOnlyProperty<float>& regionCurveRate);

private:
  Routine StartLanding(Ref<AreaSettingData> settingData);
  Routine StartTakeOff();
  const Engine::Tween& Fly(const Ref<Engine::TweenPath>& course) const;

  bool isView = false;
};

}  // namespace Radez::QV::World
