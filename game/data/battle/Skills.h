/*
 * Gives each kind of skill row a struct that adds lookups to the plain protocol fields, with a
 * table type beside it for the lookups to search. From a skill the path runs down to its active,
 * passive and party rows and on to colliders or effects, and the way back up goes one parent at a
 * time. The structs add no fields of their own, so a link is only as good as the ids in the
 * tables. Aliases in the table types let callers write such names as Skills::SkillType.
 */
#pragma once
// Skills of heroes and equipment: what they are called, and what an active one hits, a passive one raises, and one for the party gives.
#include "game/data/Fwd.h"
#include "game/data/Table.h"
#include "protocol/tables/Attacks.h"
#include "protocol/tables/Skills.h"

namespace Radez::QV::Models {

struct Skill : Protocol::Skill {
  bool IsMatchSkillType(Protocol::SkillType type) const { return IsMember(SkillType, type); }

  // Models:: is needed because the method has the name of the type and hides it inside the struct.
  // The same goes for the methods below that are named after the row they return.
  RowPtr<Models::SkillText> SkillText() const;
  // Not sorted: where the order matters, ActiveSkills::ActiveSkillHitData gives the same rows by
  // id.
  RowList<ActiveSkill> ActiveSkills() const;
  RowList<ActiveSkill> PreviewActiveSkills() const;  // those with a film
  RowList<PassiveSkill> PassiveSkills() const;
  RowList<PartySkill> PartySkills() const;
  // Who has it.
  RowList<HeroEvolutionSkill> HeroEvolutionSkills() const;
  RowList<EquipEvolutionSkill> EquipEvolutionSkills() const;
};
struct Skills : Table<Skill> {
  using Skill = Models::Skill;
  using SkillType = Protocol::SkillType;
};

struct SkillText : Protocol::SkillText {
  RowPtr<Models::Skill> Skill() const;
};
struct SkillTexts : Table<SkillText> {
  using SkillText = Models::SkillText;
};

struct ActiveSkill : Protocol::ActiveSkill {
  std::string ActiveSkillCueSheetPackageName() const;
  std::string ActiveSkillThumbnailPath() const;
  RowPtr<Models::Skill> Skill() const;
  // Matched by this row's own Id, not by SkillId, so two active rows of one skill keep their
  // colliders apart.
  RowList<SkillCollider> SkillColliders() const;
};
struct ActiveSkills : Table<ActiveSkill> {
  using ActiveSkill = Models::ActiveSkill;
  // Takes a bare id, so the Skill row need not be found first.
  static RowList<ActiveSkill> ActiveSkillHitData(std::uint32_t skillId);  // in the order of their ids
};

struct SkillCollider : Protocol::SkillCollider {
  // Colliders hold no skill id that is used here: ActiveSkill::Skill takes the next step up.
  RowPtr<Models::ActiveSkill> ActiveSkill() const;
};
struct SkillColliders : Table<SkillCollider> {
  using SkillCollider = Models::SkillCollider;
};

struct PassiveSkill : Protocol::PassiveSkill {
  RowPtr<Models::Skill> Skill() const;
  RowList<PassiveSkillEffect> PassiveSkillEffects() const;
};
struct PassiveSkills : Table<PassiveSkill> {
  using PassiveSkill = Models::PassiveSkill;
};
struct PassiveSkillEffect : Protocol::PassiveSkillEffect {
  RowPtr<Models::PassiveSkill> PassiveSkill() const;
};
struct PassiveSkillEffects : Table<PassiveSkillEffect> {
  using PassiveSkillEffect = Models::PassiveSkillEffect;
};

struct PartySkill : Protocol::PartySkill {
  RowPtr<Models::Skill> Skill() const;
  RowList<PartySkillEffect> PartySkillEffects() const;
};
struct PartySkills : Table<PartySkill> {
  using PartySkill = Models::PartySkill;
};
struct PartySkillEffect : Protocol::PartySkillEffect {
  RowPtr<Models::PartySkill> PartySkill() const;
};
struct PartySkillEffects : Table<PartySkillEffect> {
  using PartySkillEffect = Models::PartySkillEffect;
};

// What heroes gain when so many of the party have their element.
struct PartyElementBonus : Protocol::PartyElementBonus {
  RowList<PartyElementBonusEffect> PartyElementBonusEffects() const;
};
struct PartyElementBonuses : Table<PartyElementBonus> {
  using PartyElementBonus = Models::PartyElementBonus;
};
struct PartyElementBonusEffect : Protocol::PartyElementBonusEffect {
  RowPtr<Models::PartyElementBonus> PartyElementBonus() const;
};
struct PartyElementBonusEffects : Table<PartyElementBonusEffect> {
  using PartyElementBonusEffect = Models::PartyElementBonusEffect;
};

}  // namespace Radez::QV::Models
