/*
 * Turns a hero's element, job and stat into the target and parameter that a town buff is described
 * by, and turns buffs into a bonus. The caller brings the buffs: Rate makes one fraction of their
 * percentages, and On applies it to a stat.
 */
#include "protocol/tables/TownBonus.h"

#include "protocol/records/Town.h"

namespace Radez::QV::Protocol {
namespace {

// Jobs and elements count from 1, in the order of their targets.
TownBuffTarget TargetAmong(TownBuffTarget first, TownBuffTarget last, int member) {
  // For jobs, 1 gives 2001 and 9 gives 2009; 0 and 10 fall outside and give None.
  const int target = static_cast<int>(first) + member - 1;
  return member >= 1 && target <= static_cast<int>(last) ? static_cast<TownBuffTarget>(target) : TownBuffTarget::None;
}

}  // namespace

TownBuffTarget TownBonus::TargetOf(ElementType element) {
  return TargetAmong(TownBuffTarget::ElementRed, TownBuffTarget::ElementPurple, static_cast<int>(element));
}

TownBuffTarget TownBonus::TargetOf(JobType job) {
  return TargetAmong(TownBuffTarget::JobSaber, TownBuffTarget::JobHeavyGunner, static_cast<int>(job));
}

TownBuffParameter TownBonus::ParameterOf(Stat stat) {
  using enum TownBuffParameter;
  switch (stat) {
    case Stat::Attack: return Attack;
    case Stat::Defense: return Defense;
    case Stat::Blast: return Blast;
    case Stat::Smash: return Smash;
    case Stat::HP: return MaxHp;
  }
}

float TownBonus::Rate(const UserTownBuff* elementBuff, const UserTownBuff* jobBuff) {
  float percent = 0;
  if (elementBuff) percent = elementBuff->Amount;
  if (jobBuff) percent = percent + jobBuff->Amount;
  return percent / 100.0f;
}

std::int32_t TownBonus::On(std::int32_t ownStat, float rate) {
  const float bonus = static_cast<float>(ownStat) * rate;
  // The fraction is cut off: at a rate of 0.15, a stat of 1234 gains 185, not 185.1.
  return Engine::Truncate<std::int32_t>(bonus);
}

}  // namespace Radez::QV::Protocol
