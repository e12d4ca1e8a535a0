#include "game/ui/gallery/Gallery.h"

#include "engine/core/Methods.h"
#include "engine/data/Localization.h"
#include "game/ui/gallery/AmountPopup.h"
#include "game/ui/popup/PopupManager.h"

namespace Radez::QV::UI {

REGISTER(Gallery)
METHODS(Gallery, BuyLanterns)

using Engine::Localize;

Routine Gallery::BuyLanterns() {
  const std::optional<int> count = co_await Popup::Show<Popup::AmountPopup>({Localize("Gallery/HowMany"), 20});
  news->SetText(count ? Localize("Gallery/Bought", *count) : Localize("Gallery/Nothing"));
}

}  // namespace Radez::QV::UI
