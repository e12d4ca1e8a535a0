#pragma once
#include "game/foundation/EngineNames.h"

namespace Radez::QV::Home {

// Of its objects only that of the time of day is there: a sky with its light, its clouds and what flies in it.
class TimeOfDayObjects : public Engine::Component {
  FIELDS(TimeOfDayObjects, (std::vector<Ref<SceneObject>>, objects))  // by the ids of the time slots

public:
  void OnCreated() override;
};

}  // namespace Radez::QV::Home
