#pragma once
#include "game/coop/rooms/RoomProtocol.h"

namespace Radez::QV::Coop {

// What the others in a room know of the player.
class ArenaPlayer {
public:
  void ResetPlayer();  // nothing in a room
  void ChangeParty(const Models::UserParty& party);
  void RefreshUserName();
  void RefreshUserStamina();
  void SwitchReadyStatus();
  void SetReady(bool isReady);
  void ChangeUserRoomProgress(UserRoomProgressType progressType);

private:
  void Publish(const Engine::PropertyTable& changes);

  Engine::PropertyTable playerProperties;  // what has been written here; the service keeps older keys
};

}  // namespace Radez::QV::Coop
