/*
 * Passes a screen's wishes and button clicks on to the changer of the present scene root, and
 * resets the screen's view flag and subscriptions around each showing.
 */
#include "game/app/scenes/ScreenPresenterBase.h"

#include "engine/core/Methods.h"
#include "game/app/scenes/SceneRoot.h"
#include "game/app/scenes/SceneRootManager.h"
#include "game/app/scenes/ScreenChanger.h"

namespace Radez::QV::SceneManagements {

REGISTER(ScreenPresenterBase)
METHODS(ScreenPresenterBase, Open, OnClickedBackButton)

namespace {

ScreenChanger& Changer() { return SceneRootManager::Instance().NowSceneRoot()->ScreenChanger(); }

}  // namespace

void ScreenPresenterBase::Initialize() {
  // Drops what an earlier showing left behind, so that subscriptions do not pile up when the
  // screen is entered again.
  Dispose();
  isView.Set(true);
}

void ScreenPresenterBase::Dispose() {
  isView.Set(false);
  disposable.Clear();
}

void ScreenPresenterBase::ChangeScreen(std::string_view screenName, bool isRegisterPreviousScreen, ScreenArgument argument) {
  Changer().ChangeScreen(screenName, isRegisterPreviousScreen, std::move(argument));
}

void ScreenPresenterBase::Open() { Changer().ChangeScreen(this, true); }

void ScreenPresenterBase::OnClickedBackButton() {
  ScreenChanger& changer = Changer();
  // PreviousScreen() already falls back on the present screen's default, so the second branch
  // counts only when this screen is not the present one.
  if (changer.NowScreen()->PreviousScreen())
    changer.BackScreen();
  else if (defaultPreviousScreen)
    changer.ChangeScreen(defaultPreviousScreen, false);
}

}  // namespace Radez::QV::SceneManagements
