#pragma once
#include "game/foundation/EngineNames.h"
#include "protocol/api/Announces.h"

namespace Radez::QV::Networking {

// The notices of the content server, read anew at each call.
struct AnnounceAsset {
  static Observable<std::vector<Protocol::Announce>> GetList();
  static Observable<Protocol::Announce> GetDetail(std::uint32_t announceId);
  static ReadOnlyProperty<bool> IsConnecting();   // while one is on its way
  static ReactiveProperty<int>& NewBadgeCount();  // published since the player last looked
};

}  // namespace Radez::QV::Networking
