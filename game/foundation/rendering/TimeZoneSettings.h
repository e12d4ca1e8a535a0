#pragma once
#include "engine/core/Asset.h"
#include "game/foundation/EngineNames.h"

namespace Radez::QV {

// At which hours it is noon, evening and night: content/resources/TimeZoneSettings.yaml.
class TimeZoneSettings : public Engine::Asset {
public:
  // Both hours belong to it; it may run past midnight.
  struct TimeZone {
    FIELDS(TimeZone, (int, FromHour), (int, ToHour))
  };
  FIELDS(TimeZoneSettings, (TimeZone, Noon), (TimeZone, Evening), (TimeZone, Night))

  int NowTimeZoneIndex() const;  // for TimeSlotManager; noon at an hour that none of them has
  static bool IsBetween(const TimeZone& timeZone, int nowHour);
};

}  // namespace Radez::QV
