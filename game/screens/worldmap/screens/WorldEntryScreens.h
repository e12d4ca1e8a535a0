#pragma once
// What the player passes on his way onto the map.
#include "game/app/scenes/ScreenPresenterBase.h"
#include "game/screens/worldmap/UnlockQuestInfo.h"

namespace Radez::QV::UI {

// Builds the map behind the waiting overlay, and goes on to the screen that the scene was entered for.
class WorldPrepareScreenPresenter : public SceneManagements::ScreenPresenterBase {
  FIELDS(WorldPrepareScreenPresenter)

public:
  Routine OnStartMoveIn(bool isBack) override;
  void OnStartScreen() override { Prepare().AddTo(Disposable()); }
  void OnClickedBackButton() override {}

private:
  Routine Prepare();
  Routine BuildWorld(Protocol::QuestsInitResponse response);
  Routine GiveUp();
};

// The map alone.
class WorldScreenPresenter : public SceneManagements::ScreenPresenterBase {
  FIELDS(WorldScreenPresenter)

public:
  Routine OnStartMoveIn(bool isBack) override;
};

// After a clear: the map moves to the area or the place that has opened. Nothing interrupts it.
class QuestUnlockPresenter : public SceneManagements::ScreenPresenterBase {
  FIELDS(QuestUnlockPresenter, (Seconds, locationCameraMoveDuration, 1))

public:
  void SetupScreen(bool isBack, const ScreenArgument& argument) override;
  Routine OnStartMoveIn(bool isBack) override;
  void OnStartScreen() override;
  void OnClickedBackButton() override {}

private:
  Routine WaitForUnlockArea();
  Routine WaitForUnlockLocation();

  std::optional<UnlockQuestInfo> unlockQuestInfo;
};

}  // namespace Radez::QV::UI
