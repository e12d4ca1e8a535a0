#include "game/app/ScreenPresenterBase.h"

#include "game/app/SceneRoot.h"
#include "game/app/SceneRootManager.h"
#include "game/app/ScreenChanger.h"

namespace Radez::QV::SceneManagements {
namespace {

ScreenChanger& Changer() { return SceneRootManager::Instance().NowSceneRoot()->ScreenChanger(); }

}  // namespace

void ScreenPresenterBase::Initialize() {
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

void ScreenPresenterBase::OnClickedBackButton() {
  ScreenChanger& changer = Changer();
  if (changer.NowScreen()->PreviousScreen())
    changer.BackScreen();
  else if (defaultPreviousScreen)
    changer.ChangeScreen(defaultPreviousScreen, false);
}

}  // namespace Radez::QV::SceneManagements
