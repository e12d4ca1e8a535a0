/*
 * Carries a row from an icon in a list to the place where it is dropped. The draggable icon keeps
 * the row it shows and passes it to its drag object on a long tap, and the drag object offers it
 * to the slot. The scene hears of both ends through the drag status events: true from the icon,
 * false from the drag object at pointer up.
 */
#pragma once
// Heroes and equipment on their way from a list to a slot. The slot asks the event's DragTarget for its HeroDragObject or EquipDragObject.
#include "game/ui/icons/DraggableIcon.h"

namespace Radez::QV::UI {

Icons::IconInfo IconOf(const Models::UserHero& hero);
Icons::IconInfo IconOf(const Models::UserEquip& equip);
// For a stage by itself, without a piece that the player owns.
Icons::IconInfo IconOf(const Models::EquipEvolution& stage);

class HeroDragObject : public DragIconObject {
  FIELDS(HeroDragObject)

public:
  const Models::RowPtr<Models::UserHero>& UserHero() const { return hero; }
  // Replaces the row of the drag before. It is not cleared at pointer up, so it can still be read
  // when the drop is handled.
  void Carry(Models::RowPtr<Models::UserHero> carried) { hero = std::move(carried); }

protected:
  void OnPointerUp() override { OnChangeHeroColumnDragStatus::Get(false).PublishScene(); }

private:
  Models::RowPtr<Models::UserHero> hero;
};

class EquipDragObject : public DragIconObject {
  FIELDS(EquipDragObject)

public:
  const Models::RowPtr<Models::UserEquip>& UserEquip() const { return equip; }
  void Carry(Models::RowPtr<Models::UserEquip> carried) { equip = std::move(carried); }

protected:
  // The end of a drag names no piece, hence the null.
  void OnPointerUp() override { OnChangeEquipColumnDragStatus::Get(false, nullptr).PublishScene(); }

private:
  Models::RowPtr<Models::UserEquip> equip;
};

class HeroDraggableIcon : public DraggableIcon {
  FIELDS(HeroDraggableIcon, (Ref<HeroDragObject>, dragObject))

public:
  // Has to come before a long tap, which reads the stored hero for its icon. A view that is given
  // another hero calls it again.
  void Initialize(Models::RowPtr<Models::UserHero> shown, const Ref<SceneObject>& screenRoot);

protected:
  void OnLongTapped(const Engine::PointerEventRef& touch) override;

private:
  Models::RowPtr<Models::UserHero> hero;
};

class EquipDraggableIcon : public DraggableIcon {
  FIELDS(EquipDraggableIcon, (Ref<EquipDragObject>, dragObject))

public:
  void Initialize(Models::RowPtr<Models::UserEquip> shown, const Ref<SceneObject>& screenRoot);

protected:
  void OnLongTapped(const Engine::PointerEventRef& touch) override;

private:
  Models::RowPtr<Models::UserEquip> equip;
};

}  // namespace Radez::QV::UI
