/*
 * Adds a test of the skill type to the protocol's skill row, and gives the rows their table in
 * Models.
 */
#pragma once
// Skills of heroes and equipment.
#include "game/data/Table.h"
#include "protocol/tables/Skills.h"

namespace Radez::QV::Models {

struct Skill : Protocol::Skill {
  bool IsMatchSkillType(Protocol::SkillType type) const { return IsMember(SkillType, type); }
};
struct Skills : Table<Skill> {
  using Skill = Models::Skill;
  using SkillType = Protocol::SkillType;
};

}  // namespace Radez::QV::Models
