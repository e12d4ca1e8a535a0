#pragma once
#include "protocol/tables/Growth.h"
#include "protocol/tables/Heroes.h"
#include "protocol/tables/Town.h"

namespace Radez::QV::Protocol {

struct UserTownBuff;

// What the town adds to a hero's stats: the screens show it, and the server sends it into battle.
struct TownBonus {
  // Which buffs concern him. Heroes of no element and of no playable job have no target.
  static TownBuffTarget TargetOf(ElementType element);
  static TownBuffTarget TargetOf(JobType job);
  static TownBuffParameter ParameterOf(Stat stat);

  // The buffs for his element and for his job add up; either may be missing.
  static float Rate(const UserTownBuff* elementBuff, const UserTownBuff* jobBuff);
  static std::int32_t On(std::int32_t ownStat, float rate);
};

}  // namespace Radez::QV::Protocol
