#pragma once
#include <map>

#include "game/battle/skills/ActiveSkill.h"
#include "game/battle/status/ActorController.h"

namespace Radez::QV::Battle {

// The skills of one hero of a party, or of one enemy. A hero's charge while he lands attacks, an enemy's with time; all begin ready.
// Cool times are each client's own affair.
class ActorSkill : public ActorController {
public:
  // The actor's layer must tell its side by now. Without a SkillHolder there are slots, but no skills in them.
  ActorSkill(const Ref<QV::Actor>& actor, const CharacterSpec& spec);

  std::int32_t CharacterId() const { return characterId; }
  const std::vector<PassiveSkillPtr>& AutoSkills() const { return autoSkills; }
  const std::vector<PassiveSkillPtr>& LimitSkills() const { return limitSkills; }

  // --- Slots count from 1 ---
  const std::vector<std::int32_t>& ActiveSkillIDs() const { return activeSkillIDs; }
  const std::vector<ActiveSkillPtr>& ActiveSkills() const { return activeSkills; }  // none in the slot of a skill that nobody knows
  std::int32_t GetSkillId(std::int32_t index) const;                                // 0 where there is no slot
  ActiveSkillPtr GetActiveSkill(std::int32_t skillId) const;                        // or none
  std::int32_t CurrentSkillId() const { return currentSkillId; }                    // 0 outside a skill
  void SetCurrentSkillId(std::int32_t index) { currentSkillId = GetSkillId(index); }

  // --- Cool times. A skill that the character lacks is never ready ---
  bool CanCastActiveSkill(std::int32_t skillId) const;
  float GetCoolTimeRate(std::int32_t skillId) const;                           // 0 just after the cast, 1 when ready
  ReadOnlyProperty<float> GetActiveSkillCoolTime(std::int32_t skillId) const;  // the charge so far
  void ResetCoolTime(std::int32_t skillId);                                    // it was cast
  void ReduceCooldownOnAttack();
  void Update(float deltaTime);
  void UpdateActiveSkillCoolTimes(float amount);
  void Revive();

private:
  struct ActiveSkillCoolTime {
    ReactiveProperty<float> current;
    float baseCooltime;
    float cooltime;  // of this round: shortened by the reduction that the character had at the cast
  };
  const ActiveSkillCoolTime* CoolTimeOf(std::int32_t skillId) const;

  std::int32_t characterId;
  std::vector<std::int32_t> activeSkillIDs;
  std::vector<ActiveSkillPtr> activeSkills;
  std::int32_t currentSkillId = 0;
  std::vector<PassiveSkillPtr> autoSkills, limitSkills;
  std::map<std::int32_t, ActiveSkillCoolTime> activeSkillCoolTimes;
};

// Holds the skills of the member who is on the field.
class ActorSkillController : public ActorBehaviour {
  FIELDS(ActorSkillController)

public:
  void Setup(const Ref<QV::Actor>& actor, ActorSkillPtr skill);
  void ChangeMember(ActorSkillPtr next) { skill = std::move(next); }
  const ActorSkillPtr& Skill() const { return skill; }  // none before the set-up

  void Revive();                                                                                 // every skill of the whole party is ready
  bool HasIgnoreStatusAilment(StatusModifierType ailmentType, const ActorStatus& status) const;  // by a passive skill

  void OnFrame() override;

private:
  ActorSkillPtr skill;
  bool chargesWithTime = false;
};

}  // namespace Radez::QV::Battle
