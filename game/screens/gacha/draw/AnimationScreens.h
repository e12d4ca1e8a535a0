#pragma once
// From the server's answer to the results: all is loaded, the animation plays, the screen turns white.
#include "engine/ui/Graphic.h"
#include "engine/ui/controls/Button.h"
#include "game/app/scenes/ScreenPresenterBase.h"
#include "game/screens/gacha/draw/AnimationControllers.h"

namespace Radez::QV::UI {

class GachaResultEffectManager;

class GachaEffectPrepareScreenPresenter : public SceneManagements::ScreenPresenterBase {
  FIELDS(GachaEffectPrepareScreenPresenter, (Ref<GachaResultEffectManager>, effectManager))

public:
  void SetupScreen(bool isBack, const ScreenArgument& argument) override;
  Routine OnStartMoveIn(bool isBack) override;
  Routine OnEndMoveIn(bool isBack) override;
  void OnStartScreen() override;
  Routine OnEndMoveOut(bool isBack) override;
  void OnClickedBackButton() override {}
};

// The draw is paid for: when there is no animation to play, the results come at once.
class GachaAnimationScreenBase : public SceneManagements::ScreenPresenterBase {
  FIELDS(GachaAnimationScreenBase, (Ref<Engine::Button>, skip), (Ref<Engine::Image>, whiteSheet),
         (Seconds, whiteOutTransitionDuration, 0.5), (Seconds, whiteOutDuration, 2))

public:
  void SetupScreen(bool isBack, const ScreenArgument& argument) override;
  Routine OnStartMoveIn(bool isBack) override;
  void OnStartScreen() override;
  void OnClickedBackButton() override {}

protected:
  virtual GachaAnimationController& Controller() const = 0;
  virtual void StartAnimation() = 0;
  virtual void ClearStage() = 0;  // under the white
  void SkipEnabled();

private:
  Routine ToResult();

  bool hasAnimation = false;
  SubscriptionSlot skipClick;
};

// Before the smash, time stands still until the player taps.
class GachaAnimationScreenPresenter : public GachaAnimationScreenBase {
  using Root = Ref<SceneObject>;
  FIELDS(GachaAnimationScreenPresenter, (Root, animationCameraRoot), (Root, appealCameraRoot), (Ref<Engine::Button>, tap),
         (Root, animationRoot), (Root, uiEffectRoot), (Ref<HeroGachaNormalAnimationController>, controller))

private:
  GachaAnimationController& Controller() const override { return *controller; }
  void StartAnimation() override;
  void ClearStage() override;
  Routine TapReceiveStart();

  SubscriptionSlot tapWait;
};

class EquipGachaAnimationScreenPresenter : public GachaAnimationScreenBase {
  FIELDS(EquipGachaAnimationScreenPresenter, (Ref<EquipGachaAnimationController>, equipGachaAnimationController))

private:
  GachaAnimationController& Controller() const override { return *equipGachaAnimationController; }
  void StartAnimation() override;
  void ClearStage() override;
};

}  // namespace Radez::QV::UI
