#pragma once
#include "game/foundation/EngineNames.h"
#include "protocol/api/Announces.h"

namespace Radez::QV::UI {

// The list of notices, from the menus. It is downloaded first; when that fails, the player may try again.
struct AnnounceList {
  using Notices = std::vector<Protocol::Announce>;
  enum class Which : std::uint8_t {
    All,
    InformationAndWarning,  // what concerns a player who is not in the game yet
  };
  static Routine Open(Which which);

  // Shows the index of these notices. Their popup introduces itself here.
  static std::function<void(Notices)>& Popup();
};

}  // namespace Radez::QV::UI
