#pragma once
#include "engine/ui/controls/Button.h"
#include "game/app/scenes/ScreenPresenterBase.h"
#include "game/town/Fwd.h"

namespace Radez::QV::Screens {

struct CompleteConstructionScreenArgument : IScreenArgument {
  CompleteConstructionScreenArgument(Home::TownPlacementPtr placement, std::string returnScreenName)
      : TownPlacement(std::move(placement)), ReturnScreenName(std::move(returnScreenName)) {}
  Home::TownPlacementPtr TownPlacement;  // with its new record, and still in its old looks
  std::string ReturnScreenName;
};

}  // namespace Radez::QV::Screens

namespace Radez::QV::UI {

// A building is finished: the camera swings to it, it takes its new shape, and the player is told. Toasts and links wait meanwhile.
class CompleteConstructionScreenPresenter : public SceneManagements::ScreenPresenterBase {
  FIELDS(CompleteConstructionScreenPresenter, (Ref<Engine::Button>, skipButton))

public:
  void SetupScreen(bool isBack, const ScreenArgument& argument) override;
  Routine OnStartMoveIn(bool isBack) override;
  void OnStartScreen() override { WaitForReplace().AddTo(Disposable()); }
  void OnClickedBackButton() override {}

private:
  Routine WaitForReplace();
  Observable<Unit> Tell() const;

  Home::TownPlacementPtr placement;
  std::string returnScreenName;
};

}  // namespace Radez::QV::UI
