#include "game/town/home/TimeOfDayObjects.h"

#include "game/foundation/rendering/TimeSlots.h"

namespace Radez::QV::Home {

REGISTER(TimeOfDayObjects)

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
