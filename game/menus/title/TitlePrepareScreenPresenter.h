#pragma once
#include "engine/ui/Graphic.h"
#include "game/app/scenes/ScreenPresenterBase.h"
#include "game/menus/title/BootBackground.h"

namespace Radez::QV::UI {

// Where every run of the game begins: frees what the last run of play left in memory, then opens the title, or the opening for a player who
// has not seen it.
class TitlePrepareScreenPresenter : public SceneManagements::ScreenPresenterBase {
  FIELDS(TitlePrepareScreenPresenter, (Ref<BootBackground>, bootBackground), (Ref<Engine::Image>, background),
         (Ref<Engine::Image>, curtain), (Colour, openingLight))

public:
  Routine OnStartScene() override;
  Routine OnStartMoveIn(bool isBack) override;
  void OnStartScreen() override;

private:
  void ClearMemoryCaches();
};

}  // namespace Radez::QV::UI
