#pragma once
#include "game/app/scenes/SceneArguments.h"
#include "game/app/scenes/ScreenPresenterBase.h"
#include "game/battle/display/Fwd.h"

namespace Radez::QV::UI {

// Where every visit to the arena begins, behind the waiting sign: greets the server, calls the keeper and the audience, and leads back
// into the room after a battle, to the party for an invitation, or to the top.
class ArenaPrepareScreenPresenter : public SceneManagements::ScreenPresenterBase {
  FIELDS(ArenaPrepareScreenPresenter, (Ref<Engine::Transform>, informationRoot))  // where the keeper stands

public:
  void SetupScreen(bool isBack, const ScreenArgument& screenArgument) override;
  Routine OnStartScene() override;
  void OnStartScreen() override;
  Routine OnEndMoveOut(bool isBack) override;
  void OnClickedBackButton() override {}

private:
  Routine Prepare();
  std::vector<std::string> AssetBundleNames() const;
  void OnFinishedPrepare();

  Mannequin::MannequinCharacterPtr mannequinCharacter;
  std::shared_ptr<SceneManagements::ArenaSceneArgument> argument;
};

}  // namespace Radez::QV::UI
