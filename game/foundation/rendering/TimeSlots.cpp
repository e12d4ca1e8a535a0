/*
 * Keeps the time slot that is current and tells the scene of each change. ChangeToIndex and
 * ChangeToID look a slot up in the list of the settings asset and hand it, or no slot, to
 * ChangeTo, which stores and publishes it. The state and the loaded asset are shared through one
 * single.
 */
#include "game/foundation/rendering/TimeSlots.h"

#include "engine/data/content/BuiltIn.h"

namespace Radez::QV::TimeSlots {

REGISTER(TimeSlotSettings)

namespace {
struct State {
  std::optional<TimeSlot> current;
  Ref<TimeSlotSettings> settings;
};
}  // namespace

const std::vector<TimeSlot>& TimeSlotSettings::Slots() {
  static const std::vector<TimeSlot> none;
  auto& settings = Engine::Single<State>().settings;
  // Loaded when first asked for and then kept. While loading yields nothing, callers get the empty
  // list and the next call tries again.
  if (!settings) settings = Engine::BuiltIn::Load<TimeSlotSettings>("TimeSlotSettings");
  return settings ? settings->slots : none;
}

const std::optional<TimeSlot>& TimeSlotManager::CurrentSlot() { return Engine::Single<State>().current; }

void TimeSlotManager::ChangeTo(std::optional<TimeSlot> timeSlot) {
  // Stored before the event goes out, so a receiver that asks CurrentSlot() sees the new slot
  // already.
  const auto from = std::exchange(Engine::Single<State>().current, timeSlot);
  Events::TimeSlots::TimeSlotChanged::Get(from, timeSlot).PublishScene();
}

void TimeSlotManager::ChangeToIndex(int index) {
  const auto& slots = TimeSlotSettings::Slots();
  const bool isThere = index >= 0 && index < std::ssize(slots);
  ChangeTo(isThere ? std::optional(slots[static_cast<std::size_t>(index)]) : std::nullopt);
}

void TimeSlotManager::ChangeToID(std::int32_t id) {
  const auto& slots = TimeSlotSettings::Slots();
  const auto found = std::ranges::find(slots, id, &TimeSlot::id);
  ChangeTo(found == slots.end() ? std::nullopt : std::optional(*found));
}

}  // namespace Radez::QV::TimeSlots
