/*
 * Turns a pair of elements into a tuned factor for damage, blast or smash. The public methods pick
 * a set of values, and FactorOf chooses one of them by asking who beats whom in both directions.
 * Damage has separate sets for strikes by allies and by enemies; blast and smash share one set for
 * both sides. The affinity is read back from the damage factor.
 */
#include "game/battle/hits/ElementMatrix.h"

#include "game/battle/hits/MechanicsTuning.h"

namespace Radez::QV::Battle {

using Protocol::ElementType;

namespace {

using AffinityValues = Adjusters::ElementAffinity::AffinityValues;

bool Beats(ElementType one, ElementType other) {
  using enum ElementType;
  // Yellow and purple stand here both ways round, which is how FactorOf tells opposition from a
  // one-sided win.
  constexpr std::pair<ElementType, ElementType> winnersAndLosers[] = {
      {ElementRed, ElementGreen},     {ElementGreen, ElementBlue},    {ElementBlue, ElementRed},
      {ElementYellow, ElementPurple}, {ElementPurple, ElementYellow},
  };
  return std::ranges::find(winnersAndLosers, std::pair(one, other)) != std::end(winnersAndLosers);
}

float FactorOf(const AffinityValues& values, ElementType from, ElementType to) {
  // Red on green gives Advantage, green on red Disadvantage, yellow on purple Opposition; red on
  // red or red on yellow gives 1.
  if (Beats(from, to)) return Beats(to, from) ? values.Opposition : values.Advantage;
  return Beats(to, from) ? values.Disadvantage : ElementMatrix::DefaultAffinity;
}

const AffinityValues& DamageValuesOf(const Adjusters::ElementAffinity& factors, bool isAllyAttack) {
  return isAllyAttack ? factors.PlayerAttack : factors.EnemyAttack;
}

}  // namespace

float ElementMatrix::GetElementDamage(const Adjusters::ElementAffinity& factors, bool isAllyAttack, ElementType from, ElementType to) {
  return FactorOf(DamageValuesOf(factors, isAllyAttack), from, to);
}
float ElementMatrix::GetElementBlast(const Adjusters::ElementAffinity& factors, ElementType from, ElementType to) {
  return FactorOf(factors.Blast, from, to);
}
float ElementMatrix::GetElementSmash(const Adjusters::ElementAffinity& factors, ElementType from, ElementType to) {
  return FactorOf(factors.Smash, from, to);
}

ElementMatrix::AffinityType ElementMatrix::GetElementAffinity(const Adjusters::ElementAffinity& factors, bool isPlayerAttack,
                                                              ElementType from, ElementType to) {
  const AffinityValues& values = DamageValuesOf(factors, isPlayerAttack);
  const float factor = FactorOf(values, from, to);
  // Exact comparison works because the factor is a copy of one of these values. The order decides
  // ties: if Opposition is tuned equal to Advantage, yellow on purple reads as Advantage.
  if (factor == DefaultAffinity) return AffinityType::Normal;
  if (factor == values.Advantage) return AffinityType::Advantage;
  return factor == values.Disadvantage ? AffinityType::Disadvantage : AffinityType::Opposition;
}

}  // namespace Radez::QV::Battle
