#include "game/ui/menu/GlobalMenuUI.h"

#include "game/data/account/Users.h"
#include "game/foundation/events/App.h"
#include "game/ui/menu/FooterUI.h"
#include "game/ui/menu/HeaderUI.h"

namespace Radez::QV::UI {

REGISTER(GlobalMenuUI)

namespace {

// As the scene wants them, before its first screen moves in.

}  // namespace

void GlobalMenuUI::OnCreated() {
  Present<GlobalMenuUI>() = this;
  headerUI->Initialize();
  footerUI->Initialize();
  const bool isTutorialCompleted = Models::Users::IsTutorialCompleted();
  ChangeInteractable(isTutorialCompleted);
  if (!isTutorialCompleted)
    Postman::GlobalBroker().Receive<Events::CompletedTutorialEvent>().First().Subscribe([this] { ChangeInteractable(true); }).AddTo(this);
}

Observable<Unit> GlobalMenuUI::SwitchAll(bool isOpenHeader, bool isOpenFooter, GlobalMenuUIFadeType type) {
  return WhenAll(isOpenHeader ? headerUI->Open(type) : headerUI->Close(type), isOpenFooter ? footerUI->Open(type) : footerUI->Close(type));
}

void GlobalMenuUI::ChangeInteractable(bool isEnable) {
  headerUI->ChangeInteractable(isEnable);
  footerUI->ChangeInteractable(isEnable);
}

}  // namespace Radez::QV::UI
