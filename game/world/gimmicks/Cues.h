#pragma once
// Unseen gimmicks whose only job is to carry triggers.
#include "game/world/gimmicks/GimmickBehavior.h"

namespace Radez::QV::Maps::Gimmicks {

// For `Timer` conditions. The first trigger that finishes the map is shown as the quest's countdown.
class GimmickBehaviorTimer : public RestartingGimmick, public Triggers::ITriggerHolder {
  FIELDS(GimmickBehaviorTimer, (bool, inactiveOnAwake), (Triggers::TriggerSettings, triggerSettings))

public:
  Triggers::TriggerSettings& TriggerSettingList() override { return triggerSettings; }
  void OnCreated() override;
  void OnMapStart() override;

private:
  void Initialize() override { triggerSettings.Initialize(ID(), this); }
};

// For `CharacterEnter` conditions, beside a box collider that is a trigger.
class GimmickBehaviorTrigger : public RestartingGimmick, public Triggers::ITriggerHolder {
  FIELDS(GimmickBehaviorTrigger, (Triggers::TriggerSettings, triggerSettings))

public:
  Triggers::TriggerSettings& TriggerSettingList() override { return triggerSettings; }
  void OnCreated() override;

private:
  void Initialize() override { triggerSettings.Initialize(ID(), this); }
};

}  // namespace Radez::QV::Maps::Gimmicks
