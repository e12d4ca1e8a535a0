#pragma once
#include <thread>

#include "engine/net/broker/BrokerConnection.h"
#include "server/rooms/BrokerKeys.h"
#include "server/rooms/ChildProcess.h"

namespace Radez::QV::Server {

// Where a server is found, and whether it speaks TLS.
struct Listening {
  std::string Address = "127.0.0.1";  // as players name it
  std::string Interface;              // that it listens on, where that is another
  Engine::Path Certificate, Key;      // both, or none

  bool IsSecure() const { return !Certificate.empty(); }
  const std::string& ListensOn() const { return Interface.empty() ? Address : Interface; }
};

// The message broker over which the players' rooms run: a nats-server that lives as long as this. It takes no part in what happens in
// a room; it lets players in, and has the logs sent to those who ask.
class RoomBroker {
public:
  struct Settings {
    Engine::Path Folder;  // for its settings and its log
    Listening Where;
    int Port = 0;  // 0: a free one
    Engine::Seconds LoginLifetime = std::chrono::minutes(10);
  };
  // It is ready when this returns.
  explicit RoomBroker(Settings settings);

  Engine::BrokerLogin LoginOf(std::uint64_t account) const;
  bool IsRunning() { return !process->ExitCode() && isServing; }
  ChildProcess& Process() { return *process; }

private:
  void Start();
  void AwaitPort();
  std::string AddressAt(const std::string& host) const;
  void ServeReaders(const std::stop_token& stop);

  Settings settings;
  BrokerKeys keys;
  std::optional<ChildProcess> process;
  std::optional<Engine::BrokerConnection> connection;
  std::unique_ptr<Engine::BrokerInbox> wishesToRead;
  std::atomic<bool> isServing = true;
  std::jthread thread;
};

// "https://[::1]:8470"
std::string UrlOf(const std::string& scheme, const std::string& host, int port);

}  // namespace Radez::QV::Server
