#pragma once
// The kinds of change that a hit can leave on a character for a while.
#include "game/battle/status/ActorController.h"
#include "game/battle/status/StatusModifierSpec.h"
#include "game/foundation/time/VirtualTimeScaleScheduler.h"

namespace Radez::QV::Battle::StatusModifiers {

// One buff, debuff or ailment of one member. It has a clock of its own under that of the actors: hit stops slow it, the speed of its side
// does not.
class BaseStatusModifier : public ActorController, public std::enable_shared_from_this<BaseStatusModifier> {
public:
  BaseStatusModifier(ActorStatus& status, const StatusModifierSpec& spec);
  virtual ~BaseStatusModifier() = default;

  const StatusModifierSpec& Spec() const { return spec; }
  StatusModifierType Type() const { return spec.BaseSpec.Type; }
  float Remain() const { return remain; }  // seconds

  void Start();   // it stands in its member's lists by then
  void Finish();  // on this client; takes it out of them
  void SetPaused(bool isPaused) { timeScale->SetRawValue(isPaused ? 0 : 1); }

protected:
  virtual void OnStart() {}
  virtual void OnRelease() {}

  ActorStatus& Status() const { return status; }
  Engine::Scheduler& Clock() { return clock; }
  Subscriptions& WhileRunning() { return whileRunning; }

private:
  ActorStatus& status;
  StatusModifierSpec spec;
  std::shared_ptr<TimeManagements::TimeScale> timeScale;
  TimeManagements::VirtualTimeScaleScheduler clock;
  float remain;
  bool isFinished = false;
  Subscriptions whileRunning;
};

// Both give none for a type that is not of their family, or names nothing.
struct StatusModifierFactory {
  static std::shared_ptr<BaseStatusModifier> CreateParameterModifier(ActorStatus& target, const StatusModifierBaseSpec& baseSpec);
  static std::shared_ptr<BaseStatusModifier> CreateStatusAilment(ActorStatus& target, StatusModifierType ailmentType);  // by the tuning
};

enum class LimitSkillCondition : std::int32_t { HPOver, HPLower };

// A change of a stat that holds while the share of hit points is at or above `ConditionValue`, or at or below it.
struct LimitSkill {
  StatusModifierBaseSpec BaseSpec;
  LimitSkillCondition Condition = LimitSkillCondition::HPOver;
  float ConditionValue = 0;
};

class LimitSkillController {
public:
  LimitSkillController(ActorStatus& status, const LimitSkill& limitSkill);

  const StatusModifierBaseSpec& BaseSpec() const { return limitSkill.BaseSpec; }
  bool IsActive() const { return isActive; }
  void Start();  // from now on it follows the member's hit points

private:
  void Switch(bool isOn);

  ActorStatus& status;
  LimitSkill limitSkill;
  bool isActive = false;
  SubscriptionSlot watch;
};

}  // namespace Radez::QV::Battle::StatusModifiers
