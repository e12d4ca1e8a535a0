/*
 * Finds which of the three zones holds the present local hour, the first in order winning where
 * zones overlap.
 */
#include "game/foundation/rendering/TimeZoneSettings.h"

#include "game/foundation/time/Times.h"

namespace Radez::QV {

REGISTER(TimeZoneSettings)

int TimeZoneSettings::NowTimeZoneIndex() const {
  const std::array zones{Noon, Evening, Night};
  const auto found =
      std::ranges::find_if(zones, [hour = TimeManagements::Times::Now().Hour()](const TimeZone& zone) { return IsBetween(zone, hour); });
  return found == zones.end() ? 0 : static_cast<int>(found - zones.begin());
}

bool TimeZoneSettings::IsBetween(const TimeZone& timeZone, int nowHour) {
  const bool hasBegun = nowHour >= timeZone.FromHour, lasts = nowHour <= timeZone.ToHour;
  // A zone from 19 to 4 passes midnight, so one side is enough: 23 has begun, 2 still lasts. From
  // 6 to 16 both must hold, and 17 is out.
  return timeZone.FromHour > timeZone.ToHour ? hasBegun || lasts : hasBegun && lasts;
}

}  // namespace Radez::QV
