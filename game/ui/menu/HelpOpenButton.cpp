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
  PopupManager::Instance()
      .OpenPopup<WebViewPopup>(CommonPopupInitializeData::WebViewPopup(Networking::WebLinks::Help() + "#" + helpPageName))
      .Subscribe();
}

}  // namespace Radez::QV::UI
