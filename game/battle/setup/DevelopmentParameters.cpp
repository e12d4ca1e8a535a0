/*
 * Answers questions about characters, skills and hits from handwritten lists and from the game's
 * tables. GetHitData is the widest entry: it looks at what the actor is doing and passes on to the
 * skill, combination or attack move lookup, which all end in HitAt. Results are copies behind
 * shared pointers, and what can't be found is null, so callers must check. Only active skills are
 * remembered between calls.
 */
#include "game/battle/setup/DevelopmentParameters.h"

#include "game/battle/actors/Actor.h"
#include "game/battle/animation/CharacterAnimation.h"
#include "game/battle/runtime/BattleAdjusters.h"
#include "game/battle/runtime/BattleManager.h"
#include "game/battle/skills/ActorSkill.h"
#include "game/battle/status/ActorStatus.h"
#include "game/data/battle/Enemies.h"
#include "game/data/battle/Skills.h"

namespace Radez::QV::Battle::Adjusters {
namespace {

HitDataPtr HitAt(const std::vector<HitData>& hits, std::int32_t hitOrder) {
  // Orders count from 1: of three hits, order 3 reads index 2, while 0 and 4 give none.
  if (hitOrder < 1 || hitOrder > std::ssize(hits)) return nullptr;
  return std::make_shared<const HitData>(hits[static_cast<std::size_t>(hitOrder - 1)]);
}

template <class Table, class Row>
ActiveSkillPtr SkillOfTable(std::int32_t skillId) {
  // std::cmp_equal compares by value even when one id is signed and the other is not, so -1 never
  // matches a large unsigned id.
  const auto row = Table::All().First([skillId](const Row& each) { return std::cmp_equal(each.Id, skillId); });
  return row ? std::make_shared<const ActiveSkill>(*row) : nullptr;
}

}  // namespace

REGISTER(CharacterParameter)
REGISTER(SkillParameter)

CharacterSpecPtr CharacterParameter::GetSpec(bool isAlly, std::int32_t characterId, std::int32_t level, Protocol::JobType job,
                                             const Ref<SizeHolder>& sizeHolder) const {
  if (!isAlly) {
    // The table goes before EnemySpecs, so a handwritten enemy is reached only when its id has no
    // row.
    const auto row =
        Models::Enemies::All().First([characterId](const Models::Enemy& each) { return std::cmp_equal(each.Id, characterId); });
    if (row) return std::make_shared<const CharacterSpec>(*row, level, sizeHolder);
  }
  // Handwritten specs are copied as they stand: level and sizeHolder have no effect on them. With
  // any job but Npc the id is ignored too, and the first spec of that job is taken.
  for (const CharacterSpec& spec : isAlly ? AllySpecs : EnemySpecs)
    if (job == Protocol::JobType::Npc ? spec.CharacterID == characterId : spec.Job == job)
      return std::make_shared<const CharacterSpec>(spec);
  return nullptr;
}

Ref<SkillParameter> SkillParameter::InForce() {
  const Ref<BattleAdjusters> tuning = BattleAdjusters::Instance();
  // The battle manager is tested before IsStandAlone is asked, so outside a battle the answer is
  // none.
  return tuning && BattleManager::Instance() && BattleManager::IsStandAlone() ? tuning->SkillParameter : nullptr;
}

// Hits with the same status modifier are all listed; BattleSetupController sorts out the doubles
// when it picks the effects.
std::vector<HitDataPtr> SkillParameter::AllHitDatas() const {
  std::vector<HitDataPtr> all;
  const auto add = [&all](const std::vector<HitData>& hits) {
    for (const HitData& hit : hits) all.push_back(std::make_shared<const HitData>(hit));
  };
  for (const JobAttacks& attacks : Jobs) {
    for (const Combination& step : attacks.Rengeki) add(step.HitData);
    add(attacks.AttackMove.HitData);
  }
  for (const ActiveSkill& skill : ActiveSkills) add(skill.HitData);
  return all;
}

ActiveSkillPtr SkillParameter::GetActiveSkillParameter(bool isAlly, std::int32_t skillId) {
  // The side is part of the key because heroes and enemies have separate tables, where 7 may be
  // two different skills. The reference stays valid while it is filled, as a std::map does not
  // move its entries.
  ActiveSkillPtr& known = runtimeActiveSkills[{isAlly, skillId}];
  if (known) return known;
  // The stored list knows no sides, so a stored skill 7 answers for both. The copy made at first
  // use is kept, and later edits to ActiveSkills don't reach it.
  if (const auto stored = std::ranges::find(ActiveSkills, skillId, &ActiveSkill::SkillId); stored != ActiveSkills.end())
    return known = std::make_shared<const ActiveSkill>(*stored);
  // A skill found nowhere leaves a null entry, which doesn't count as known, so the next call
  // searches again.
  return known =
             isAlly ? SkillOfTable<Models::Skills, Models::Skill>(skillId) : SkillOfTable<Models::EnemySkills, Models::EnemySkill>(skillId);
}

// Points into `Jobs`, so the result must not be kept across a change to that list.
const SkillParameter::JobAttacks* SkillParameter::AttacksOf(Protocol::JobType job) const {
  const auto found = std::ranges::find(Jobs, job, &JobAttacks::Job);
  return found == Jobs.end() ? nullptr : &*found;
}

std::shared_ptr<const AttackMove> SkillParameter::GetAttackMove(Protocol::JobType job) const {
  const JobAttacks* attacks = AttacksOf(job);
  // Only the attack move is borrowed from the saber. Combinations of a job without an entry give
  // none.
  if (!attacks) attacks = AttacksOf(Protocol::JobType::Saber);
  return attacks ? std::make_shared<const AttackMove>(attacks->AttackMove) : nullptr;
}

HitDataPtr SkillParameter::GetHitData(const Ref<Actor>& actor, std::int32_t hitOrder) {
  const AnimationName motion = actor->CurrentAnimation();
  // Enemies are always answered by their current skill, whatever their motion. For heroes the
  // motion decides, and whatever is neither skill nor combination counts as the attack move.
  if (actor->IsEnemy() || IsActiveSkill(motion)) return GetActiveSkillHitData(actor->IsAlly(), actor->Skill()->CurrentSkillId(), hitOrder);
  const Protocol::JobType job = actor->Status()->Job();
  return IsCombination(motion) ? GetCombinationHitData(job, actor->CharacterAnimation()->CombinationState(), hitOrder)
                               : GetAttackMoveHitData(job, hitOrder);
}

HitDataPtr SkillParameter::GetActiveSkillHitData(bool isAlly, std::int32_t skillId, std::int32_t hitOrder) {
  const ActiveSkillPtr skill = GetActiveSkillParameter(isAlly, skillId);
  return skill ? HitAt(skill->HitData, hitOrder) : nullptr;
}

HitDataPtr SkillParameter::GetCombinationHitData(Protocol::JobType job, std::int32_t combinationState, std::int32_t hitOrder) const {
  const JobAttacks* attacks = AttacksOf(job);
  // State and order both count from 1: state 2 with order 1 reads Rengeki[1] and its hit at index
  // 0. A state of 0, or one past the last step, gives none.
  if (!attacks || combinationState < 1 || combinationState > std::ssize(attacks->Rengeki)) return nullptr;
  return HitAt(attacks->Rengeki[static_cast<std::size_t>(combinationState - 1)].HitData, hitOrder);
}

HitDataPtr SkillParameter::GetAttackMoveHitData(Protocol::JobType job, std::int32_t hitOrder) const {
  // Goes through GetAttackMove to share its fallback, so a job without an entry strikes with the
  // saber's hits.
  const auto move = GetAttackMove(job);
  return move ? HitAt(move->HitData, hitOrder) : nullptr;
}

}  // namespace Radez::QV::Battle::Adjusters
