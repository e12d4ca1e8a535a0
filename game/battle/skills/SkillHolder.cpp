/*
 * Collects the attacks and skills of a scene from the table rows of its characters and answers
 * which hit an actor is dealing. The Set methods fill the maps while the scene loads; plain
 * attacks go under the job, skills under their id, and an entry that is already there is left
 * alone. GetHitData reads the actor's animation, skill and fever and hands over to the getter for
 * that kind of attack. Each hit is given out as a pointer that shares ownership of the chain, rush
 * or skill it lies in, so the hit vectors must not change once stored.
 */
#include "game/battle/skills/SkillHolder.h"

#include "engine/core/Single.h"
#include "game/battle/actors/Actor.h"
#include "game/battle/animation/CharacterAnimation.h"
#include "game/battle/setup/DevelopmentParameters.h"
#include "game/battle/skills/ActorSkill.h"
#include "game/battle/skills/PassiveSkill.h"
#include "game/battle/status/ActorExtentions.h"
#include "game/battle/status/ActorStatus.h"
#include "game/data/battle/BattleRecords.h"
#include "game/data/battle/Enemies.h"
#include "game/data/battle/Skills.h"
#include "game/data/heroes/HeroEvolutions.h"
#include "game/data/heroes/Heroes.h"
#include "game/data/heroes/UserHeroes.h"

