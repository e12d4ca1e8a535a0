#pragma once
// The time of day that a scene shows: noon, evening or night. Whoever prepares the scene chooses it, and what stands in the scene follows.
#include "engine/core/Asset.h"
#include "game/foundation/QVEvent.h"

namespace Radez::QV::TimeSlots {

struct TimeSlot {
  FIELDS(TimeSlot, (std::string, name), (std::int32_t, id))  // presets refer to the id

  std::string DisplayName() const { return name.substr(0, name.find(':')); }
};

// content/resources/TimeSlotSettings.yaml, in the order of the town's time zones.
class TimeSlotSettings : public Engine::Asset {
  FIELDS(TimeSlotSettings, (std::vector<TimeSlot>, slots))

public:
  static const std::vector<TimeSlot>& Slots();
};

struct TimeSlotManager {
  static const std::optional<TimeSlot>& CurrentSlot();
  // Tells the scene, also when nothing changes. With no slot everything goes back to its default.
  static void ChangeTo(std::optional<TimeSlot> timeSlot);
  static void ChangeToIndex(int index);  // outside the list: no slot
  static void ChangeToID(std::int32_t id);
};

}  // namespace Radez::QV::TimeSlots

namespace Radez::QV::Events::TimeSlots {

// Of the scene.
struct TimeSlotChanged : QVEvent<TimeSlotChanged, std::optional<QV::TimeSlots::TimeSlot>, std::optional<QV::TimeSlots::TimeSlot>> {
  PARAMETERS(From, To)
};

}  // namespace Radez::QV::Events::TimeSlots

namespace Radez::QV::TimeSlots {

// Shows one kind of thing (fog, light, a surface) as the time of day wants it, from the changes on that come while it is enabled. A preset
// is a component with TimeSlotID() and ApplyTimeSlot(); the first that fits is applied.
template <class Preset>
class TimeSlotObserver : public Engine::Component {
  FIELDS(TimeSlotObserver, (std::vector<Ref<Preset>>, presets))

public:
  void OnEnabled() override {
    Postman::SceneBroker()
        .Receive<Events::TimeSlots::TimeSlotChanged>()
        .Subscribe([this](const auto& changed) { Follow(changed.To()); })
        .AddTo(subscription);
  }
  void OnDisabled() override { subscription.Clear(); }

protected:
  virtual void ResetTimeSlot() = 0;  // there is no preset for this time

private:
  void Follow(const std::optional<TimeSlot>& slot) {
    for (const Ref<Preset>& preset : presets)
      if (slot && preset && preset->TimeSlotID() == slot->id) return preset->ApplyTimeSlot();
    ResetTimeSlot();
  }

  SubscriptionSlot subscription;
};

}  // namespace Radez::QV::TimeSlots
