#pragma once
#include "game/app/scenes/ScreenPresenterBase.h"
#include "game/screens/gacha/lobby/Previews.h"

namespace Radez::QV::UI {

// Behind the waiting sign: brings the gachas up to date, and loads all that the lobby will show.
class GachaPrepareScreenPresenter : public SceneManagements::ScreenPresenterBase {
  FIELDS(GachaPrepareScreenPresenter, (Ref<GachaSceneModel>, model), (Ref<GachaHeroListAlignController>, gachaListAlignController),
         (Ref<GachaEquipListAlignController>, gachaEquipListALignController))

public:
  Routine OnStartMoveIn(bool isBack) override;
  void OnStartScreen() override;
  Routine OnStartMoveOut(bool isBack) override;
  void OnClickedBackButton() override {}

private:
  Routine WaitForPrepare();
  void OnFinishPrepare();
  std::vector<std::string> Bundles() const;
};

}  // namespace Radez::QV::UI
