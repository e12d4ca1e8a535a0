#pragma once
#include "game/foundation/EngineNames.h"

namespace Radez::QV::UI {

// The way from the title into the game: makes the account or logs the player in, and leads him to where he left.
class TitleLogin {
public:
  Routine Start();  // to be added to the title: who has left that is led nowhere

private:
  Routine OnStartFailed(std::exception_ptr error);
  Routine OnLoginSuccess();
  Routine CreateAccount();
  static Routine OpenTutorialTalk();
  static void OpenFirstWorld();

  bool isStarting = false;  // a second account must not come of a second tap
};

}  // namespace Radez::QV::UI
