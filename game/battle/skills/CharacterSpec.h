#pragma once
#include "game/battle/status/StatusParameter.h"
#include "game/foundation/EngineNames.h"
#include "protocol/tables/Kinds.h"

namespace Radez::QV {
class SizeHolder;
}

namespace Radez::QV::Battle {

enum class CharacterSize : std::uint8_t { None, S, M, L, X };
enum class MoveType : std::uint8_t { None, Walking, Floating, Flying };
enum class EnemyRank : std::uint8_t { Unspecified, MinionBroken, Minion, Key, Boss };
ENUM_NAMES(CharacterSize, None, S, M, L, X)
ENUM_NAMES(MoveType, None, Walking, Floating, Flying)
ENUM_NAMES(EnemyRank, Unspecified, MinionBroken, Minion, Key, Boss)

// How much of an ailment must be heaped on an enemy before it takes hold.
struct AilmentResist {
  FIELDS(AilmentResist, (StatusModifierType, AilmentType), (float, Resist), (float, ResistIncreases), (float, MaxResist))
};

// Active skills in the order of their slots. An id may stand twice.
struct CharacterSkills {
  FIELDS(CharacterSkills, (std::vector<std::int32_t>, ActiveSkillIDs), (std::vector<std::int32_t>, PassiveSkillIDs))
};

// All that a character is built from before it is spawned. `CharacterID` is a hero's personal id, an enemy's row.
struct CharacterSpec {
  FIELDS(CharacterSpec, (std::int32_t, CharacterID), (std::int32_t, SkinCode), (std::string, Name), (std::int32_t, MaxCombinationState, 7),
         (Protocol::JobType, Job), (Protocol::ElementType, Element), (std::int32_t, Rarity), (std::int32_t, RaceNo),
         (std::int32_t, EnemyNo), (Battle::CharacterSize, CharacterSize), (vec3, HitboxScale, 1, 1, 1), (vec3, HitboxOffset, 0, 0, 0),
         (float, NavMeshSize, 1), (bool, HasSuperArmor), (float, KnockbackCutRate), (Battle::MoveType, MoveType),
         (float, DamageGravityScale, 1), (float, DeathGravityScale, 1), (Battle::EnemyRank, EnemyRank),
         (StatusParameter, CharacterStatusParameter), (StatusParameter, EquipStatusParameter), (StatusParameter, TownStatusParameter),
         (std::vector<AilmentResist>, AilmentResists), (Battle::CharacterSkills, CharacterSkills))

  // These raise when the tables lack a row of the hero.
  CharacterSpec() = default;
  explicit CharacterSpec(const Models::Battle::Hero& hero);
  explicit CharacterSpec(const Models::UserHero& hero);  // for a walk through the town: no stats to speak of, no skills
  CharacterSpec(const Models::Enemy& enemy, std::int32_t level, const Ref<SizeHolder>& sizeHolder = {});  // without one, the row's size

private:
  void SetHero(const Models::HeroEvolution& evolution);
};

}  // namespace Radez::QV::Battle
