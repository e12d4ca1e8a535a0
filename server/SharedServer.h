#pragma once
#include "server/GameServer.h"
#include "server/rooms/RoomBroker.h"

namespace Radez::QV::Server {

// A server that several players share: the game server on the net, and the broker for their rooms. Both answer when it has been made, and
// end with it.
class SharedServer {
public:
  struct Settings {
    Engine::Path Folder;   // for all that the two keep
    Engine::Path Content;  // what the content build wrote
    Listening Where;
    int Port = 0, BrokerPort = 0;  // 0: a free one
    Engine::Seconds RoomLogins = std::chrono::minutes(10);
  };
  explicit SharedServer(const Settings& settings);
  ~SharedServer();

  const std::string& Url() const { return url; }  // for --server
  GameServer& Game() { return game; }
  RoomBroker& Broker() { return broker; }

private:
  struct Web;
  RoomBroker broker;
  GameServer game;
  std::unique_ptr<Web> web;
  std::string url;
};

}  // namespace Radez::QV::Server
