#pragma once
#include "game/foundation/EngineNames.h"

namespace Radez::QV::Android {

// The device's back key. Presses count once somebody has enabled it, one each half second at most.
struct BackButton {
  static void SetIsEnabled(bool value);
  static Observable<Unit> OnClickAsObservable();
};

// Hands each press to the popup in front, else to the present screen; drops it while the game is busy.
struct BackButtonController {
  static void Initialize();
  static void OnClickedBackButton();
};

}  // namespace Radez::QV::Android
