/*
 * Describes skills in layers: a Skill row has the name and the kind, and the row with the details
 * refers back to it by SkillId. Active, passive and party skills each have a detail table. Passive
 * and party skills have a further table of effects, which refer to the detail row and not to the
 * Skill. To get from a skill to its effects, a reader therefore goes through two ids.
 */
#pragma once
// Skills of heroes, equipment and parties.
#include "protocol/tables/Kinds.h"
#include "protocol/tables/Table.h"

namespace Radez::QV::Protocol {

// What a passive effect does, of one hero or of a party.
struct SkillEffectColumns {
  // Shared by passive and party effects, so that code can take either through a reference to this
  // base. A column added here appears in both tables.
  FIELDS(SkillEffectColumns, (std::uint8_t, Index), (std::uint8_t, Effect), (float, EffectValue), (float, ExtendEffectValue),
         (float, MaxEffectValue), (bool, IsMultiply), (std::uint8_t, IncreaseCondition), (float, IncreaseConditionValue))
};

// SkillType tells which detail table to look in: 2 for ActiveSkill, 3 for PassiveSkill, 4 for
// PartySkill.
struct Skill {
  TABLE(Skills, "s", Master)
  FIELDS(Skill, (std::uint32_t, Id), (std::string, Name), (std::uint8_t, SkillType))
};

struct SkillText {
  TABLE(SkillTexts, "st", Master)
  FIELDS(SkillText, (std::uint32_t, Id), (std::uint32_t, SkillId), (std::string, Description))
};

// MovieCode is optional, so test that it is there before reading it.
struct ActiveSkill {
  TABLE(ActiveSkills, "as", Master)
  FIELDS(ActiveSkill, (std::uint32_t, Id), (std::uint32_t, SkillId), (std::uint16_t, Icon), (std::uint8_t, ActiveSkillType),
         (float, CoolTime), (std::uint8_t, AnimationType), (float, LoopDuration), (float, MinSkillRange), (float, MaxSkillRange),
         (float, MaxSkillAngle), (std::uint16_t, IconBg), (std::uint16_t, IconFrame), (std::uint32_t, SkillMotionId),
         (std::uint32_t, ThumbnailCode), (std::optional<std::string>, MovieCode))
};

// The three condition values have no meaning without LimitConditionType, which says how to read
// them.
struct PassiveSkill {
  TABLE(PassiveSkills, "ps", Master)
  FIELDS(PassiveSkill, (std::uint32_t, Id), (std::uint32_t, SkillId), (std::uint8_t, EffectTarget), (std::uint8_t, EffectTargetValue),
         (std::uint8_t, SlayerTarget), (std::uint8_t, SlayerTargetValue), (std::uint8_t, LimitConditionType), (float, LimitConditionValue1),
         (float, LimitConditionValue2), (float, LimitConditionValue3))
};

// PassiveSkillId is the Id of a PassiveSkill row, not its SkillId.
struct PassiveSkillEffect : SkillEffectColumns {
  TABLE(PassiveSkillEffects, "pse", Master)
  FIELDS(PassiveSkillEffect, (std::uint32_t, Id), (std::uint32_t, PassiveSkillId))
};

// Has three pairs of target and value where a passive skill has one, each pair side by side in the
// row. Unlike PassiveSkill it also has a Score.
struct PartySkill {
  TABLE(PartySkills, "prs", Master)
  FIELDS(PartySkill, (std::uint32_t, Id), (std::uint32_t, SkillId), (std::uint8_t, EffectTarget1), (std::uint8_t, EffectTargetValue1),
         (std::uint8_t, EffectTarget2), (std::uint8_t, EffectTargetValue2), (std::uint8_t, EffectTarget3),
         (std::uint8_t, EffectTargetValue3), (std::uint8_t, SlayerTarget), (std::uint8_t, SlayerTargetValue),
         (std::uint8_t, LimitConditionType), (float, LimitConditionValue1), (float, LimitConditionValue2), (float, LimitConditionValue3),
         (float, Score))
};

struct PartySkillEffect : SkillEffectColumns {
  TABLE(PartySkillEffects, "pre", Master)
  FIELDS(PartySkillEffect, (std::uint32_t, Id), (std::uint32_t, PartySkillId))
};

struct PartyElementBonus {
  TABLE(PartyElementBonuses, "peb", Master)
  FIELDS(PartyElementBonus, (std::uint32_t, Id), (std::uint8_t, Number), (std::string, Description))
};

// Does not derive from SkillEffectColumns and has just three columns in common with it, so it
// cannot be passed where that base is expected.
struct PartyElementBonusEffect {
  TABLE(PartyElementBonusEffects, "pee", Master)
  FIELDS(PartyElementBonusEffect, (std::uint32_t, Id), (std::uint32_t, PartyElementBonusId), (std::uint8_t, Effect), (float, EffectValue),
         (bool, IsMultiply))
};

}  // namespace Radez::QV::Protocol
