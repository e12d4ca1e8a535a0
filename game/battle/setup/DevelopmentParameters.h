#pragma once
// Characters and blows written by hand, for trying numbers out before they go into the tables. The development battle fights with them, and
// any battle asks here for what its quest does not list.
#include <map>

#include "engine/core/Asset.h"
#include "game/battle/skills/ActiveSkill.h"
#include "game/battle/skills/CharacterSpec.h"

namespace Radez::QV::Battle::Adjusters {

class CharacterParameter : public Engine::Asset {
public:
  FIELDS(CharacterParameter, (std::vector<CharacterSpec>, AllySpecs), (std::vector<CharacterSpec>, EnemySpecs))

  // An enemy of the tables is made from his row. Of the others the first of that job, or with `Npc` of that id; or none.
  CharacterSpecPtr GetSpec(bool isAlly, std::int32_t characterId, std::int32_t level, Protocol::JobType job,
                           const Ref<SizeHolder>& sizeHolder = {}) const;
};

// Steps and hit orders count from 1. What is not there is none.
class SkillParameter : public Engine::Asset {
public:
  struct Combination {
    FIELDS(Combination, (std::vector<Battle::HitData>, HitData))
  };
  struct JobAttacks {
    FIELDS(JobAttacks, (Protocol::JobType, Job), (std::vector<Combination>, Rengeki), (Battle::AttackMove, AttackMove))
  };
  FIELDS(SkillParameter, (std::vector<JobAttacks>, Jobs), (std::vector<ActiveSkill>, ActiveSkills))

  // While a development battle runs it answers in place of the SkillHolder; else none.
  static Ref<SkillParameter> InForce();

  std::vector<HitDataPtr> AllHitDatas() const;
  // The stored one, or else that of the tables, which is known from then on.
  ActiveSkillPtr GetActiveSkillParameter(bool isAlly, std::int32_t skillId);
  std::shared_ptr<const AttackMove> GetAttackMove(Protocol::JobType job) const;  // a job without attacks has the saber's

  HitDataPtr GetHitData(const Ref<Actor>& actor, std::int32_t hitOrder);  // of what the actor is doing now
  HitDataPtr GetActiveSkillHitData(bool isAlly, std::int32_t skillId, std::int32_t hitOrder);
  HitDataPtr GetCombinationHitData(Protocol::JobType job, std::int32_t combinationState, std::int32_t hitOrder) const;
  HitDataPtr GetAttackMoveHitData(Protocol::JobType job, std::int32_t hitOrder) const;

private:
  const JobAttacks* AttacksOf(Protocol::JobType job) const;

  std::map<std::pair<bool, std::int32_t>, ActiveSkillPtr> runtimeActiveSkills;  // by side and id
};

}  // namespace Radez::QV::Battle::Adjusters
