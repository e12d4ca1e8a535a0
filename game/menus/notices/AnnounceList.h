#pragma once
#include "game/foundation/EngineNames.h"

namespace Radez::QV::UI {

// The list of notices, from the menus.
struct AnnounceList {
  enum class Which : std::uint8_t {
    All,
    InformationAndWarning,  // what concerns a player who is not in the game yet
  };
  static Routine Open(Which which);
};

}  // namespace Radez::QV::UI
