/*
 * Shows parts of the interface on demand, with fixed example content. The methods listed in
 * METHODS are independent of one another; those that take time are coroutines, so frames go on
 * while they wait. Whatever covers the screen or takes the menu away is undone by the same method.
 */
#include "tools/viewer/gallery/Gallery.h"

#include "engine/core/Methods.h"
#include "engine/data/Localization.h"
#include "game/net/WebLinks.h"
#include "game/ui/IndicatorUI.h"
#include "game/ui/WaitingUI.h"
#include "game/ui/menu/GlobalMenuUI.h"
#include "game/ui/popup/CommonPopupPresets.h"
#include "game/ui/popup/PopupManager.h"
#include "game/ui/popup/WebViewPopup.h"
#include "game/ui/toast/Toaster.h"
#include "tools/viewer/gallery/AmountPopup.h"

namespace Radez::QV::UI {

REGISTER(Gallery)
METHODS(Gallery, BuyLanterns, Toast, BeBusy, Wait, SwitchMenu, OpenPage, LackJewels)

using Engine::Localize;

Routine Gallery::BuyLanterns() {
  // At most 20 can be chosen. The count is empty when the popup closes without an answer, and the
  // news then says so.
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
  // Enable and Disable have to name the same use.
  IndicatorUI::Enable(IndicatorUI::UseType::Capture, true);
  co_await Engine::Wait{3s};
  IndicatorUI::Disable(IndicatorUI::UseType::Capture);
}

// When the gallery is the first scene, the menu comes a little later.
Routine Gallery::OpenMenu() {
  // The instance is used right after this, so it has to exist first.
  co_await Engine::Until{[] { return static_cast<bool>(GlobalMenuUI::Instance()); }};
  co_await GlobalMenuUI::Instance()->OpenAll(GlobalMenuUIFadeType::Tween);
}

Routine Gallery::Wait() {
  WaitingUI::Enable(WaitingUI::Category::Every, true);
  co_await Engine::Wait{3s};
  WaitingUI::Disable();
}

Routine Gallery::SwitchMenu() {
  // Relies on the menu being there already, which OpenMenu waits for.
  co_await GlobalMenuUI::Instance()->CloseAll(GlobalMenuUIFadeType::Tween);
  co_await Engine::Wait{1s};
  co_await GlobalMenuUI::Instance()->OpenAll(GlobalMenuUIFadeType::Tween);
}

void Gallery::OpenPage() {
  using namespace Popup;
  // Nothing waits for this popup, and its result is not used.
  Show<WebViewPopup>(CommonPopupInitializeData::WebViewPopup(Networking::WebLinks::Help())).Subscribe();
}

void Gallery::LackJewels() { Popup::CommonPopupPresets::OpenShortageJewelPopup(); }

}  // namespace Radez::QV::UI
