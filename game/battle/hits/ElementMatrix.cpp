#include "game/battle/hits/ElementMatrix.h"

#include "game/battle/hits/MechanicsTuning.h"
#include "game/battle/runtime/BattleAdjusters.h"

namespace Radez::QV::Battle {

using Protocol::ElementType;

namespace {

using AffinityValues = Adjusters::ElementAffinity::AffinityValues;

bool Beats(ElementType one, ElementType other) {
  using enum ElementType;
  constexpr std::pair<ElementType, ElementType> winnersAndLosers[] = {
      {ElementRed, ElementGreen},     {ElementGreen, ElementBlue},    {ElementBlue, ElementRed},
      {ElementYellow, ElementPurple}, {ElementPurple, ElementYellow},
  };
  return std::ranges::find(winnersAndLosers, std::pair(one, other)) != std::end(winnersAndLosers);
}

float FactorOf(const AffinityValues& values, ElementType from, ElementType to) {
  if (Beats(from, to)) return Beats(to, from) ? values.Opposition : values.Advantage;
  return Beats(to, from) ? values.Disadvantage : ElementMatrix::DefaultAffinity;
}

const Adjusters::ElementAffinity& Affinities() { return *BattleAdjusters::Instance()->ElementAffinity; }
const AffinityValues& DamageValuesOf(bool isAllyAttack) { return isAllyAttack ? Affinities().PlayerAttack : Affinities().EnemyAttack; }

}  // namespace

float ElementMatrix::GetElementDamage(bool isAllyAttack, ElementType from, ElementType to) {
  return FactorOf(DamageValuesOf(isAllyAttack), from, to);
}
float ElementMatrix::GetElementBlast(ElementType from, ElementType to) { return FactorOf(Affinities().Blast, from, to); }
float ElementMatrix::GetElementSmash(ElementType from, ElementType to) { return FactorOf(Affinities().Smash, from, to); }

ElementMatrix::AffinityType ElementMatrix::GetElementAffinity(bool isPlayerAttack, ElementType from, ElementType to) {
  const AffinityValues& values = DamageValuesOf(isPlayerAttack);
  const float factor = FactorOf(values, from, to);
  if (factor == DefaultAffinity) return AffinityType::Normal;
  if (factor == values.Advantage) return AffinityType::Advantage;
  return factor == values.Disadvantage ? AffinityType::Disadvantage : AffinityType::Opposition;
}

}  // namespace Radez::QV::Battle
