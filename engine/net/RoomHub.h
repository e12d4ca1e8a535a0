#pragma once
#include "engine/net/Rooms.h"

namespace Engine {

// Several clients in one process, for tests: the logs are lists here, and events arrive when they are delivered.
class RoomHub {
public:
  RoomHub();
  std::shared_ptr<RoomService> AddPeer(const std::string& account);
  std::shared_ptr<RoomLink> Link(const std::string& account);
  void Deliver();  // until nobody has anything new
  void Step();     // one frame of the peers
  void Cut(const std::shared_ptr<RoomService>& peer);

private:
  struct Logs;
  class HubLink;
  std::shared_ptr<Logs> logs;
  std::vector<std::shared_ptr<RoomService>> peers;
};

}  // namespace Engine
