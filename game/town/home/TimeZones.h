#pragma once
// The town's light follows the player's clock.
#include "engine/core/Asset.h"
#include "game/foundation/EngineNames.h"

namespace Radez::QV::Home {

class TimeZoneSettings : public Engine::Asset {
public:
  // Both hours belong to it. It may reach past midnight.
  struct TimeZone {
    FIELDS(TimeZone, (int, FromHour), (int, ToHour))
  };
  FIELDS(TimeZoneSettings, (TimeZone, Noon, 6, 0), (TimeZone, Evening, 16, 0), (TimeZone, Night, 19, 0))

  static bool IsBetween(const TimeZone& zone, int hour);
  int IndexAt(int hour) const;  // of the first that holds; noon's when none does
  int NowTimeZoneIndex() const;
};

// Of its objects only that of the time of day is there: a sky with its light, its clouds and what flies in it.
class TimeOfDayObjects : public Engine::Component {
  FIELDS(TimeOfDayObjects, (std::vector<Ref<SceneObject>>, objects))  // by the ids of the time slots

public:
  void OnCreated() override;
};

}  // namespace Radez::QV::Home
