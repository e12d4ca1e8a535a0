#pragma once
// What the player passes on his way into his home: the town is loaded, the camera flies in, and once a day the sheets of the login bonus
// and the notices wait for him.
#include <deque>

#include "game/app/scenes/ScreenPresenterBase.h"
#include "game/menus/inbox/LoginBonusPopup.h"
#include "protocol/api/Announces.h"

namespace Radez::QV::Screens {

struct HomeIntroductionScreenArgument : IScreenArgument {
  std::vector<UI::Popup::LoginBonusPopupInitializeData> LoginBonusPopups;  // in their order
};

// For a screen on the way: where it leads.
struct ForceShowAnnounceScreenArgument : IScreenArgument {
  std::string NextScreenName = "HomeTopScreen";
  std::shared_ptr<IScreenArgument> NextScreenArgument;
};

struct LoginBonusScreenArgument : ForceShowAnnounceScreenArgument {
  std::vector<UI::Popup::LoginBonusPopupInitializeData> LoginBonusPopups;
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

// Shows popups over the bare town, and then leads on.
class PassageScreenPresenter : public SceneManagements::ScreenPresenterBase {
public:
  void SetupScreen(bool isBack, const ScreenArgument& argument) override;
  Routine OnStartMoveIn(bool isBack) override;
  void OnClickedBackButton() override {}

protected:
  void GoOn() { ChangeScreen(next.NextScreenName, false, next.NextScreenArgument); }

private:
  Screens::ForceShowAnnounceScreenArgument next;
};

// One popup for each sheet, the next when the one before has closed.
class LoginBonusScreenPresenter : public PassageScreenPresenter {
  FIELDS(LoginBonusScreenPresenter)

public:
  void SetupScreen(bool isBack, const ScreenArgument& argument) override;
  void OnStartScreen() override;

private:
  void OpenLoginBonusPopup();

  std::deque<Popup::LoginBonusPopupInitializeData> loginBonusPopups;
};

// Once in a run of the app: counts the new notices, and opens those that are meant for the home. After the first time of a day, only the
// important ones.
class ForceShowAnnounceScreenPresenter : public PassageScreenPresenter {
  FIELDS(ForceShowAnnounceScreenPresenter)

public:
  void OnStartScreen() override { Start().AddTo(Disposable()); }

private:
  Routine Start();
  Routine OpenAnnouncePopup();
};

}  // namespace Radez::QV::UI
