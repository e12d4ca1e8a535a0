#pragma once
// A member has a place in the room, whose line may be down for a while. He then rests: the place stays his, and he may come back to it.
#include "engine/net/Rooms.h"

namespace Engine {

// Beside RoomListener, and told in the same way.
struct RoomPlaceListener {
  virtual void OnMemberRests(const RoomMemberPtr&) {}  // another one
  virtual void OnMemberBack(const RoomMemberPtr&) {}

protected:
  ~RoomPlaceListener() = default;
};

struct RoomPlaces {
  static bool IsResting(const RoomMember& member, const RoomService& room = RoomService::Get());
  // Whether the player's own line is being mended, or he has not yet heard what happened meanwhile.
  static bool IsReconnecting(const RoomService& room = RoomService::Get());

  // Who is not ready for the others' objects reads the room's log only as far as to the next one, and the rest when he is.
  static void HoldObjects(bool isHolding, RoomService& room = RoomService::Get());
  static bool AreObjectsHeld(const RoomService& room = RoomService::Get());  // one, and all that was said since

  // A private room is among those of the lobby only for who has asked for it by its name.
  static void Seek(const std::string& name, RoomService& room = RoomService::Get());
  static bool IsSeeking(const RoomService& room = RoomService::Get());
  // In the lobby: also a room that is not shown there, since nobody may come in. None: there is no such room.
  static std::optional<RoomCard> CardOf(const std::string& name, const RoomService& room = RoomService::Get());
};

}  // namespace Engine
