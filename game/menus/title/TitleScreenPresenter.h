#pragma once
#include "engine/ui/Label.h"
#include "engine/ui/Texture.h"
#include "engine/ui/controls/Button.h"
#include "game/app/scenes/ScreenPresenterBase.h"
#include "game/menus/title/TitleLogin.h"
#include "game/menus/title/TitleMenuPopup.h"

namespace Radez::QV::UI {

// The title. A tap anywhere leads into the game.
class TitleScreenPresenter : public SceneManagements::ScreenPresenterBase {
  FIELDS(TitleScreenPresenter, (Ref<TweenGroup>, effectTweenGroup), (Ref<Engine::Button>, startButton),
         (Ref<Engine::Button>, titleMenuButton), (Ref<TitleMenuPopup>, titleMenuPopup), (Ref<Engine::Label>, accountId),
         (Ref<Engine::Label>, clientVersion), (Ref<Engine::RawImage>, logo), (std::string, worldSceneName),
         (Ref<Engine::Image>, background))

public:
  Routine OnStartMoveIn(bool isBack) override;
  Routine OnEndMoveIn(bool isBack) override;
  void OnStartScreen() override;
  Routine OnStartMoveOut(bool isBack) override;
  Routine OnEndMoveOut(bool isBack) override;
  void OnClickedBackButton() override;

private:
  Routine ShowWorld();
  Routine EndEntranceByTap();
  void SetAccountId();
  void SetClientVersion();
  void OnClickedTitleMenu();

  bool isFinishedEffectInwardTween = false, isFinishedEffectOutwardTween = false;
  TitleLogin login;
};

}  // namespace Radez::QV::UI
