#pragma once
#include "engine/net/RoomPlaces.h"
#include "game/foundation/QVEvent.h"

namespace Radez::QV::Events::Battle {

// The master has gone, and this player takes over the enemies, the clock and the result.
struct BecameRoomMaster : QVEvent<BecameRoomMaster> {};

}  // namespace Radez::QV::Events::Battle

namespace Radez::QV::Battle {

// What happens to the room during a battle: a player leaves, the line breaks.
class EventReceiver : public Engine::Component, public Engine::RoomListener, public Engine::RoomPlaceListener {
  FIELDS(EventReceiver)

public:
  void OnCreated() override;
  void OnMemberLeft(const Engine::RoomMemberPtr& member) override;
  // The hero of a player whose line is down stands where he was, and no enemy minds him.
  void OnMemberRests(const Engine::RoomMemberPtr& member) override;
  void OnMemberBack(const Engine::RoomMemberPtr& member) override;
  void OnRoomPropertiesChanged(const Engine::PropertyTable& changed) override;
  void OnMasterChanged(const Engine::RoomMemberPtr& master) override;
  void OnDisconnected() override;
};

}  // namespace Radez::QV::Battle
