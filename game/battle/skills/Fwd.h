/*
 * Names the skill types without their members, so that headers can hold pointers to them without
 * including the definitions.
 */
#pragma once
#include <cstdint>
#include <memory>

namespace Radez::QV::Battle {

// Each enum must name the same underlying type here as in its definition, or the two declarations
// clash.
enum class CharacterSize : std::uint8_t;
enum class EnemyRank : std::uint8_t;
enum class MoveType : std::uint8_t;

struct ActiveSkill;
class ActorSkill;
class ActorSkillController;
class AdditionalEffect;
struct AilmentResist;
struct BaseHeroSpec;
struct CharacterSpec;
struct PassiveSkill;
struct PassiveSkillEffect;
class SkillHolder;
struct SpecialEffectParameter;

using ActiveSkillPtr = std::shared_ptr<const ActiveSkill>;
using ActorSkillPtr = std::shared_ptr<ActorSkill>;
using AdditionalEffectPtr = std::shared_ptr<const AdditionalEffect>;
using CharacterSpecPtr = std::shared_ptr<const CharacterSpec>;
using PassiveSkillPtr = std::shared_ptr<const PassiveSkill>;

}  // namespace Radez::QV::Battle
