/*
 * Sets up gimmicks that exist for their triggers: a timer that can publish its countdown to the
 * UI, and a trigger volume put on the gimmick layer.
 */
#include "game/world/gimmicks/Cues.h"

#include "game/foundation/events/Battle.h"
#include "game/foundation/objects/Layers.h"
#include "game/world/triggers/GimmickConditions.h"
#include "game/world/triggers/GimmickTasks.h"

namespace Radez::QV::Maps::Gimmicks {

REGISTER(GimmickBehaviorTimer)
REGISTER(GimmickBehaviorTrigger)

void GimmickBehaviorTimer::OnCreated() {
  RestartingGimmick::OnCreated();
  if (inactiveOnAwake) Host()->SetActive(false);
}

void GimmickBehaviorTimer::OnMapStart() {
  RestartingGimmick::OnMapStart();
  const auto& triggers = triggerSettings.Triggers();
  // Only the first trigger with a FinishMap task counts. If its condition is not a Timer, no
  // countdown is shown, even when a later one has a Timer.
  const auto last = std::ranges::find_if(
      triggers, [](const Triggers::Trigger& trigger) { return static_cast<bool>(trigger.Task().As<Triggers::FinishMap>()); });
  if (last == triggers.end()) return;
  if (const auto clock = last->Condition().As<Triggers::Timer>())
    Events::Battle::ShowRequestTimerUI::Get(clock->CountDownProperty()).PublishScene();
}

void GimmickBehaviorTrigger::OnCreated() {
  RestartingGimmick::OnCreated();
  Host()->SetLayer(Layers::Gimmick);
}

}  // namespace Radez::QV::Maps::Gimmicks
