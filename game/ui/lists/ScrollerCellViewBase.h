#pragma once
#include "engine/ui/RectTransform.h"
#include "engine/ui/controls/ListView.h"
#include "game/foundation/tweening/Tweening.h"

namespace Radez::QV::UI {

// What shows one item of a list. It is used again for another item when it has left the screen, so whatever it subscribes for one item
// stands in a slot that the next one replaces.
class ScrollerCellViewBase : public Engine::ListCellView {
  FIELDS(ScrollerCellViewBase, (Ref<Engine::RectTransform>, cell), (Tweening::CellViewTweenInfo, tweenInfo))

public:
  void OnCreated() override;
  void ComeIn();  // the cells in sight, one after the other

  // Of the template: what the list reckons with.
  float CellWidth() const { return CellSize().x; }
  float CellHeight() const { return CellSize().y; }

private:
  vec2 CellSize() const;

  Subscriptions comingIn;
};

}  // namespace Radez::QV::UI
