#pragma once
#include "game/app/scenes/ScreenPresenterBase.h"
#include "protocol/api/Announces.h"

namespace Radez::QV::UI {

struct ForceShowAnnounceScreenArgument : Screens::IScreenArgument {
  explicit ForceShowAnnounceScreenArgument(std::string nextScreenName, std::shared_ptr<IScreenArgument> nextScreenArgument = {})
      : NextScreenName(std::move(nextScreenName)), NextScreenArgument(std::move(nextScreenArgument)) {}

  std::string NextScreenName;
  std::shared_ptr<IScreenArgument> NextScreenArgument;
};

// On the way home, notices open by themselves, one after the other: all that ask for it on a day's first visit, the important ones after
// each start of the game. The screen shows nothing of its own.
class ForceShowAnnounceScreenPresenter : public SceneManagements::ScreenPresenterBase {
  FIELDS(ForceShowAnnounceScreenPresenter)

public:
  void SetupScreen(bool isBack, const ScreenArgument& argument) override;
  Routine OnStartMoveIn(bool isBack) override;
  void OnStartScreen() override { StartShow().AddTo(Disposable()); }
  void OnClickedBackButton() override {}

private:
  Routine StartShow();
  static bool BeginDay();  // false when this one has begun already
  static void CheckNewAnnounceCount(const std::vector<Protocol::Announce>& announces);
  static void CheckForceShowAnnounces(const std::vector<Protocol::Announce>& announces, bool isAlreadyShowed);

  std::string nextScreenName;
  ScreenArgument nextScreenArgument;
};

}  // namespace Radez::QV::UI
