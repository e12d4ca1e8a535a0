#pragma once
// How long a human takes over the screens: a moment before every touch, and the time to read each text the first time that he sees it.
#include <unordered_set>

#include "game/foundation/EngineNames.h"

namespace Radez::QV::Roads {

class Leisure {
public:
  static constexpr Seconds Moment{1};
  static constexpr double LettersPerSecond = 16;  // about 200 words a minute

  // Of what is in sight now, and he has not read yet. Figures are taken in at a glance.
  Seconds Read();

private:
  std::unordered_set<std::string> known;
};

}  // namespace Radez::QV::Roads
