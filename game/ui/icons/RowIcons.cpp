/*
 * Gathers what an icon needs from a table row and the row it belongs to, then hands it to the
 * matching IconInfo function.
 */
#include "game/ui/icons/RowIcons.h"

#include "game/data/battle/Enemies.h"
#include "game/data/equipment/EquipEvolutions.h"
#include "game/data/equipment/Equips.h"
#include "game/data/heroes/HeroEvolutions.h"
#include "game/data/heroes/Heroes.h"
#include "game/data/quests/Quests.h"

namespace Radez::QV::UI::Icons {

// Picture and present rarity come from the stage; element, job and highest rarity come from the
// hero.
IconInfo IconOf(const Models::HeroEvolution& evolution) {
  const auto hero = evolution.Hero();
  return IconInfo::OutgameHeroIconInfo(evolution.IconAssetBundleName(), hero->ElementType, hero->JobType, evolution.Rarity(),
                                       hero->MaxRarity());
}

// The rank belongs to the quest's entry, not to the enemy.
IconInfo IconOf(const Models::QuestEnemy& questEnemy) {
  const auto enemy = questEnemy.Enemy();
  return IconInfo::EnemyIconInfo(enemy->IconAssetBundleName(), enemy->ElementType, questEnemy.EnemyRank);
}

IconInfo MiniIconOf(const Models::EquipEvolution& evolution) {
  return IconInfo::EquipMiniIconInfo(evolution.IconAssetBundleName(), evolution.Equip()->EquipType, evolution.Rarity());
}

}  // namespace Radez::QV::UI::Icons
