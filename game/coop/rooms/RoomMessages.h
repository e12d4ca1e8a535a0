#pragma once
// Those messages of the arena's scene that carry a row or a member; the others are in foundation/events/World.h.
#include "engine/net/Rooms.h"
#include "game/data/Fwd.h"
#include "game/data/Table.h"
#include "game/foundation/events/World.h"

namespace Radez::QV::Events {

struct PvEPartySelectedEvent : QVEvent<PvEPartySelectedEvent, Models::RowPtr<Models::UserParty>> {
  PARAMETERS(SelectedParty)
};
// The player himself, or somebody else.
struct PvEJoinedRoomEvent : QVEvent<PvEJoinedRoomEvent, Engine::RoomMemberPtr> {
  PARAMETERS(Player)
};

}  // namespace Radez::QV::Events
