#pragma once
// What the player passes on his way into his home: once a day the sheets of the login bonus wait for him.
#include <deque>

#include "game/app/scenes/ScreenPresenterBase.h"
#include "game/menus/inbox/LoginBonusPopup.h"

namespace Radez::QV::Screens {

struct LoginBonusScreenArgument : IScreenArgument {
  std::string NextScreenName;
  std::vector<UI::Popup::LoginBonusPopupInitializeData> LoginBonusPopups;  // in their order
};

}  // namespace Radez::QV::Screens

namespace Radez::QV::UI {

// Asks what is new, and fetches the pictures of the sheets.
class HomePrepareScreenPresenter : public SceneManagements::ScreenPresenterBase {
  FIELDS(HomePrepareScreenPresenter)

public:
  void OnStartScreen() override { Prepare(); }
  void OnClickedBackButton() override {}

private:
  Routine Prepare();
};

// One popup for each sheet, the next when the one before has closed.
class LoginBonusScreenPresenter : public SceneManagements::ScreenPresenterBase {
  FIELDS(LoginBonusScreenPresenter)

public:
  void SetupScreen(bool isBack, const ScreenArgument& argument) override;
  Routine OnStartMoveIn(bool isBack) override;
  void OnStartScreen() override;
  void OnClickedBackButton() override {}

private:
  void OpenLoginBonusPopup();

  std::deque<Popup::LoginBonusPopupInitializeData> loginBonusPopups;
  std::string nextScreenName;
};

}  // namespace Radez::QV::UI
