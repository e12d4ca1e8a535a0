#pragma once
// A hero or a piece of equipment that is picked up with a long tap and dropped on a slot. The thing in the list lifts a copy, which hangs
// above the finger:
//
//   void HeroDraggableIcon::OnLongTapped(const Engine::PointerEventRef& touch) {
//     OnChangeHeroColumnDragStatus::Get(true).PublishScene();
//     Lift(dragObject, touch, hero->IconInfo())->Init(hero);
//   }
//
// The slot listens to OnDrop of its trigger, and finds the copy in the event's DragTarget.
#include "engine/ui/controls/Button.h"
#include "game/data/Fwd.h"
#include "game/data/Table.h"
#include "game/foundation/QVEvent.h"
#include "game/ui/icons/Icon.h"

namespace Radez::QV::UI {

// All of the scene: the player drags something, or has let go of it.
struct OnChangeHeroColumnDragStatus : QVEvent<OnChangeHeroColumnDragStatus, bool> {
  PARAMETERS(IsDragging)
};
struct OnChangeEquipColumnDragStatus : QVEvent<OnChangeEquipColumnDragStatus, bool, Models::RowPtr<Models::UserEquip>> {
  PARAMETERS(IsDragging, DraggingEquip)
};

// The copy below the finger. It lives until that lets go.
class DragIconObject : public Engine::Component {
  FIELDS(DragIconObject, (Ref<Engine::Button>, button), (Ref<Icons::IconView>, iconView), (float, dragPositionOffset, 50))

public:
  void Follow(const Engine::PointerEventRef& touch, const Ref<SceneObject>& screenRoot, const Icons::IconInfo& iconInfo);

protected:
  // The slots have heard of the drop, and the copy is about to go.
  virtual void OnPointerUp() = 0;

private:
  void UpdatePosition(vec2 screenPosition) const;
  void LetGo(const Engine::PointerEventRef& touch, const Ref<SceneObject>& screenRoot);
};

// Stands in a column of a list. A plain member of its view.
class DraggableIcon {
  FIELDS(DraggableIcon, (Ref<Engine::Button>, button))

public:
  virtual ~DraggableIcon() = default;

  // The copy moves inside that object; without one, nothing can be lifted.
  void Bind(const Ref<SceneObject>& newScreenRoot);
  void Reset() { screenRoot = {}; }

protected:
  virtual void OnLongTapped(const Engine::PointerEventRef& touch) = 0;

  // Puts a copy of the template under the finger that is still down. Meanwhile its place is seen to be empty.
  template <class T>
  Ref<T> Lift(const Ref<T>& original, const Engine::PointerEventRef& touch, const Icons::IconInfo& iconInfo) const {
    const Ref<T> copy = Instantiate(original, Ref<Engine::Transform>(screenRoot->Transform()));
    copy->Follow(touch, screenRoot, iconInfo);
    FadeUntilGone(copy);
    return copy;
  }

private:
  void FadeUntilGone(const Ref<DragIconObject>& copy) const;

  Ref<SceneObject> screenRoot;
  SubscriptionSlot longTaps;
};

}  // namespace Radez::QV::UI
