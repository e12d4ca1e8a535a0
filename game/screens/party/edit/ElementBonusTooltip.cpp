/*
 * Fills and shows a short tooltip about an element. Play sets its colour, sprite and texts and
 * starts Appear, whose handle is kept in `playing`; that same handle makes a second Play return
 * early and tells Close whether there is anything to end.
 */
#include "game/screens/party/edit/ElementBonusTooltip.h"

#include "engine/data/Localization.h"
#include "game/data/heroes/Heroes.h"
#include "game/screens/party/stage/ElementEffectPackage.h"
#include "game/ui/icons/SpritePackages.h"

namespace Radez::QV::UI {

REGISTER(ElementBonusTooltip)

std::string ElementBonusTooltip::GetTypeText(std::uint8_t elementType) {
  const std::string word = Models::Heroes::ElementName(elementType);
  // An element type for which the heroes' table yields an empty name gets the localized word for
  // none.
  return word.empty() ? Engine::Localize("Words/Element_None") : word;
}

void ElementBonusTooltip::Play(std::uint8_t elementType, const std::string& text) {
  if (!playing.IsEmpty()) return;
  title->SetColor(ElementEffectPackage::Instance()->TextColourOf(elementType));
  background->SetSprite(SpritePackageManager::Instance().FindSprite(SpritePackageHash::ElementBonusTooltips, elementType));
  title->SetText(Engine::Localize("Words/ElementBonusTooltipTitle", GetTypeText(elementType)));
  description->SetText(text);
  Appear().AddTo(playing);
}

Routine ElementBonusTooltip::Appear() {
  co_await tweenGroup->PlayInwardTweens();
  co_await Engine::Wait{duration};
  co_await tweenGroup->PlayInwardTweens(true);
}

void ElementBonusTooltip::Close() {
  if (playing.IsEmpty()) return;
  // The routine is dropped before the tweens are forced to their end, so that it cannot start
  // another one afterwards.
  playing.Clear();
  tweenGroup->ForceCompleteInwardTweens(true);
}

}  // namespace Radez::QV::UI