namespace Radez::QV::Battle {

REGISTER(SkillHolder)

using Protocol::JobType;

namespace {

struct CurrentHolder {
  Ref<SkillHolder> holder;
};

template <class Row>
void AddChain(auto& chains, JobType job, const Models::RowList<Row>& rows) {
  // Even an empty list of rows stores a chain, so a later hero of that job does not fill it.
  if (chains.contains(job)) return;
  std::map<std::int32_t, std::vector<HitData>> steps;
  // HitIndex only sets the order within a step. Rows with (step 0, hit 5), (step 1, hit 1) and
  // (step 0, hit 2) give step 0 the hits 2 and 5, which are then asked for as orders 1 and 2.
  for (const auto row : rows.OrderBy([](const Row& each) { return each.HitIndex; }))
    steps[row->CombinationIndex].push_back(HitData::Of(*row));
  chains[job] = std::make_shared<const decltype(steps)>(std::move(steps));
}

ActiveSkillPtr AddSkill(SkillHolder::Skills& skills, const auto& row) {
  ActiveSkillPtr& skill = skills[static_cast<std::int32_t>(row.Id)];
  if (!skill) skill = std::make_shared<const ActiveSkill>(row);
  return skill;
}

template <class Map>
Map::mapped_type FoundIn(const Map& map, const typename Map::key_type& key) {
  const auto found = map.find(key);
  return found == map.end() ? nullptr : found->second;
}

// A hit keeps what it belongs to: a projectile may fly for longer than the holder lives.
HitDataPtr HitAt(const auto& owner, const std::vector<HitData>& hits, std::int32_t hitOrder) {
  // Orders 0 and 1 both mean the first hit, and a negative one cannot wrap into a huge index. With
  // two hits, order 3 gives index 2 and so none.
  const auto index = static_cast<std::size_t>(std::max(hitOrder, 1) - 1);
  return index < hits.size() ? HitDataPtr(owner, &hits[index]) : nullptr;
}

HitDataPtr HitOfStep(const auto& chains, JobType job, std::int32_t step, std::int32_t hitOrder) {
  const auto chain = FoundIn(chains, job);
  return chain && chain->contains(step) ? HitAt(chain, chain->at(step), hitOrder) : nullptr;
}

HitDataPtr HitOfSkill(const SkillHolder::Skills& skills, std::int32_t skillId, std::int32_t hitOrder) {
  const ActiveSkillPtr* skill = skills.Find(skillId);
  return skill ? HitAt(*skill, (*skill)->HitData, hitOrder) : nullptr;
}

}  // namespace

Ref<SkillHolder> SkillHolder::Instance() { return Engine::Single<CurrentHolder>().holder; }
void SkillHolder::OnCreated() { Engine::Single<CurrentHolder>().holder = this; }

// --- Filling ---

template <class Hero>
void SkillHolder::SetPlainAttacks(JobType job, const Hero& hero) {
  AddChain(combinations, job, hero.AttackHitData());
  AddChain(flickAttacks, job, hero.FlickAttackHitData());
  if (const auto row = hero.AttackMoveHitData().First(); row && !attackMoves.contains(job))
    attackMoves[job] = std::make_shared<const AttackMove>(*row);
}

void SkillHolder::Set(const Models::Battle::Hero& hero) {
  const JobType job{hero.HeroEvolution()->Hero()->JobType};
  SetPlainAttacks(job, hero);
  AddChain(feverCombinations, job, hero.FeverAttackHitData());
  AddChain(feverFlickAttacks, job, hero.FeverFlickAttackHitData());

  for (const auto row : hero.ActiveSkills()) AddSkill(activeSkills, *row);
  // The hero's own skills come first, so a weapon skill with the same id does not replace one.
  for (const auto row : hero.Weapon.ActiveSkills()) AddSkill(activeSkills, *row);

  const auto addPassive = [this](const Models::RowList<Models::Skill>& rows) {
    for (const auto row : rows)
      if (PassiveSkillPtr& skill = passiveSkills[static_cast<std::int32_t>(row->Id)]; !skill)
        skill = std::make_shared<const PassiveSkill>(*row);
  };
  addPassive(hero.PassiveSkills());
  addPassive(hero.Weapon.PassiveSkills());
  for (const Models::Battle::Equip& accessory : hero.Accessories) addPassive(accessory.PassiveSkills());
}

void SkillHolder::Set(const Models::Enemy& enemy) {
  for (const auto row : enemy.EnemySkills()) AddSkill(enemySkills, *row);
}

void SkillHolder::Set(const Models::UserHero& hero) { SetPlainAttacks(JobType{hero.HeroEvolution()->Hero()->JobType}, hero); }

// --- Skills ---

ActiveSkillPtr SkillHolder::GetActiveSkill(const Ref<Actor>& actor, std::int32_t skillId) {
  // While written parameters are in force their answer is final, even when it is none.
  if (const auto written = Adjusters::SkillParameter::InForce()) return written->GetActiveSkillParameter(actor->IsAlly(), skillId);
  // A row found in the table is stored, so the next call finds it at once. A missing row stores
  // nothing; a null entry would break HitOfSkill and AllHitData, which read through the pointers
  // in these maps without a test.
  const auto findIn = [skillId]<class Row>(Skills& skills, std::type_identity<Row>) -> ActiveSkillPtr {
    if (const ActiveSkillPtr* known = skills.Find(skillId)) return *known;
    const auto row = Models::Table<Row>::template First<&Row::Id>(static_cast<std::uint32_t>(skillId));
    return row ? AddSkill(skills, *row) : nullptr;
  };
  return ActorExtentions::IsAlly(actor) ? findIn(activeSkills, std::type_identity<Models::Skill>())
                                        : findIn(enemySkills, std::type_identity<Models::EnemySkill>());
}

PassiveSkillPtr SkillHolder::GetPassiveSkill(std::int32_t skillId) const { return FoundIn(passiveSkills, skillId); }
std::shared_ptr<const AttackMove> SkillHolder::GetAttackMove(JobType job) const {
  const auto written = Adjusters::SkillParameter::InForce();
  return written ? written->GetAttackMove(job) : FoundIn(attackMoves, job);
}

// --- Hits ---

HitDataPtr SkillHolder::GetHitData(const Ref<Actor>& actor, std::int32_t hitOrder) const {
  if (const auto written = Adjusters::SkillParameter::InForce()) return written->GetHitData(actor, hitOrder);
  // An enemy is settled before the animation is read, since his hits are kept only under skills.
  if (ActorExtentions::IsEnemy(actor)) return GetEnemySkillHitData(actor->Skill()->CurrentSkillId(), hitOrder);
  const AnimationName animation = actor->CurrentAnimation();
  if (IsActiveSkill(animation)) return GetActiveSkillHitData(actor->Skill()->CurrentSkillId(), hitOrder);

  const ActorStatus& status = *actor->Status();
  const std::int32_t step = actor->CharacterAnimation()->CombinationState();
  if (IsCombination(animation)) return GetCombinationData(status.Job(), step, hitOrder, status.OnFever());
  if (IsAttackMove(animation)) return GetAttackMoveData(status.Job(), hitOrder, status.OnFever());
  // Whatever is neither skill, combination nor rush is taken for a flick attack, so ask only while
  // the actor strikes.
  return GetFlickAttackData(status.Job(), step, hitOrder, status.OnFever());
}

HitDataPtr SkillHolder::GetCombinationData(JobType job, std::int32_t combinationState, std::int32_t hitOrder, bool onFever) const {
  return HitOfStep(onFever ? feverCombinations : combinations, job, combinationState, hitOrder);
}

HitDataPtr SkillHolder::GetFlickAttackData(JobType job, std::int32_t combinationState, std::int32_t hitOrder, bool onFever) const {
  // A state below 0 is read as step 0 here. GetCombinationData has no such floor and finds nothing
  // for it unless the table has that step.
  return HitOfStep(onFever ? feverFlickAttacks : flickAttacks, job, std::max(combinationState, 0), hitOrder);
}

HitDataPtr SkillHolder::GetAttackMoveData(JobType job, std::int32_t hitOrder, bool onFever) const {
  // Goes through GetAttackMove, so written parameters count here too. An empty fever list gives
  // none and does not fall back to the usual hits.
  const auto move = GetAttackMove(job);
  return move ? HitAt(move, onFever ? move->FeverHitData : move->HitData, hitOrder) : nullptr;
}

HitDataPtr SkillHolder::GetActiveSkillHitData(std::int32_t skillId, std::int32_t hitOrder) const {
  // Looks only among skills already stored; the tables are reached through GetActiveSkill.
  return HitOfSkill(activeSkills, skillId, hitOrder);
}

HitDataPtr SkillHolder::GetEnemySkillHitData(std::int32_t skillId, std::int32_t hitOrder) const {
  return HitOfSkill(enemySkills, skillId, hitOrder);
}

// Lists what is stored at the moment of the call. A skill that GetActiveSkill fetches later is not
// in a list made earlier.
std::vector<HitDataPtr> SkillHolder::AllHitData() const {
  std::vector<HitDataPtr> all;
  const auto add = [&all](const auto& owner, const std::vector<HitData>& hits) {
    for (const HitData& hit : hits) all.emplace_back(owner, &hit);
  };
  for (const Chains* chains : {&combinations, &feverCombinations, &flickAttacks, &feverFlickAttacks})
    for (const auto& [job, chain] : *chains)
      for (const auto& [step, hits] : *chain) add(chain, hits);
  for (const auto& [job, move] : attackMoves) {
    add(move, move->HitData);
    add(move, move->FeverHitData);
  }
  for (const Skills* skills : {&activeSkills, &enemySkills})
    for (const auto& [id, skill] : *skills) add(skill, skill->HitData);
  return all;
}

}  // namespace Radez::QV::Battle
