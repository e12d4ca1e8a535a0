/*
 * Shows for each of five elements how many of the given values match it, greying those without a
 * match.
 */
#include "game/screens/quests/ElementCounter.h"

#include "engine/data/Localization.h"
#include "game/ui/icons/SpritePackages.h"

namespace Radez::QV::UI {

void ElementCounter::Refresh(std::span<const std::uint8_t> elements) const {
  int element = 0;
  for (const IconData& entry : {redElement, blueElement, greenElement, yellowElement, purpleElement}) {
    // Counted up before the skip, so a missing icon does not shift the elements after it. The
    // values {1, 1, 3} give red 2 and green 1.
    ++element;
    if (!entry.Icon || !entry.Count) continue;
    const auto count = std::ranges::count(elements, element);
    entry.Icon->SetSprite(SpritePackageManager::Instance().FindSprite(SpritePackageHash::MarkElements, element));
    entry.Icon->SetColor(count > 0 ? Colour::White : Colour::Grey);
    entry.Count->SetText(count > 0 ? Engine::Localize("Words/Multiply_WithValue", count) : "");
  }
}

}  // namespace Radez::QV::UI
