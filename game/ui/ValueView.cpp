#include "game/ui/ValueView.h"

namespace Radez::QV::UI {

REGISTER(ValueView)

void ValueView::Refresh(const ViewData& data) {
  const bool hasIcon = data.Type != ValueType::None;
  icon->Host()->SetActive(hasIcon);
  if (hasIcon && walletSpritePackage) icon->SetSprite(walletSpritePackage->Find(static_cast<int>(data.Type)));
  title->SetText(data.Title);
  value->SetText(data.Value);
}

}  // namespace Radez::QV::UI
