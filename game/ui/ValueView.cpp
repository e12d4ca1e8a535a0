/*
 * Fills two labels and an icon from prepared data; with type None the icon's object is switched
 * off and its sprite left alone.
 */
#include "game/ui/ValueView.h"

#include "game/ui/icons/SpritePackages.h"

namespace Radez::QV::UI {

REGISTER(ValueView)

void ValueView::Refresh(const ViewData& data) {
  const bool hasIcon = data.Type != ValueType::None;
  icon->Host()->SetActive(hasIcon);
  if (hasIcon)
    icon->SetSprite(SpritePackageManager::Instance().FindSprite(SpritePackageHash::ResourceParameterIcons, static_cast<int>(data.Type)));
  title->SetText(data.Title);
  value->SetText(data.Value);
}

}  // namespace Radez::QV::UI
