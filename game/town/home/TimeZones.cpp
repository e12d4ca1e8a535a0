#include "game/town/home/TimeZones.h"

#include "game/foundation/rendering/TimeSlots.h"
#include "game/foundation/time/Times.h"

namespace Radez::QV::Home {

REGISTER(TimeZoneSettings)
REGISTER(TimeOfDayObjects)

bool TimeZoneSettings::IsBetween(const TimeZone& zone, int hour) {
  return zone.FromHour <= zone.ToHour ? zone.FromHour <= hour && hour <= zone.ToHour : hour >= zone.FromHour || hour <= zone.ToHour;
}

int TimeZoneSettings::IndexAt(int hour) const {
  for (int index = 0; const TimeZone& zone : {Noon, Evening, Night}) {
    if (IsBetween(zone, hour)) return index;
    ++index;
  }
  return 0;
}

int TimeZoneSettings::NowTimeZoneIndex() const { return IndexAt(TimeManagements::Times::Now().Hour()); }

void TimeOfDayObjects::OnCreated() {
  Postman::SceneBroker()
      .Receive<Events::TimeSlots::TimeSlotChanged>()
      .Subscribe([this](const Events::TimeSlots::TimeSlotChanged& changed) {
        const std::int32_t shown = changed.To() ? changed.To()->id : 0;
        for (std::int32_t id = 0; const Ref<SceneObject>& object : objects) object->SetActive(id++ == shown);
      })
      .AddTo(this);
}

}  // namespace Radez::QV::Home
