/*
 * Opens a web view on the help address with the page name as its fragment; the name is read at the
 * press, so one set later still counts.
 */
#include "game/ui/menu/HelpOpenButton.h"

#include "game/net/WebLinks.h"
#include "game/ui/popup/PopupManager.h"
#include "game/ui/popup/WebViewPopup.h"

namespace Radez::QV::UI {

REGISTER(HelpOpenButton)

void HelpOpenButton::OnCreated() {
  GetComponent<Engine::Button>()->OnClick().Subscribe([this] { OpenPopup(); }).AddTo(this);
}

void HelpOpenButton::OpenPopup() const {
  using namespace Popup;
  Popup::WebViewPopup::Open(Networking::WebLinks::Help() + "#" + helpPageName);
}

}  // namespace Radez::QV::UI
