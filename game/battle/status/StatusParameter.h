#pragma once
#include <span>

#include "game/battle/skills/Fwd.h"
#include "game/battle/status/StatusModifierType.h"
#include "game/data/Fwd.h"

namespace Radez::QV::Protocol::Battle {
struct Status;
}
namespace Radez::QV::Models::Battle {
struct Equip;
struct Hero;
}  // namespace Radez::QV::Models::Battle

namespace Radez::QV::Battle {

// One source of a character's numbers: its growth, its equipment, its buffs. For each stat a flat value, and a `Multiply`: so many percent
// of the character's own value, whatever other layers add.
struct StatusParameter {
  FIELDS(StatusParameter, (std::int32_t, Level), (std::int32_t, HP), (std::int32_t, BlastDurability), (float, Attack), (float, Blast),
         (float, Smash), (float, CriticalRate), (float, CriticalDamage), (float, CooltimeReduction), (float, CooltimeOnAttack),
         (float, Defence), (float, BlastResist), (float, SmashResist), (float, WalkSpeed), (float, RunSpeed), (float, RotateSpeed),
         (float, AttackSpeed), (float, DamageFactor), (float, BlastFactor), (float, SmashFactor), (float, HPMultiply),
         (float, BlastDurabilityMultiply), (float, AttackMultiply), (float, BlastMultiply), (float, SmashMultiply),
         (float, CriticalRateMultiply), (float, CriticalDamageMultiply), (float, CooltimeReductionMultiply),
         (float, CooltimeOnAttackMultiply), (float, DefenceMultiply), (float, BlastResistMultiply), (float, SmashResistMultiply),
         (float, MoveSpeedMultiply), (float, AttackSpeedMultiply), (float, DamageFactorMultiply), (float, BlastFactorMultiply),
         (float, SmashFactorMultiply))

  // --- Where layers come from ---
  static StatusParameter OfGrowth(std::int32_t level, std::int32_t awakeLevel, const Models::HeroEvolution& evolution);
  static StatusParameter OfHero(const Models::Battle::Hero& hero);  // with what the server reckoned for the hero's level and awakening
  static StatusParameter OfHero(const Models::UserHero& hero);      // outside a quest: level, speeds and factors only
  static StatusParameter OfStatus(const Protocol::Battle::Status& status);
  static StatusParameter OfEquipment(const Models::Battle::Equip& weapon, std::span<const Models::Battle::Equip> accessories);
  static StatusParameter OfEnemy(const Models::Enemy& enemy, std::int32_t level);
  static StatusParameter OfPartySkills(const Models::RowList<Models::PartySkill>& skills);
  static StatusParameter OfFormation(const Models::PartyElementBonus& bonus);
  static StatusParameter OfPassiveSkills(const CharacterSpec& owner, std::span<const PassiveSkillPtr> skills);  // those meant for the owner

  // The effective stats: the first layer is the character's own, and the only one that percentages are taken of.
  static StatusParameter Fold(std::span<const StatusParameter> layers);

  // Both do nothing for what is no stat. A flat move speed is one of running alone.
  void SetPassiveEffect(StatusModifierType effectType, float effectValue, bool isMultiply);  // adds to what is there
  void Overwrite(StatusModifierType effectType, float effectValue, bool isMultiply);

  // Becomes what `additional` gives to somebody with `baseParameter`, in absolute numbers: for the screens.
  void Apply(const StatusParameter& baseParameter, const StatusParameter& additional);
  void Reset() { *this = {}; }
};

}  // namespace Radez::QV::Battle
