#pragma once
#include "game/battle/hits/HitData.h"
#include "game/battle/skills/Fwd.h"

namespace Radez::QV::Battle {

enum class ActiveSkillAnimationType : std::uint8_t { None, OneShot, StartLoopEnd };
ENUM_NAMES(ActiveSkillAnimationType, None, OneShot, StartLoopEnd)

// A skill that can be cast. A hero's `CoolTime` is charge that his landed attacks bring, an enemy's is seconds. Only heroes' skills have
// icons and a `MotionId`, only enemies' a `SkillSetId` and a `ToastType`.
struct ActiveSkill {
  FIELDS(ActiveSkill, (std::int32_t, SkillId), (std::string, SkillName), (float, CoolTime), (ActiveSkillAnimationType, AnimationType),
         (float, LoopDuration), (float, MinSkillRange), (float, MaxSkillRange), (float, MaxSkillAngle), (std::int32_t, SkillSetId),
         (std::vector<Battle::HitData>, HitData), (std::int32_t, Icon), (std::int32_t, IconBg), (std::int32_t, IconFrame),
         (std::int32_t, MotionId), (std::int32_t, ToastType))

  ActiveSkill() = default;
  explicit ActiveSkill(const Models::Skill& skill);
  explicit ActiveSkill(const Models::EnemySkill& skill);
};

}  // namespace Radez::QV::Battle
