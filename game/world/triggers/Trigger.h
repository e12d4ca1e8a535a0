#pragma once
// A map is driven by triggers: when the condition signals, the task is done. Lists of them hang on gimmicks and on the map itself.
//
//   triggerSettings:
//     - {condition: {type: EnemiesCleared}, task: {type: FinishMap, result: Win}}
//
// Every player of a room runs his own copy of them. A signal is delivered inside the call that raised it, so a task may set off further
// triggers before it returns.
#include "game/foundation/EngineNames.h"
#include "game/world/maps/Fwd.h"

namespace Radez::QV::Maps::Gimmicks {

// Gimmicks by their ids. One that is not there, or of another kind than is needed, is skipped.
using PickableCollection = std::vector<std::int32_t>;

}  // namespace Radez::QV::Maps::Gimmicks

namespace Radez::QV::Maps::Gimmicks::Triggers {

using Owner = Ref<Engine::Component>;

// Written inside its trigger, so what it counts is that trigger's alone.
class TriggerObject : public Engine::Asset {
  FIELDS(TriggerObject, (std::string, description))  // the designer's note

public:
  const std::string& Description() const { return description; }
  virtual void Initialize(const Owner&) {}  // each time that the trigger is started
};

class Condition : public TriggerObject {
  FIELDS(Condition, (std::int32_t, repeatCount, 1))  // below 1: without end

public:
  std::int32_t RepeatCount() const { return repeatCount; }
  void Initialize(const Owner& owner) final;
  Observable<Unit> AsObservable() const { return stream; }
  // What the latest signal has to say, for the texts of tasks.
  virtual std::vector<std::string> CustomParams() const { return {}; }
  // Whether it can ever signal for this owner.
  virtual bool Fits(const Owner&) const { return true; }

protected:
  // Begins to count anew, and gives the signals. The owner fits.
  virtual Observable<Unit> InitializeCondition(const Owner& owner) = 0;

private:
  Observable<Unit> stream;
};

// A condition that watches the gimmick of one kind on its owner's object.
template <class Kind>
class ConditionOf : public Condition {
public:
  bool Fits(const Owner& owner) const final { return owner && owner->GetComponent<Kind>(); }

protected:
  virtual Observable<Unit> Watch(Kind& gimmick) = 0;

private:
  Observable<Unit> InitializeCondition(const Owner& owner) final { return Watch(*owner->GetComponent<Kind>()); }
};

class Task : public TriggerObject {
public:
  virtual void Execute(const Condition& condition) = 0;
  virtual void Check(MapCheck&) const {}
};

class Trigger {
  FIELDS(Trigger, (bool, disabled), (Ref<Triggers::Condition>, condition), (Ref<Triggers::Task>, task))

public:
  bool Disabled() const { return disabled; }
  const Ref<Triggers::Condition>& Condition() const { return condition; }
  const Ref<Triggers::Task>& Task() const { return task; }

  // Starts it, or starts it anew with all its repeats. It ends with its owner at the latest.
  void Initialize(std::int32_t ownerId, std::int32_t place, const Owner& owner);
  void InitializeWithCachedComponent();
  // A disabled trigger goes on listening, and so uses up its repeats.
  void SetEnabled(bool value) { disabled = !value; }
  void DisposeCondition();

private:
  std::int32_t id = 0;  // of the owner; 0: the map
  std::int32_t index = 0;
  Owner component;
  std::shared_ptr<Subscriptions> listening;
};

class TriggerSettings {
  FIELDS(TriggerSettings, (std::vector<Trigger>, triggers))

public:
  const std::vector<Trigger>& Triggers() const { return triggers; }
  void Initialize(std::int32_t id, const Owner& owner);
  bool Has(std::int32_t index) const { return index >= 0 && index < std::ssize(triggers); }
  void SetEnabled(std::int32_t index, bool value);
  void Check(MapCheck& check, const Owner& owner) const;
};

// A gimmick with triggers.
class ITriggerHolder {
public:
  virtual TriggerSettings& TriggerSettingList() = 0;

protected:
  ~ITriggerHolder() = default;
};

}  // namespace Radez::QV::Maps::Gimmicks::Triggers
