/*
 * Tries out popups, toasts and the busy indicator from a single component. Of the three actions
 * only the purchase reports its outcome in the news label.
 */
#include "game/ui/gallery/Gallery.h"

#include "engine/core/Methods.h"
#include "engine/data/Localization.h"
#include "game/ui/IndicatorUI.h"
#include "game/ui/gallery/AmountPopup.h"
#include "game/ui/popup/PopupManager.h"
#include "game/ui/toast/Toaster.h"

namespace Radez::QV::UI {

REGISTER(Gallery)
METHODS(Gallery, BuyLanterns, Toast, BeBusy)

using Engine::Localize;

Routine Gallery::BuyLanterns() {
  // The routine rests here until the popup answers. An empty result means that nothing was bought,
  // whereas a 0 would still count as a number.
  const std::optional<int> count = co_await Popup::Show<Popup::AmountPopup>({Localize("Gallery/HowMany"), 20});
  news->SetText(count ? Localize("Gallery/Bought", *count) : Localize("Gallery/Nothing"));
}

void Gallery::Toast() {
  using namespace QV::Toast;
  Toaster::RegisterSystemToastMessage(Localize("Gallery/Toast1"));
  Toaster::RegisterSystemToastMessage(Localize("Gallery/Toast2"), MessageType::Warning);
  Toaster::RegisterInstantTalk(TalkerType::Heroine01, IconType::Joy, Localize("Gallery/Talker"), Localize("Gallery/Talk"));
}

Routine Gallery::BeBusy() {
  IndicatorUI::Enable(IndicatorUI::UseType::Capture, true);
  co_await Engine::Wait{3s};
  IndicatorUI::Disable(IndicatorUI::UseType::Capture);
}

}  // namespace Radez::QV::UI
