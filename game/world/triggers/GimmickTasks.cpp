/*
 * Carries out what triggers do to the map: ends the quest, switches gimmicks, timers, walls and
 * other triggers, breaks things and starts tweens. Ids are resolved when a task is executed, and
 * those that do not resolve are skipped without a word, so it is Check that brings wrong ids to
 * light. Breaking a gimmick or taking down a wall publishes a message, to which further triggers
 * may react before Execute returns.
 */
#include "game/world/triggers/GimmickTasks.h"

#include "engine/tween/AuthoredTween.h"
#include "game/battle/runtime/BattleSynchronizer.h"
#include "game/world/gimmicks/Cues.h"
#include "game/world/maps/MapCheck.h"
#include "game/world/triggers/GimmickConditions.h"

namespace Radez::QV::Maps::Gimmicks::Triggers {

REGISTER(FinishMap)
REGISTER(SetGimmickActive)
REGISTER(SetTimerActive)
REGISTER(SetWallActive)
REGISTER(SetTriggerActive)
REGISTER(BreakGimmick)
REGISTER(PlayTween)

void FinishMap::Execute(const Condition&) {
  if (const auto synchronizer = Battle::BattleSynchronizer::Instance())
    synchronizer->SyncFinishMap(result, canContinue, Engine::Localize(text));
}

void SetGimmickActive::Execute(const Condition&) {
  for (const auto& gimmick : GimmickBuilder::Resolve<GimmickBehavior>(gimmickIDs)) gimmick->SetGimmickActive(isActive);
}
void SetGimmickActive::Check(MapCheck& check) const { check.Expect<GimmickBehavior>(gimmickIDs); }

void SetTimerActive::Execute(const Condition&) {
  // The whole object is switched, not the component alone: a Timer condition signals only until
  // its owner is disabled.
  for (const auto& timer : GimmickBuilder::Resolve<GimmickBehaviorTimer>(timerIDs)) timer->Host()->SetActive(isActive);
}
void SetTimerActive::Check(MapCheck& check) const { check.Expect<GimmickBehaviorTimer>(timerIDs); }

void SetWallActive::Execute(const Condition&) {
  bool wasAnyActive = false;
  for (const auto& wall : GimmickBuilder::Resolve<GimmickBehaviorWall>(wallIDs)) {
    if (!wall->IsDynamic()) continue;
    // Must be read before SetActive changes it. Of two walls with one already down, the other
    // still makes this true, and one message goes out for the whole list; with both down there is
    // none.
    wasAnyActive = wasAnyActive || wall->Host()->ActiveSelf();
    wall->BeforeSetActive(isActive);
    wall->Host()->SetActive(isActive);
  }
  if (!isActive && !skipInactiveToast && wasAnyActive) Events::Maps::AnyWallInactivatedEvent::Get().PublishScene();
}
void SetWallActive::Check(MapCheck& check) const {
  for (const std::int32_t id : wallIDs)
    if (const auto wall = check.Expect<GimmickBehaviorWall>(id); wall && !wall->IsDynamic())
      check.Report(Engine::Format("the wall {0} is not dynamic", id));
}

void SetTriggerActive::Execute(const Condition&) {
  // Only the disabled flag of the target changes. Its subscription stays, so switching it on does
  // not give back repeats that are spent.
  for (const auto& holder : GimmickBuilder::Resolve<ITriggerHolder>({triggerID}))
    holder->TriggerSettingList().SetEnabled(triggerIndex, isActive);
}
void SetTriggerActive::Check(MapCheck& check) const {
  if (const auto holder = check.Expect<ITriggerHolder>(triggerID); holder && !holder->TriggerSettingList().Has(triggerIndex))
    check.Report(Engine::Format("{0} has no trigger {1}", triggerID, triggerIndex));
}

// Kept because Execute is given the condition but not the owner.
void BreakGimmick::Initialize(const Owner& owner) { self = owner->Host(); }
void BreakGimmick::Execute(const Condition& condition) {
  // Only AttackedBy has a hit to pass on; for another condition the cast gives null and the damage
  // names no hit.
  const auto* attack = dynamic_cast<const AttackedBy*>(&condition);
  Events::Maps::MapGimmickDamaged damage;  // not the shared one: what breaks may break more
  damage.Set(attack ? attack->LastHit() : std::nullopt);
  if (breakSelf) return damage.PublishObject(self);
  for (const auto& gimmick : GimmickBuilder::Resolve<GimmickBehavior>(gimmickIDs)) damage.PublishObject(gimmick->Host());
}
void BreakGimmick::Check(MapCheck& check) const {
  // With breakSelf the list is never read, so its ids are not checked.
  if (!breakSelf) check.Expect<GimmickBehaviorBreakable>(gimmickIDs);
}

void PlayTween::Execute(const Condition&) {
  for (const auto& gimmick : GimmickBuilder::Resolve<GimmickBehavior>(gimmickIDs))
    for (const auto& tween : gimmick->GetComponents<Engine::AuthoredTween>()) tween->Tween().Play();
}
void PlayTween::Check(MapCheck& check) const { check.Expect<GimmickBehavior>(gimmickIDs); }

}  // namespace Radez::QV::Maps::Gimmicks::Triggers
