#include "game/ui/lists/ScrollerCellViewBase.h"

#include "game/foundation/events/App.h"

namespace Radez::QV::UI {

void ScrollerCellViewBase::OnCreated() {
  ListCellView::OnCreated();
  Postman::GlobalBroker()
      .Receive<Events::ScrollerElementsTweenPlay>()
      .Where([this](const auto& message) { return message.CellIdentifier() == CellIdentifier(); })
      .Subscribe([this] { ComeIn(); })
      .AddTo(this);
}

void ScrollerCellViewBase::ComeIn() {
  static constexpr Seconds interval = 0.05s;
  comingIn.Clear();
  tweenInfo.Play((DataIndex() + 1) * interval, comingIn);
}

vec2 ScrollerCellViewBase::CellSize() const { return cell ? cell->SizeDelta() : Engine::RectTransform::Of(Transform())->SizeDelta(); }

}  // namespace Radez::QV::UI
