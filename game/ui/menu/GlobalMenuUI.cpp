/*
 * Sets up the header and footer strips once and then drives them as a pair. Creation publishes the
 * menu, initializes both strips and only then follows the tutorial state, so the first value
 * reaches strips that are ready. Opening and closing hand back a joined stream of both strips.
 */
#include "game/ui/menu/GlobalMenuUI.h"

#include "game/data/account/Users.h"
#include "game/foundation/events/App.h"
#include "game/ui/menu/FooterUI.h"
#include "game/ui/menu/HeaderUI.h"

namespace Radez::QV::UI {

REGISTER(GlobalMenuUI)

void GlobalMenuUI::OnCreated() {
  Present<GlobalMenuUI>() = this;
  headerUI->Initialize();
  footerUI->Initialize();
  Broker& broker = Postman::GlobalBroker();
  const Observable<bool> completed = broker.Receive<Events::CompletedTutorialEvent>().Select([] { return true; });
  // Who gives up his account begins with the tutorial again.
  const Observable<bool> begunAnew =
      broker.Receive<Events::UsersReloaded>().Where([] { return !Models::Users::IsLogin(); }).Select([] { return false; });
  // The present state comes first and sets the buttons at once. DistinctUntilChanged drops
  // repeats, so a second reload while logged out changes nothing.
  Engine::Return(Models::Users::IsTutorialCompleted())
      .Then(Merge(completed, begunAnew))
      .DistinctUntilChanged()
      .Subscribe([this](bool isFree) { ChangeInteractable(isFree); })
      .AddTo(this);
}

Observable<Unit> GlobalMenuUI::SwitchAll(bool isOpenHeader, bool isOpenFooter, GlobalMenuUIFadeType type) {
  return WhenAll(isOpenHeader ? headerUI->Open(type) : headerUI->Close(type), isOpenFooter ? footerUI->Open(type) : footerUI->Close(type));
}

void GlobalMenuUI::ChangeInteractable(bool isEnable) {
  headerUI->ChangeInteractable(isEnable);
  footerUI->ChangeInteractable(isEnable);
}

}  // namespace Radez::QV::UI
