#pragma once
#include "engine/net/Rooms.h"

namespace Radez::QV::Battle {

// What happens to the room during a battle: a player leaves, the line breaks, the game goes into the background.
class EventReceiver : public Engine::Component, public Engine::RoomListener {
  FIELDS(EventReceiver)

public:
  void OnCreated() override;
  void OnAppPaused(bool isPaused) override;  // the others cannot wait for him: he leaves the room
  void OnMemberLeft(const Engine::RoomMemberPtr& member) override;
  void OnDisconnected() override;
};

}  // namespace Radez::QV::Battle
