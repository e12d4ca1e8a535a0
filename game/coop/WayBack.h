#pragma once
#include "game/foundation/EngineNames.h"

namespace Radez::QV::Coop {

// The room that a player has left because the others set out while he still looked at his results.
struct WayBack {
  std::string RoomName;
  std::uint32_t QuestId = 0;

  // Leaves the room that he is in.
  static void Keep();
  static bool IsThere();
  static std::optional<WayBack> Take();  // once
};

}  // namespace Radez::QV::Coop
