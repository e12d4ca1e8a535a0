#pragma once
// What the player passes on his way into his home: the town is loaded, the camera flies in, and once a day the sheets of the login bonus
// and the notices wait for him.
#include <deque>

#include "game/app/scenes/ScreenPresenterBase.h"
#include "game/menus/inbox/LoginBonusPopup.h"

namespace Radez::QV::Screens {

struct HomeIntroductionScreenArgument : IScreenArgument {
  std::vector<UI::Popup::LoginBonusPopupInitializeData> LoginBonusPopups;  // in their order
};

struct LoginBonusScreenArgument : HomeIntroductionScreenArgument {
  std::string NextScreenName;
  std::shared_ptr<IScreenArgument> NextScreenArgument;
};

}  // namespace Radez::QV::Screens

namespace Radez::QV::UI {

// Asks what is new, and builds the town behind a tip. Whatever fails here leads back to the title.
class HomePrepareScreenPresenter : public SceneManagements::ScreenPresenterBase {
  FIELDS(HomePrepareScreenPresenter)

public:
  Routine OnStartMoveIn(bool isBack) override;
  void OnStartScreen() override { Start(); }
  Routine OnEndMoveOut(bool isBack) override;
  void OnClickedBackButton() override {}

private:
  Routine Start();
  Routine Prepare();
};

// The flight. A tap ends it.
class HomeIntroductionScreenPresenter : public SceneManagements::ScreenPresenterBase {
  FIELDS(HomeIntroductionScreenPresenter, (Ref<Engine::Button>, skipButton))

public:
  void SetupScreen(bool isBack, const ScreenArgument& argument) override;
  void OnStartScreen() override { Fly(); }
  void OnClickedBackButton() override {}

private:
  Routine Fly();

  std::vector<Popup::LoginBonusPopupInitializeData> loginBonusPopups;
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
  ScreenArgument nextScreenArgument;
};

// For who is at home when a day begins: its sheets, and back to where he was. Nothing comes when it has none.
Observable<std::shared_ptr<Screens::LoginBonusScreenArgument>> WayPastNewSheets();

}  // namespace Radez::QV::UI
