#include "game/ui/lists/ScrollerCellViewBase.h"

#include "game/foundation/events/App.h"

namespace Radez::QV::UI {

void ScrollerCellViewBase::OnCreated() {
  ListCellView::OnCreated();
  // The cells in sight come in one after the other.
  static constexpr Seconds interval = 0.05s;
  Postman::GlobalBroker()
      .Receive<Events::ScrollerElementsTweenPlay>()
      .Where([this](const auto& message) { return message.CellIdentifier() == CellIdentifier(); })
      .Subscribe([this] { tweenInfo.Play((DataIndex() + 1) * interval); })
      .AddTo(this);
}

vec2 ScrollerCellViewBase::CellSize() const { return cell ? cell->SizeDelta() : Engine::RectTransform::Of(Transform())->SizeDelta(); }

}  // namespace Radez::QV::UI
