/*
 * Gathers what a battle needs to know about one character, whether he comes from a battle's hero,
 * a user's hero or an enemy's row. The shared columns are copied by one template, SetHero adds
 * what both kinds of hero have, and the constructors fill in status, skills and size. Status is
 * kept in separate layers for the character, the town and the equipment. The order in which skill
 * ids are appended matters, as ActorSkill numbers its slots by it.
 */
#include "game/battle/skills/CharacterSpec.h"

#include "game/data/battle/BattleRecords.h"
#include "game/data/battle/Enemies.h"
#include "game/data/battle/Skills.h"
#include "game/data/heroes/HeroEvolutions.h"
#include "game/data/heroes/Heroes.h"
#include "game/data/heroes/UserHeroes.h"
#include "game/foundation/rendering/SizeHolder.h"

namespace Radez::QV::Battle {
namespace {

// Heroes' and enemies' rows have these columns alike.
void SetSharedColumns(CharacterSpec& spec, const auto& row) {
  spec.Job = Protocol::JobType{row.JobType};
  spec.Element = Protocol::ElementType{row.ElementType};
  spec.RaceNo = row.RaceNo;
  spec.MoveType = MoveType{row.MoveType};
  spec.EnemyRank = EnemyRank{row.EnemyRank};
  // Only 1 switches it on; other numbers count as no.
  spec.HasSuperArmor = row.HasSuperArmor == 1;
  // Kept within 0 to 100 as a percentage: 130 becomes 100 and -5 becomes 0.
  spec.KnockbackCutRate = std::clamp(row.KnockbackCutRate, 0.0f, 100.0f);
  spec.DamageGravityScale = row.DamageGravityScale;
  spec.DeathGravityScale = row.DeathGravityScale;
}

void AddIds(std::vector<std::int32_t>& ids, const auto& skills) {
  // Appends without clearing or looking for duplicates, so several calls build one list.
  for (const auto skill : skills) ids.push_back(static_cast<std::int32_t>(skill->Id));
}

}  // namespace

void CharacterSpec::SetHero(const Models::HeroEvolution& evolution) {
  const auto hero = evolution.Hero();
  SetSharedColumns(*this, *hero);
  // The personal id comes from the hero, while name and rarity come from the evolution.
  CharacterID = hero->HeroPersonalId;
  Name = evolution.Name;
  MaxCombinationState = evolution.MaxCombinationState;
  Rarity = evolution.Rarity();
  CharacterSize = Battle::CharacterSize{hero->CharacterSize};
  HitboxScale = {hero->CharacterSizeX, hero->CharacterSizeY, hero->CharacterSizeZ};
}

CharacterSpec::CharacterSpec(const Models::Battle::Hero& hero) {
  SetHero(*hero.HeroEvolution());
  // The skin is that of this hero's record; the constructor for a user's hero takes the
  // evolution's skin instead.
  SkinCode = static_cast<std::int32_t>(hero.HeroSkin()->SkinCode);
  CharacterStatusParameter = StatusParameter::OfHero(hero);
  TownStatusParameter = StatusParameter::OfStatus(hero.TownStatus);
  EquipStatusParameter = StatusParameter::OfEquipment(hero.Weapon, hero.Accessories);

  // The hero's own skills come before the weapon's. With two of his own, the weapon's first skill
  // lands in slot 3.
  AddIds(CharacterSkills.ActiveSkillIDs, hero.ActiveSkills());
  AddIds(CharacterSkills.ActiveSkillIDs, hero.Weapon.ActiveSkills());
  AddIds(CharacterSkills.PassiveSkillIDs, hero.PassiveSkills());
  AddIds(CharacterSkills.PassiveSkillIDs, hero.Weapon.PassiveSkills());
  for (const Models::Battle::Equip& accessory : hero.Accessories) AddIds(CharacterSkills.PassiveSkillIDs, accessory.PassiveSkills());
}

CharacterSpec::CharacterSpec(const Models::UserHero& hero) {
  const auto evolution = hero.HeroEvolution();
  SetHero(*evolution);
  SkinCode = static_cast<std::int32_t>(evolution->HeroSkin()->SkinCode);
  // No skill ids and no town or equipment status are set here, so an ActorSkill made from such a
  // spec has no slots.
  CharacterStatusParameter = StatusParameter::OfHero(hero);
}

CharacterSpec::CharacterSpec(const Models::Enemy& enemy, std::int32_t level, const Ref<SizeHolder>& sizeHolder) {
  SetSharedColumns(*this, enemy);
  CharacterID = static_cast<std::int32_t>(enemy.Id);
  SkinCode = enemy.SkinCode;
  EnemyNo = enemy.EnemyNo;
  Name = enemy.Name;
  Rarity = enemy.Rarity;
  CharacterSize = Battle::CharacterSize{enemy.EnemySize};
  HitboxScale = {enemy.EnemySizeX, enemy.EnemySizeY, enemy.EnemySizeZ};
  // Sizes measured on the model replace those of the row. Without a holder the row's hitbox stays,
  // and the offset and NavMeshSize are left alone.
  if (sizeHolder) {
    HitboxScale = sizeHolder->HitboxSize();
    HitboxOffset = sizeHolder->HitboxOffset();
    NavMeshSize = sizeHolder->NavMeshSize();
  }
  CharacterStatusParameter = StatusParameter::OfEnemy(enemy, level);
  for (const auto row : enemy.AilmentResists())
    AilmentResists.push_back(
        {StatusModifiers::AilmentOfNumber(row->StatusAilmentId), row->MinResistValue, row->ExtendResistValue, row->MaxResistValue});
  // These are ids of enemy skills, which is why ActorSkill passes the actor along when it looks
  // them up. An enemy gets no passive skills here.
  AddIds(CharacterSkills.ActiveSkillIDs, enemy.EnemySkills());
}

}  // namespace Radez::QV::Battle
