#pragma once
#include "game/ui/Present.h"
#include "game/ui/menu/GlobalUIBase.h"

namespace Radez::QV::UI {

class HeaderUI;
class FooterUI;

// The header and the footer, which stay for the whole run. Their buttons wait for the end of the tutorial.
//
//   co_await GlobalMenuUI::Instance()->OpenAll(GlobalMenuUIFadeType::Tween);
class GlobalMenuUI : public Engine::Component {
  FIELDS(GlobalMenuUI, (Ref<HeaderUI>, headerUI), (Ref<FooterUI>, footerUI))

public:
  static const Ref<GlobalMenuUI>& Instance() { return Present<GlobalMenuUI>(); }  // none before it is made

  const Ref<HeaderUI>& Header() const { return headerUI; }
  const Ref<FooterUI>& Footer() const { return footerUI; }

  // One value when both strips have ended their change, or had none to make.
  Observable<Unit> OpenAll(GlobalMenuUIFadeType type) { return SwitchAll(true, true, type); }
  Observable<Unit> CloseAll(GlobalMenuUIFadeType type) { return SwitchAll(false, false, type); }
  Observable<Unit> SwitchAll(bool isOpenHeader, bool isOpenFooter, GlobalMenuUIFadeType type);
  void ChangeInteractable(bool isEnable);

  void OnCreated() override;
};

}  // namespace Radez::QV::UI
