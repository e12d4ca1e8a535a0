#pragma once
#include "engine/ui/controls/Button.h"
#include "game/app/scenes/ScreenPresenterBase.h"
#include "game/screens/party/stage/PartyListAlignController.h"

namespace Radez::QV::UI {

// A screen in front of the parties' stage.
class HeroScreenBase : public SceneManagements::ScreenPresenterBase {
protected:
  using Button = Ref<Engine::Button>;
  using Text = Ref<Engine::Label>;
  FIELDS(HeroScreenBase, (Ref<PartyListAlignController>, partyListController))
};

}  // namespace Radez::QV::UI
