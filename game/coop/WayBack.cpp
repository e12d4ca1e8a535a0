/*
 * Holds one room across scenes until it is taken; a later Keep overwrites it.
 */
#include "game/coop/WayBack.h"

#include "game/coop/rooms/RoomProtocol.h"

namespace Radez::QV::Coop {
namespace {

std::optional<WayBack>& Kept() { return Engine::Single<std::optional<WayBack>>(); }

}  // namespace

void WayBack::Keep() {
  Engine::RoomService& room = Engine::RoomService::Get();
  // Read before Disconnect takes the player out of the room. Without a quest, the id is 0.
  Kept() = {room.RoomName(), RoomInfo::Current().QuestId.value_or(0)};
  room.Disconnect();
}

bool WayBack::IsThere() { return Kept().has_value(); }
std::optional<WayBack> WayBack::Take() { return std::exchange(Kept(), std::nullopt); }

}  // namespace Radez::QV::Coop
