#pragma once
#include "game/app/scenes/ScreenPresenterBase.h"
#include "game/screens/quests/QuestCells.h"

namespace Radez::QV::UI {

// How every list and the preparation begin: the map goes dark behind them, the header comes and the footer goes.
Observable<Unit> CoverWorldMap();

// The quests of the place where the hero stands.
class QuestSelectScreenPresenter : public SceneManagements::ScreenPresenterBase {
  FIELDS(QuestSelectScreenPresenter, (Ref<Engine::Label>, locationName), (QuestScrollerController, scrollerController),
         (Ref<Engine::Button>, backButton))

public:
  Routine OnStartMoveIn(bool isBack) override;
  void OnStartScreen() override;
  Routine OnStartMoveOut(bool isBack) override;
  void OnClickedBackButton() override;

private:
  void RegisterQuests();
};

}  // namespace Radez::QV::UI
