/*
 * Starts triggers and ties each condition to its task. TriggerSettings hands every trigger its
 * owner and its place in the list; the trigger then readies both halves and subscribes, so that a
 * signal executes the task unless the trigger is disabled. Starting again drops the old
 * subscription and builds a fresh stream.
 */
#include "game/world/triggers/Trigger.h"

#include "game/world/maps/MapCheck.h"

namespace Radez::QV::Maps::Gimmicks::Triggers {

void Condition::Initialize(const Owner& owner) {
  // An owner that does not fit gets an empty stream, which lets ConditionOf use the component
  // without a test.
  const Observable<Unit> signals = Fits(owner) ? InitializeCondition(owner) : Engine::Empty<Unit>();
  // Take stands before Share, so repeats are counted once for the stream and not for each
  // subscriber.
  stream = (repeatCount > 0 ? signals.Take(static_cast<std::size_t>(repeatCount)) : signals).Share();
}

void Trigger::Initialize(std::int32_t ownerId, std::int32_t place, const Owner& owner) {
  id = ownerId;
  index = place;
  component = owner;
  InitializeWithCachedComponent();
}

void Trigger::InitializeWithCachedComponent() {
  if (!condition || !task) return;
  DisposeCondition();
  if (!condition->Fits(component)) Engine::Log::Warn("The trigger {} of the gimmick {} has nothing to watch", index, id);
  // The bag is there first: a condition may signal at once, and its task may start this trigger again.
  const auto bag = listening = std::make_shared<Subscriptions>();
  // Both must be ready before Subscribe, inside which the first signal may already execute the
  // task.
  condition->Initialize(component);
  task->Initialize(component);
  condition->AsObservable()
      .Subscribe([this] {
        if (!disabled) Engine::Guarded([this] { task->Execute(*condition); });
      })
      .AddTo(*bag)
      .AddTo(component);
}

void Trigger::DisposeCondition() {
  // The field is emptied before Dispose, so a call that comes back here meanwhile finds nothing to
  // do.
  if (const auto bag = std::exchange(listening, nullptr)) bag->Dispose();
}

void TriggerSettings::Initialize(std::int32_t id, const Owner& owner) {
  std::int32_t index = 0;
  for (Trigger& trigger : triggers) trigger.Initialize(id, index++, owner);
}

void TriggerSettings::SetEnabled(std::int32_t index, bool value) {
  // Tested before the cast, which would turn -1 into a huge index.
  if (!Has(index)) return Engine::Log::Warn("The map names the trigger {} of a list of {}", index, triggers.size());
  triggers[static_cast<std::size_t>(index)].SetEnabled(value);
}

void TriggerSettings::Check(MapCheck& check, const Owner& owner) const {
  for (std::size_t index = 0; index < triggers.size(); ++index) {
    const Trigger& trigger = triggers[index];
    if (!trigger.Condition() || !trigger.Task()) {
      check.Report(Engine::Format("the trigger {0} lacks its condition or its task", index));
      // The lines below use both halves, so an incomplete trigger ends here.
      continue;
    }
    if (!trigger.Condition()->Fits(owner)) check.Report(Engine::Format("the trigger {0} has nothing to watch here", index));
    trigger.Task()->Check(check);
  }
}

}  // namespace Radez::QV::Maps::Gimmicks::Triggers
