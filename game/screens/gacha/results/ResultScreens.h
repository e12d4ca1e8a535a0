/*
 * Presents the outcome of a draw on two screens: one for the whole draw, with a list view, a
 * single view and a cost area for the next draw, and one for a single reward on its spec card.
 * Both override the setup and move hooks of the same base, and SetupScreen is where their argument
 * comes in. The first keeps the draw, the second one reward.
 */
#pragma once
#include "game/app/scenes/ScreenPresenterBase.h"
#include "game/screens/gacha/GachaSceneArguments.h"
#include "game/screens/gacha/results/GachaResultListView.h"
#include "game/screens/gacha/widgets/CostButtons.h"

namespace Radez::QV::UI {

// Opens under the white that the animation has ended in. When all rewards have been presented, the player may draw again or leave.
class GachaResultScreenPresenter : public SceneManagements::ScreenPresenterBase {
  FIELDS(GachaResultScreenPresenter, (Ref<Engine::Image>, whiteSheet), (Ref<Engine::Button>, backButton),
         (Ref<Engine::Label>, backButtonText), (Ref<Engine::Button>, growupButton), (Ref<Engine::Label>, growupButtonText),
         (Ref<SceneObject>, buttonsRoot), (Ref<GachaResultListView>, listView), (Ref<GachaResultSingleView>, singleView),
         (Ref<CostArea>, costArea), (Ref<Engine::Button>, skip), (Seconds, whiteInDelay), (Seconds, whiteInDuration, 0.2),
         (Engine::Ease, whiteInEase, Engine::Ease::Linear))

public:
  void SetupScreen(bool isBack, const ScreenArgument& argument) override;
  Routine OnStartMoveIn(bool isBack) override;
  void OnStartScreen() override;
  void OnClickedBackButton() override;

private:
  // Without a draw this is false rather than a null access, but a draw must carry a plan. A
  // LotAmount of 1 gives false, 10 gives true.
  bool IsMultiGacha() const { return draw && draw->GachaPlan->LotAmount > 1; }
  bool IsHeroGacha() const;
  Routine WhiteIn();
  Routine PresentRewards();
  void OnEnableTransition();
  void OfferAnotherDraw();
  void ShowCosts(const GachaCostBundles& costs) const;
  void GoToGrowth() const;

  // Const, because the screen only reads what the animation scene was given.
  std::shared_ptr<const SceneManagements::GachaAnimationSceneArgument> draw;  // or none
  bool isTweenPlayed = false;
  bool isEnableTransition = false;
};

// One reward of several, with its model.
class GachaResultDetailScreenPresenter : public SceneManagements::ScreenPresenterBase {
  FIELDS(GachaResultDetailScreenPresenter, (Ref<Engine::Button>, backButton), (Ref<GachaResultSpecView>, specView))

public:
  void SetupScreen(bool isBack, const ScreenArgument& argument) override;
  Routine OnEndMoveIn(bool isBack) override;
  Routine OnStartMoveOut(bool isBack) override;
  // Empty, so a back press that arrives here changes nothing.
  void OnClickedBackButton() override {}

private:
  GachaRewardPtr reward;
};

}  // namespace Radez::QV::UI
