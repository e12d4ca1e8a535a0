#pragma once
#include "game/screens/growth/models/Grower.h"
#include "game/screens/heroes/HeroScreens.h"

namespace Radez::QV::Screens {

struct SpentMaterial {
  std::string IconAssetBundleName;
  std::int64_t Amount;
};

// A growth that the server has carried out, for the screen that shows it.
struct GrowupArgument : IScreenArgument {
  GrowupArgument(GrowupType type, UI::Grower base) : Type(type), Base(std::move(base)) {}

  GrowupType Type;
  UI::Grower Base;  // as it was before
  std::vector<SpentMaterial> Materials;
  bool ScenarioOpened = false;

  // Of an enhancement.
  bool IsLucky = false;
  Protocol::LevelAndExp Before{}, After{};
  // Of an awakening.
  std::int32_t BeforeAwakeningLevel = 0, AfterAwakeningLevel = 0;
};

}  // namespace Radez::QV::Screens
