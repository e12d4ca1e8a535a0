/*
 * Turns rows into icons and starts the drag of a hero or a piece of equipment. Initialize stores
 * the row and binds the icon to the screen's root; a long tap then announces the drag to the
 * scene, lifts the drag object with the same icon and gives it the row to carry.
 */
#include "game/screens/heroes/lists/DragIcons.h"

#include "game/data/equipment/EquipEvolutions.h"
#include "game/data/equipment/Equips.h"
#include "game/data/equipment/UserEquips.h"
#include "game/data/heroes/HeroEvolutions.h"
#include "game/data/heroes/Heroes.h"
#include "game/data/heroes/UserHeroes.h"

namespace Radez::QV::UI {

REGISTER(HeroDragObject)
REGISTER(EquipDragObject)

Icons::IconInfo IconOf(const Models::UserHero& hero) {
  // Picture and rarity are those of the player's own hero, while element, job and highest rarity
  // belong to his kind.
  const auto kind = hero.Hero();
  return Icons::IconInfo::OutgameHeroIconInfo(hero.IconAssetBundleName(), kind->ElementType, kind->JobType, hero.Rarity(),
                                              kind->MaxRarity());
}

Icons::IconInfo IconOf(const Models::EquipEvolution& stage) {
  const auto kind = stage.Equip();
  return Icons::IconInfo::EquipIconInfo(stage.IconAssetBundleName(), kind->EquipType, stage.Rarity(), kind->MaxRarity());
}

// Owned equipment looks like the evolution stage it has reached, so both overloads draw the same
// icon for it.
Icons::IconInfo IconOf(const Models::UserEquip& equip) { return IconOf(*equip.EquipEvolution()); }

void HeroDraggableIcon::Initialize(Models::RowPtr<Models::UserHero> shown, const Ref<SceneObject>& screenRoot) {
  hero = std::move(shown);
  Bind(screenRoot);
}

void HeroDraggableIcon::OnLongTapped(const Engine::PointerEventRef& touch) {
  OnChangeHeroColumnDragStatus::Get(true).PublishScene();
  Lift(dragObject, touch, IconOf(*hero))->Carry(hero);
}

void EquipDraggableIcon::Initialize(Models::RowPtr<Models::UserEquip> shown, const Ref<SceneObject>& screenRoot) {
  equip = std::move(shown);
  Bind(screenRoot);
}

void EquipDraggableIcon::OnLongTapped(const Engine::PointerEventRef& touch) {
  // This event also names the piece, which the one for heroes does not.
  OnChangeEquipColumnDragStatus::Get(true, equip).PublishScene();
  Lift(dragObject, touch, IconOf(*equip))->Carry(equip);
}

}  // namespace Radez::QV::UI
