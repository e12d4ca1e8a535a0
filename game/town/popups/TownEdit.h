/*
 * Declares the edit screen, its popup, the cells of its list and the popup of the town's buffs.
 * The presenter opens the edit popup, which passes plots through the scroller controller to the
 * cells; the cells send the player on to the popups for a single plot.
 */
#pragma once
// The list of all plots, with the town's counters and what it grants.
#include "game/app/scenes/ScreenPresenterBase.h"
#include "game/town/popups/TownBuffViews.h"
#include "game/town/popups/TownPopupController.h"
#include "game/ui/TabGroup.h"
#include "game/ui/icons/Icon.h"
#include "game/ui/lists/ScrollerControllerBase.h"
#include "game/ui/popup/PopupBase.h"

namespace Radez::QV::Home {

// It has nothing of its own: it fetches the pictures, and opens the popup.
class TownEditScreenPresenter : public SceneManagements::ScreenPresenterBase {
  FIELDS(TownEditScreenPresenter)

public:
  Routine OnStartMoveIn(bool isBack) override;
  Routine OnEndMoveIn(bool isBack) override;
  void OnStartScreen() override { TownPopupController::OpenEditPopup(); }
  // Empty because going back is left to TownEditPopup, which closes itself and then changes the
  // screen.
  void OnClickedBackButton() override {}
};

// A cell outlives the plot it shows: OnCreated wires the buttons once, while SetData may come
// again with another plot and has to reset whatever the last one left behind.
class TownPlacementCellView : public UI::ScrollerCellViewBase {
  using Text = Ref<Engine::Label>;
  FIELDS(TownPlacementCellView, (Ref<UI::Icons::IconView>, icon), (Text, placementName), (Text, level), (Text, description),
         (Text, needRank), (Text, timeRequired), (Text, buttonText), (Ref<SceneObject>, costRoot), (Text, costValue),
         (Ref<Engine::Button>, selectButton), (Ref<Engine::Button>, detailButton), (Ref<SceneObject>, needRankRoot),
         (Ref<SceneObject>, rankCaution), (Ref<SceneObject>, remainingTimeRoot), (Ref<Engine::Image>, remainingTimeGauge))

public:
  void OnCreated() override;
  void SetData(const TownPlacementPtr& placement);

private:
  void ShowOffer() const;
  // Not const, unlike ShowOffer, because it adds subscriptions to disposable.
  void FollowWork();
  void RefreshRemainingTime(Engine::TimeSpan remaining) const;
  void ShowCost(bool isShown) const;

  // Read by the button handlers and the countdown, so SetData has to set it before either can run.
  TownPlacementPtr townPlacement;
  Subscriptions disposable;  // of the plot that it shows
};

struct TownPlacementScrollerController : UI::ScrollerControllerBase<TownPlacementCellView, TownPlacementPtr> {
  // Hands the present position back to Reload, so the list does not jump to its top when a plot
  // changes.
  void Refresh() { Reload(true, scroller->Position()); }
};

class TownEditPopup : public UI::Popup::PopupOf<TownPopupInitializeData> {
  using Text = Ref<Engine::Label>;
  // The first tab shows all, the others a type of placement each.
  FIELDS(TownEditPopup, (Ref<UI::TabGroup>, tabGroup), (Ref<Engine::Button>, townStatusButton),
         (Ref<Engine::Button>, increaseConstructionCountButton), (TownPlacementScrollerController, scrollerController),
         (Text, nowConstructionCount), (Text, maxConstructionCount), (Text, nowEstablishCount), (Text, maxEstablishCount))

protected:
  void Initialize(const TownPopupInitializeData& data) override;
  void OnClickedBackButton() override;

private:
  void RegisterPlacements(int tab);
  // Writes the counters only; the cells are reloaded through the scroller controller.
  void RefreshView() const;
};

class TownBuffPopup : public UI::Popup::PopupOf<TownPopupInitializeData> {
  // The targets are matched to the tabs by index, so the two have to be kept in the same order.
  FIELDS(TownBuffPopup, (UI::TabViewController, tabViewController), (Ref<UI::TabGroup>, heroParameterTabGroup),
         (std::vector<Protocol::TownBuffTarget>, heroParameterTargets),  // of those tabs
         (Ref<TownBuffView>, townBuffView))

protected:
  void Initialize(const TownPopupInitializeData& data) override;
};

}  // namespace Radez::QV::Home
