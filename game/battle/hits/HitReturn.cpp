/*
 * Finds how a hero's hit feels: the attacker's job selects a JobRegulation, the attacker's current
 * action selects a part of it, and the step, the smash scale and the target select a Weight. Of
 * then turns that Weight into the durations and the shake. Both public lookups ask for the chain
 * first, then the attack move, then the flick, and treat whatever is left as a skill. Gaps in the
 * tuning end as Weight::None, hence as all zeros.
 */
#include "game/battle/hits/HitReturn.h"

#include "game/battle/actors/Actor.h"
#include "game/battle/animation/CharacterAnimation.h"
#include "game/battle/hits/HitData.h"
#include "game/battle/status/ActorStatus.h"
#include "game/foundation/objects/Tags.h"

namespace Radez::QV::Battle::Adjusters {

REGISTER(HitReturn)

namespace {

using Weight = HitReturn::Weight;

// Steps count from 1. Where nothing is tuned, the hit has no weight.
Weight WeightAt(const std::vector<Weight>& weights, std::int32_t number) {
  // With three weights, 1 reads the first and 3 the last; 0 and 4 give None.
  return number >= 1 && number <= std::ssize(weights) ? weights[static_cast<std::size_t>(number - 1)] : Weight::None;
}
Weight WeightAt(const HitReturn::Smashes& smashes, SmashScale scale) {
  // Counting from Knockback makes Smash1 number 1 and Smash3 number 3. Knockback becomes 0 and
  // None becomes -1, both without weight.
  return WeightAt(smashes, static_cast<std::int32_t>(scale) - static_cast<std::int32_t>(SmashScale::Knockback));
}
Weight WeightAt(const HitReturn::SmashSteps& steps, std::int32_t step, SmashScale scale) {
  // Only the upper end is checked here, so `step` must be at least 1; both callers test that
  // before they ask.
  return step <= std::ssize(steps) ? WeightAt(steps[static_cast<std::size_t>(step - 1)], scale) : Weight::None;
}

// Any rank other than Boss, Key or Minion takes the values of a broken minion.
template <class T>
const T& OfRank(EnemyRank rank, const T& minionBroken, const T& minion, const T& key, const T& boss) {
  if (rank == EnemyRank::Boss) return boss;
  if (rank == EnemyRank::Key) return key;
  return rank == EnemyRank::Minion ? minion : minionBroken;
}

// A tag that matches none of the four sizes takes the general gimmick table.
const HitReturn::SmashSteps& GimmickSmashes(const HitReturn::CombinationRegulations& chain, std::string_view tag) {
  if (tag == Tags::GimmickZadezedeSmall) return chain.SmallZadezedeSmashRegulations;
  if (tag == Tags::GimmickZadezedeMedium) return chain.MediumZadezedeSmashRegulations;
  if (tag == Tags::GimmickZadezedeLarge) return chain.LargeZadezedeSmashRegulations;
  return tag == Tags::GimmickZadezedeItem ? chain.ItemZadezedeSmashRegulations : chain.GimmickRegulations;
}

}  // namespace

// The chain must be asked first: a flick during a chain still has a step of 1 or more and so
// weighs by that step. For example, Smash1 at step 2 against a boss reads the first weight of the
// second entry in BossSmashRegulations.
HitReturn::Regulation HitReturn::GetRegulation(const Ref<Actor>& attacker, const Ref<Actor>& hitActor, SmashScale scale) const {
  // The names bind by position, so they must follow the order of the fields in JobRegulation.
  const auto& [chain, move, flick, skill] = GetJobRegulation(attacker->Status()->Job());
  const EnemyRank rank = hitActor->Status()->EnemyRank();

  if (const std::int32_t step = attacker->CharacterAnimation()->CombinationState(); step >= 1) {
    // Without a smash, the enemy's rank makes no difference.
    if (!IsSmash(scale)) return Of(WeightAt(chain.BlastRegulations, step));
    return Of(WeightAt(OfRank(rank, chain.MinionBrokenSmashRegulations, chain.MinionSmashRegulations, chain.KeySmashRegulations,
                              chain.BossSmashRegulations),
                       step, scale));
  }
  // An attack move has one weight, whatever the scale.
  if (IsAttackMove(attacker->CurrentAnimation())) return Of(move.BlastRegulation);
  if (IsFlickAttack(attacker->CurrentAnimation()))
    return Of(IsSmash(scale) ? WeightAt(flick.SmashRegulation, scale) : flick.BlastRegulation);
  if (!IsSmash(scale)) return Of(skill.BlastRegulation);
  return Of(WeightAt(
      OfRank(rank, skill.MinionBrokenSmashRegulation, skill.MinionSmashRegulation, skill.KeySmashRegulation, skill.BossSmashRegulation),
      scale));
}

// As GetRegulation, but the target's tag takes the place of the enemy's rank. Attack moves and
// flicks have one weight here even when they smash, and a skill that does not smash weighs as it
// does on an enemy.
HitReturn::Regulation HitReturn::GetRegulationOnGimmick(const Ref<Actor>& attacker, const Ref<SceneObject>& target,
                                                        SmashScale scale) const {
  const auto& [chain, move, flick, skill] = GetJobRegulation(attacker->Status()->Job());
  const bool isZadezede = Tags::IsZadezede(target);

  if (const std::int32_t step = attacker->CharacterAnimation()->CombinationState(); step >= 1) {
    if (IsSmash(scale)) return Of(WeightAt(GimmickSmashes(chain, target->Tag()), step, scale));
    return Of(WeightAt(isZadezede ? chain.ZadezedeBlastRegulations : chain.BlastRegulations, step));
  }
  if (IsAttackMove(attacker->CurrentAnimation())) return Of(isZadezede ? move.ZadezedeRegulation : move.GimmickRegulation);
  if (IsFlickAttack(attacker->CurrentAnimation())) return Of(flick.GimmickRegulation);
  return Of(IsSmash(scale) ? WeightAt(skill.GimmickRegulation, scale) : skill.BlastRegulation);
}

const HitReturn::JobRegulation& HitReturn::GetJobRegulation(Protocol::JobType job) const {
  switch (job) {
    case Protocol::JobType::Mage: return Mage;
    case Protocol::JobType::Gunner: return Gunner;
    case Protocol::JobType::Fighter: return Fighter;
    case Protocol::JobType::Warrior: return Warrior;
    case Protocol::JobType::Archer: return Archer;
    default: return Saber;
  }
}

HitReturn::Regulation HitReturn::Of(Weight weight) const {
  // The order must be that of Weight, whose value is the index: None is 0 and gives the empty
  // entry, Final is 6. A value beyond the list gives zeros as well.
  const Regulation all[] = {
      {}, Regulations.Tick, Regulations.Light, Regulations.Medium, Regulations.Heavy, Regulations.Smash, Regulations.Final};
  const auto index = static_cast<std::size_t>(weight);
  return index < std::size(all) ? all[index] : Regulation{};
}

}  // namespace Radez::QV::Battle::Adjusters
