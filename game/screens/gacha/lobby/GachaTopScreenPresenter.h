#pragma once
#include "game/app/scenes/ScreenPresenterBase.h"
#include "game/screens/gacha/lobby/Previews.h"
#include "game/screens/gacha/lobby/TopWidgets.h"
#include "game/screens/gacha/widgets/CostButtons.h"
#include "game/screens/gacha/widgets/PreviewSpecView.h"
#include "game/ui/lists/ScrollGestureHandler.h"

namespace Radez::QV::UI {

// The lobby. All in it follows the banner that has come to rest: who poses, the panel, the currencies.
class GachaTopScreenPresenter : public SceneManagements::ScreenPresenterBase {
  using ButtonRef = Ref<Engine::Button>;
  FIELDS(GachaTopScreenPresenter, (ButtonRef, backButton), (Ref<TabGroup>, gachaTypeTabGroup), (ButtonRef, gachaTypeTab1),
         (ButtonRef, gachaTypeTab2), (Ref<Engine::Transform>, addonRoot), (ButtonRef, changeButton), (ButtonRef, scenarioButton),
         (Ref<Engine::Image>, changeButtonBG), (Ref<SceneObject>, changeButtonEvolve), (Ref<SceneObject>, changeButtonNext),
         (Ref<SceneObject>, rarityLotCaution), (Ref<SceneObject>, pop), (Ref<PointerScrollHandler>, handler),
         (Ref<GachaHeroListAlignController>, heroListAlignController), (Ref<GachaEquipListAlignController>, equipAlignController),
         (Ref<PreviewSpecView>, specView), (ButtonRef, itemPurchaseButton), (Ref<GachaSceneModel>, model),
         (GachaTopScrollerController, topScrollerController), (Ref<GachaTopCamera>, gachaTopCamera), (Seconds, modelPreviewDuration, 5),
         (Ref<CostArea>, costArea))

public:
  Routine OnStartMoveIn(bool isBack) override;
  Routine OnEndMoveIn(bool isBack) override;
  Routine OnStartMoveOut(bool isBack) override;
  Routine OnEndMoveOut(bool isBack) override;
  void OnClickedBackButton() override;

private:
  void BindKindTabs();
  void BindControls();
  void OpenWhereAsked();

  // --- The gacha ---
  void RefreshTabs();
  void AdjustToGacha(const GachaPtr& gacha);
  void MoveTopScroller(const Models::Gacha& gacha) const;
  Routine MoveToGacha(GachaPtr gacha);
  void AddTopUI(const GachaPtr& gacha);
  void RefreshCostButtons(std::optional<int> tab) const;

  // --- Who poses ---
  void NextModel();
  void RefreshSpecView() const;
  void ShowSpec(const GachaHeroListAlignData& data) const;
  void ShowSpec(const GachaEquipListAlignData& data) const;
  void RestartPreviewClock();
  Seconds PreviewDuration() const;
  Routine OfferScenario();
  // With the row of the selected kind, unless that is empty.
  template <class Action>
  void WithRow(Action action) const;

  bool isNeedInitRequest = false;
  GachaPtr lastSnappedGacha;
  Ref<SceneObject> addon;
  SubscriptionSlot addonLoad, previewClock;
};

}  // namespace Radez::QV::UI
