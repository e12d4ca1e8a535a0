#pragma once
#include "engine/ui/Button.h"
#include "game/app/scenes/ScreenPresenterBase.h"
#include "game/screens/party/stage/PartyListAlignController.h"

namespace Radez::QV::UI {

// A screen in front of the parties' stage.
class HeroScreenBase : public SceneManagements::ScreenPresenterBase {
protected:
  using Button = Ref<Engine::Button>;
  using Text = Ref<Engine::Label>;
  FIELDS(HeroScreenBase, (Ref<PartyListAlignController>, partyListController))

  // Until the screen is left, a click does this.
  template <class Action>
  void WhenClicked(const Button& button, Action action) {
    button->OnClick().Subscribe(std::move(action)).AddTo(Disposable());
  }
};

}  // namespace Radez::QV::UI
