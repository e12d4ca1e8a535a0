#pragma once
#include "game/foundation/EngineNames.h"
#include "game/foundation/rendering/GraphicsQuality.h"

namespace Radez::QV::UI {

// What the player has chosen. Who applies an option follows it; every change is kept at once.
struct UserOptionParameter {
  using GraphicQuality = QV::GraphicQuality;

  static UserOptionParameter& Instance();
  UserOptionParameter();

  ReactiveProperty<float> BgmVolume, SeVolume, CvVolume;  // 0 to 1
  ReactiveProperty<GraphicQuality> GraphicQualityType;
  // Which reminders the phone shows while the game is closed.
  ReactiveProperty<bool> StaminaRecoveryPush, ZadezedeSpawnedPush, TownPlacementCompletePush;
};

}  // namespace Radez::QV::UI
