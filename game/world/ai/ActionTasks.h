#pragma once
// Tasks that are done in the tick in which they start.
#include "game/world/ai/Gambit.h"

namespace Radez::QV::AI::GambitTasks {

// Uses the skill of a slot on the target, or on nobody. While it cools down, the gambits below get the tick.
class Attack : public GambitTask {
public:
  // clang-format off
  enum class MotionType : std::int32_t {
    ActiveSkill1 = 1, ActiveSkill2, ActiveSkill3, ActiveSkill4, ActiveSkill5, ActiveSkill6, ActiveSkill7, ActiveSkill8, ActiveSkill9, ActiveSkill10
  };
  // clang-format on

private:
  FIELDS(Attack, (MotionType, motion, MotionType::ActiveSkill1), (bool, allowDeadTargets), (bool, ignoreCoolTime))

public:
  bool IsValid() override;
  Status OnUpdate() override;
};
ENUM_NAMES(Attack::MotionType, ActiveSkill1, ActiveSkill2, ActiveSkill3, ActiveSkill4, ActiveSkill5, ActiveSkill6, ActiveSkill7,
           ActiveSkill8, ActiveSkill9, ActiveSkill10)

// One of the effects that the enemy's model carries.
class SetEffect : public GambitTask {
  FIELDS(SetEffect, (std::int32_t, effectIndex), (bool, isActive))

public:
  Status OnUpdate() override;
};

class SetSuperArmor : public GambitTask {
  FIELDS(SetSuperArmor, (bool, isSuperArmor))

public:
  Status OnUpdate() override;
};

// To another archive; unless it may do so at any time, in a moment in which the enemy could act.
class SwitchGambits : public GambitTask {
  FIELDS(SwitchGambits, (int, index), (bool, canSwitchAnytime))

public:
  bool IsValid() override;
  Status OnUpdate() override;
};

// For whoever writes gambits: a line in the log of development builds.
class Log : public GambitTask {
  FIELDS(Log, (std::string, text))

public:
  Status OnUpdate() override;
};

class DoNothing : public GambitTask {};

}  // namespace Radez::QV::AI::GambitTasks
