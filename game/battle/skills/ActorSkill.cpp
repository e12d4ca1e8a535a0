/*
 * Keeps the skills of one character and how far each active one is charged. The constructor
 * resolves the ids of a CharacterSpec through the SkillHolder; afterwards charge rises from 0 to
 * the cool time, by landed attacks or by frames, and a cast sets it back to 0. All of this goes
 * through one map by skill id, so an id that is not in it is never ready. ActorSkillController
 * ties the skills to an actor on the field, feeds enemies with time and can refill a whole party.
 */
#include "game/battle/skills/ActorSkill.h"

#include "engine/data/Log.h"
#include "game/battle/actors/Actor.h"
#include "game/battle/hits/BattleCalculator.h"
#include "game/battle/hits/MechanicsTuning.h"
#include "game/battle/runtime/BattleAdjusters.h"
#include "game/battle/runtime/Environment.h"
#include "game/battle/runtime/Party.h"
#include "game/battle/skills/PassiveSkill.h"
#include "game/battle/skills/SkillHolder.h"
#include "game/battle/status/ActorExtentions.h"
#include "game/battle/status/ActorStatus.h"

namespace Radez::QV::Battle {

REGISTER(ActorSkillController)

ActorSkill::ActorSkill(const Ref<QV::Actor>& actor, const CharacterSpec& spec)
    : ActorController(actor), characterId(spec.CharacterID), activeSkillIDs(spec.CharacterSkills.ActiveSkillIDs) {
  const Ref<SkillHolder> holder = SkillHolder::Instance();
  // The ids are already copied, so GetSkillId still answers, while GetActiveSkill finds nothing
  // and no skill can be cast.
  if (!holder) return;

  for (const std::int32_t id : activeSkillIDs) {
    // An unknown skill is stored as an empty pointer to keep activeSkills in step with
    // activeSkillIDs. The reference is only good until the next emplace_back.
    const ActiveSkillPtr& skill = activeSkills.emplace_back(holder->GetActiveSkill(actor, id));
    // The charge begins at the full cool time, which makes the skill ready at once. An id that
    // occurs twice shares the entry of the first.
    if (skill)
      activeSkillCoolTimes.try_emplace(id, ActiveSkillCoolTime{ReactiveProperty<float>(skill->CoolTime), skill->CoolTime, skill->CoolTime});
    else
      Engine::Log::Warn("character {} has the skill {}, which no table knows", characterId, id);
  }
  for (const std::int32_t id : spec.CharacterSkills.PassiveSkillIDs) {
    const PassiveSkillPtr skill = holder->GetPassiveSkill(id);
    // Passive skills of other types are dropped here, and unknown ones leave no gap.
    if (skill && skill->PassiveType == PassiveType::Auto) autoSkills.push_back(skill);
    if (skill && skill->PassiveType == PassiveType::Limit) limitSkills.push_back(skill);
  }
}

std::int32_t ActorSkill::GetSkillId(std::int32_t index) const {
  // With three ids, 1 to 3 give the elements 0 to 2, while 0 and 4 give 0.
  return index >= 1 && index <= std::ssize(activeSkillIDs) ? activeSkillIDs[static_cast<std::size_t>(index - 1)] : 0;
}

ActiveSkillPtr ActorSkill::GetActiveSkill(std::int32_t skillId) const {
  const auto found = std::ranges::find_if(activeSkills, [=](const ActiveSkillPtr& skill) { return skill && skill->SkillId == skillId; });
  return found == activeSkills.end() ? nullptr : *found;
}

// --- Cool times ---

const ActorSkill::ActiveSkillCoolTime* ActorSkill::CoolTimeOf(std::int32_t skillId) const {
  const auto found = activeSkillCoolTimes.find(skillId);
  return found == activeSkillCoolTimes.end() ? nullptr : &found->second;
}

bool ActorSkill::CanCastActiveSkill(std::int32_t skillId) const {
  const ActiveSkillCoolTime* time = CoolTimeOf(skillId);
  return time && time->current.Value() >= time->cooltime;
}

float ActorSkill::GetCoolTimeRate(std::int32_t skillId) const {
  const ActiveSkillCoolTime* time = CoolTimeOf(skillId);
  if (!time) return 0;
  // A charge of 3 out of 12 gives 0.25. A cool time of 0 counts as ready and avoids the division.
  return time->cooltime > 0 ? time->current.Value() / time->cooltime : 1;
}

ReadOnlyProperty<float> ActorSkill::GetActiveSkillCoolTime(std::int32_t skillId) const {
  const ActiveSkillCoolTime* time = CoolTimeOf(skillId);
  // For an unknown skill this is a fresh property at 0, which nothing here ever changes.
  return time ? time->current : ReactiveProperty<float>(0.0f);
}

void ActorSkill::ResetCoolTime(std::int32_t skillId) {
  const auto found = activeSkillCoolTimes.find(skillId);
  if (found == activeSkillCoolTimes.end()) return;
  ActiveSkillCoolTime& time = found->second;
  // Worked out from baseCooltime and not from the last round's value, or the reductions would pile
  // up from cast to cast. It is set before the charge drops, so whoever reacts to the drop reads
  // the new length.
  time.cooltime = BattleCalculator::GetCooltime(time.baseCooltime, Actor()->Status()->CooltimeReduction());
  time.current.Set(0);
}

void ActorSkill::ReduceCooldownOnAttack() {
  const ActorStatus& status = *Actor()->Status();
  // The fever settings are read only during fever; otherwise the rate is 1. With a rate of 1.5 and
  // 2 per attack, every skill gains 3.
  const float rate = status.OnFever() ? BattleAdjusters::Instance()->FeverSettings->SkillCooldownRate : 1;
  UpdateActiveSkillCoolTimes(rate * status.CooltimeOnAttack());
}

void ActorSkill::Update(float deltaTime) {
  if (Actor()->Status()->IsAvailable()) UpdateActiveSkillCoolTimes(deltaTime);
}

void ActorSkill::UpdateActiveSkillCoolTimes(float amount) {
  // All skills gain the same amount, each capped at its own cool time: 9.5 plus 1 stops at 10.
  for (const auto& [id, time] : activeSkillCoolTimes) time.current.Set(std::min(time.current.Value() + amount, time.cooltime));
}

void ActorSkill::Revive() {
  for (const auto& [id, time] : activeSkillCoolTimes) time.current.Set(time.cooltime);
}

// --- The actor's part ---

void ActorSkillController::Setup(const Ref<QV::Actor>& actor, ActorSkillPtr first) {
  SetActor(actor);
  skill = std::move(first);
  // Decided once for the actor; ChangeMember swaps the skills but leaves this as it is.
  chargesWithTime = ActorExtentions::IsEnemy(actor);
}

void ActorSkillController::OnFrame() {
  // The actors' own virtual time is used, so charging follows their time scale.
  if (chargesWithTime) skill->Update(TimeManagements::VirtualTimeScaleSchedulers::Actors().DeltaTime());
}

void ActorSkillController::Revive() {
  // Reaches the members who are off the field too. Without a party nothing happens.
  if (const PartyPtr party = Environment::Instance().PartyOf(Actor()))
    for (const PartyMemberPtr& member : party->Members()) member->Skill()->Revive();
}

bool ActorSkillController::HasIgnoreStatusAilment(StatusModifierType ailmentType, const ActorStatus& status) const {
  const auto ignores = [=](const PassiveSkillEffect& effect) { return effect.IgnoresAilment(ailmentType); };
  return std::ranges::any_of(skill->AutoSkills(), [&](const PassiveSkillPtr& passive) {
    // Both must hold for the same passive skill: it targets this character, and one of its effects
    // ignores the ailment. Limit skills are not asked.
    return passive->IsTarget(*status.Spec()) && std::ranges::any_of(passive->Effects, ignores);
  });
}

}  // namespace Radez::QV::Battle
