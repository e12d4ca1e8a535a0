#pragma once
#include <map>

#include "engine/core/OrderedMap.h"
#include "game/battle/skills/ActiveSkill.h"
#include "game/foundation/EngineNames.h"
#include "protocol/tables/Kinds.h"

namespace Radez::QV::Models::Battle {
struct Hero;
}

namespace Radez::QV::Battle {

// Every attack and skill that the characters of a scene can use, filled while it loads. Attacks are kept by job, skills by id; the first
// to bring one decides. Hit orders count from 1. Whatever is asked for and not there is none.
class SkillHolder : public Engine::Component {
  FIELDS(SkillHolder)

public:
  using Skills = Engine::OrderedMap<std::int32_t, ActiveSkillPtr>;

  static Ref<SkillHolder> Instance();  // none in a scene without one
  void OnCreated() override;

  void Set(const Models::Battle::Hero& hero);  // with the skills of what the hero carries
  void Set(const Models::Enemy& enemy);
  void Set(const Models::UserHero& hero);  // for the town: no fever, no skills

  const Skills& ActiveSkills() const { return activeSkills; }
  const Skills& EnemySkills() const { return enemySkills; }
  // A hero's for an ally, else an enemy's. One that nobody has brought is taken from the tables.
  ActiveSkillPtr GetActiveSkill(const Ref<Actor>& actor, std::int32_t skillId);
  PassiveSkillPtr GetPassiveSkill(std::int32_t skillId) const;
  std::shared_ptr<const AttackMove> GetAttackMove(Protocol::JobType job) const;

  // Of what the actor is doing now.
  HitDataPtr GetHitData(const Ref<Actor>& actor, std::int32_t hitOrder) const;

  HitDataPtr GetCombinationData(Protocol::JobType job, std::int32_t combinationState, std::int32_t hitOrder, bool onFever = false) const;
  HitDataPtr GetFlickAttackData(Protocol::JobType job, std::int32_t combinationState, std::int32_t hitOrder, bool onFever = false) const;
  HitDataPtr GetAttackMoveData(Protocol::JobType job, std::int32_t hitOrder, bool onFever = false) const;
  HitDataPtr GetActiveSkillHitData(std::int32_t skillId, std::int32_t hitOrder) const;
  HitDataPtr GetEnemySkillHitData(std::int32_t skillId, std::int32_t hitOrder) const;

  // Every hit that is kept here: what the battle must have effects for.
  std::vector<HitDataPtr> AllHitData() const;

private:
  // The hits of each step of a job's chain.
  using Chains = std::map<Protocol::JobType, std::shared_ptr<const std::map<std::int32_t, std::vector<HitData>>>>;

  template <class Hero>
  void SetPlainAttacks(Protocol::JobType job, const Hero& hero);

  Chains combinations, feverCombinations, flickAttacks, feverFlickAttacks;
  std::map<Protocol::JobType, std::shared_ptr<const AttackMove>> attackMoves;
  Skills activeSkills, enemySkills;
  std::map<std::int32_t, PassiveSkillPtr> passiveSkills;
};

}  // namespace Radez::QV::Battle
