#pragma once
#include "game/screens/heroes/screens/HeroScreenBase.h"
#include "game/screens/party/stage/HeroCamera.h"

namespace Radez::QV::UI {

class SmithRoot;

// Where the hero scene begins, behind a tip: asks for the parties, fetches all that the player owns, puts the parties on their stage, and
// leads to the screen that the scene was entered for. Nobody comes back to it.
class HeroPrepareScreenPresenter : public HeroScreenBase {
  FIELDS(HeroPrepareScreenPresenter, (Ref<HeroCamera>, heroCamera), (Ref<SmithRoot>, smithRoot),
         (Ref<Engine::Transform>, smithCharacterRoot))

public:
  Routine OnStartMoveIn(bool isBack) override;
  void OnStartScreen() override;
  Routine OnEndMoveOut(bool isBack) override;
  void OnClickedBackButton() override {}

private:
  Routine WaitForPrepare();
  void OnFinishPrepare();
  Routine CallSmith();
};

}  // namespace Radez::QV::UI
