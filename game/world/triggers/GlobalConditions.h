#pragma once
// Conditions that listen to the whole battle, for the map's own triggers. What they heard is there for `ShowEffectToast` as {0} and {1}.
#include "game/world/maps/MapMessages.h"
#include "game/world/triggers/Trigger.h"

namespace Radez::QV::Maps::Gimmicks::Triggers {

class BaseGlobalTriggerCondition : public Condition {
public:
  std::vector<std::string> CustomParams() const override { return customParams; }

protected:
  using Params = std::optional<std::vector<std::string>>;
  // Signals each message of which `read` makes something.
  template <class Message, class Read>
  Observable<Unit> Listen(Read read) {
    return Postman::SceneBroker()
        .Receive<Message>()
        .Where([this, read](const Message& message) {
          const Params params = read(message);
          if (params) customParams = *params;
          return params.has_value();
        })
        .AsUnit();
  }

private:
  std::vector<std::string> customParams;
};

// --- Groups. {0}: the name of the boss or key enemy, if any; {1}: "<AndMinions>", "<Monster>", "<Monsters>" or nothing ---
class AnyBossSpawned : public BaseGlobalTriggerCondition {
  Observable<Unit> InitializeCondition(const Owner&) override;
};
class AnyEnemyGroupTriggered : public BaseGlobalTriggerCondition {
  Observable<Unit> InitializeCondition(const Owner&) override;
};
class AnyEnemyGroupCleared : public BaseGlobalTriggerCondition {
  Observable<Unit> InitializeCondition(const Owner&) override;
};
class AnyWallInactivated : public BaseGlobalTriggerCondition {
  Observable<Unit> InitializeCondition(const Owner&) override;
};

// --- A boss's skills whose rows ask for a toast; in co-op only. {0}: the skill's name ---
class SkillCondition : public BaseGlobalTriggerCondition {
protected:
  Params Admit(const Battle::ActiveSkill& skill, int toastBit, std::int32_t timesPerSkill);

private:
  std::map<std::int64_t, std::int32_t> timesBySkill;  // a new start does not forget them
};
class AnySkillUsed : public SkillCondition {
  FIELDS(AnySkillUsed, (std::int32_t, TimesPerSkill, 1))  // below 1: always
  Observable<Unit> InitializeCondition(const Owner&) override;
};
class AnySkillInterrupted : public SkillCondition {
  FIELDS(AnySkillInterrupted, (std::int32_t, TimesPerSkill))
  Observable<Unit> InitializeCondition(const Owner&) override;
};

// --- The other players, in co-op. {0}: the player's name ---
class AnyUserContinued : public BaseGlobalTriggerCondition {
  Observable<Unit> InitializeCondition(const Owner&) override;
};
class AnyUserPartyAllDead : public BaseGlobalTriggerCondition {
  Observable<Unit> InitializeCondition(const Owner&) override;
};
// His last hero has just fallen to that share of his health.
class AnyUserPinch : public BaseGlobalTriggerCondition {
  FIELDS(AnyUserPinch, (float, HPRate, 0.2f))
  Observable<Unit> InitializeCondition(const Owner&) override;
};
// Never signals: nobody tells the map of this.
class AnyUserDisconnected : public BaseGlobalTriggerCondition {
  Observable<Unit> InitializeCondition(const Owner&) override { return {}; }
};

}  // namespace Radez::QV::Maps::Gimmicks::Triggers
