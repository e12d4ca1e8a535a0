/*
 * Checks how a change of time slot reaches the objects of a scene. The settings list slots with a
 * name and an id, and TimeSlotManager picks one by its index or its id. An observer then applies
 * the preset with that id or resets itself, while a switch shows one object per slot. Lamps and
 * their observer write into a shared journal, which each Take() empties.
 */
#include "game/foundation/rendering/TimeSlots.h"

#include <gtest/gtest.h>

#include "engine/data/content/BuiltIn.h"
#include "tests/support/ContentFolder.h"
#include "tests/support/Stage.h"
#include "tests/support/Trace.h"

namespace Radez::QV::TimeSlots {
namespace {

Trace journal;

// A preset that only notes its colour when it is applied.
class Lamp : public Engine::Component {
  FIELDS(Lamp, (std::int32_t, slot), (std::string, colour))

public:
  std::int32_t TimeSlotID() const { return slot; }
  void ApplyTimeSlot() { journal.Add(colour); }
};
REGISTER(Lamp)
class LampObserver : public TimeSlotObserver<Lamp> {
  FIELDS(LampObserver)

protected:
  void ResetTimeSlot() override { journal.Add("off"); }
};
REGISTER(LampObserver)

TEST(TimeSlots, AreFollowedByWhatStandsInTheScene) {
  Engine::ContentFolder content;
  content.Write("resources/TimeSlotSettings.yaml",
                "type: TimeSlotSettings\nslots: [{name: 'Noon:x', id: 10}, {name: Evening, id: 20}, {name: Night, id: 30}]");
  content.Write("templates/street.yaml", R"(
- name: street
  components:
    - LampObserver: {presets: [red, none, blue, white]}
  children:
    - {name: red, components: [{Lamp: {slot: 20, colour: red}}]}
    - {name: blue, components: [{Lamp: {slot: 30, colour: blue}}]}
    - {name: white, components: [{Lamp: {slot: 30, colour: white}}]}
)");
  TimeSlotManager::ChangeToIndex(1);
  const auto street = Engine::Instantiate(Engine::BuiltIn::Load<LampObserver>("street"));
  // Creating the observer applies nothing, although a slot is already chosen; it waits for the
  // next change, even one to the same slot.
  EXPECT_EQ(journal.Take(), "");
  TimeSlotManager::ChangeToIndex(1);
  TimeSlotManager::ChangeToID(30);
  // Blue and white both have id 30, and only the first in the list is applied. The entry that
  // names no child does no harm.
  EXPECT_EQ(journal.Take(), "red blue");
  // Index 0 has id 10, which no preset has; 3 and -1 lie outside the list and leave no slot
  // chosen.
  for (const int index : {0, 3, -1}) TimeSlotManager::ChangeToIndex(index);
  EXPECT_EQ(journal.Take(), "off off off");
  EXPECT_EQ(TimeSlotManager::CurrentSlot(), std::nullopt);
  EXPECT_EQ(TimeSlotSettings::Slots()[0].DisplayName(), "Noon");

  street->SetEnabled(false);
  TimeSlotManager::ChangeToIndex(2);
  street->SetEnabled(true);
  // Neither the change missed while disabled nor the enabling itself is made up for.
  EXPECT_EQ(journal.Take(), "");
  TimeSlotManager::ChangeTo(std::nullopt);
  EXPECT_EQ(journal.Take(), "off");
}

TEST(TimeSlots, ASkyThatStaysShowsTheTimeOfEachScene) {
  Engine::ContentFolder content;
  content.Write("resources/TimeSlotSettings.yaml",
                "type: TimeSlotSettings\nslots: [{name: Noon, id: 0}, {name: Evening, id: 1}, {name: Night, id: 2}]");
  content.Write("templates/sky.yaml", R"(
- name: sky
  components: [{TimeSlotSwitch: {objects: [noon, evening, night]}}]
  children: [{name: noon}, {name: evening}, {name: night}]
)");
  const Ref<SceneObject> sky = Engine::Instantiate(Engine::BuiltIn::Load<TimeSlotSwitch>("sky"))->Host();
  Engine::Stage stage;
  for (const int hour : {0, 2, 1, 1}) {
    TimeSlotManager::ChangeToIndex(hour);
    stage.Frames(1);
    for (int i = 0; i < 3; ++i) EXPECT_EQ(sky->Transform()->Child(i)->Host()->ActiveSelf(), i == hour) << i << " at " << hour;
    // The sky outlives the unloading and must still answer the next change, also when the same
    // slot comes twice.
    Postman::OnSceneUnloaded();
  }
}

}  // namespace
}  // namespace Radez::QV::TimeSlots
