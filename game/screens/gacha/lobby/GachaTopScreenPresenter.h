#pragma once
#include "game/app/scenes/ScreenPresenterBase.h"
#include "game/screens/gacha/lobby/PreviewStage.h"
#include "game/screens/gacha/lobby/TopPanels.h"
#include "game/screens/gacha/lobby/TopWidgets.h"
#include "game/screens/gacha/widgets/CostButtons.h"
#include "game/ui/lists/ScrollGestureHandler.h"

namespace Radez::QV::UI {

// The lobby. All in it follows the banner that has come to rest: who poses, the panel, the currencies.
class GachaTopScreenPresenter : public SceneManagements::ScreenPresenterBase {
  using ButtonRef = Ref<Engine::Button>;
  FIELDS(GachaTopScreenPresenter, (ButtonRef, backButton), (Ref<TabGroup>, gachaTypeTabGroup), (ButtonRef, gachaTypeTab1),
         (ButtonRef, gachaTypeTab2), (ButtonRef, itemPurchaseButton), (Ref<PointerScrollHandler>, handler), (Ref<GachaSceneModel>, model),
         (GachaTopScrollerController, topScrollerController), (GachaPreviewStage, previewStage), (TopUIRoot, topUIRoot),
         (Ref<CostArea>, costArea))

public:
  Routine OnStartMoveIn(bool isBack) override;
  Routine OnEndMoveIn(bool isBack) override;
  Routine OnStartMoveOut(bool isBack) override;
  Routine OnEndMoveOut(bool isBack) override;
  void OnClickedBackButton() override;

private:
  void BindKindTabs();
  void BindBanners();
  void BindCosts();
  void OpenWhereAsked();

  void RefreshTabs();
  void AdjustToGacha(const GachaPtr& gacha);
  void MoveTopScroller(const Models::Gacha& gacha) const;
  void RefreshCostButtons(std::optional<int> tab) const;

  bool isNeedInitRequest = false;
  GachaPtr chosenGacha;
};

}  // namespace Radez::QV::UI
