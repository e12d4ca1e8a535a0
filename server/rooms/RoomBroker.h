#pragma once
#include <thread>

#include "engine/net/broker/BrokerConnection.h"
#include "server/rooms/BrokerKeys.h"
#include "server/rooms/ChildProcess.h"
#include "server/rooms/RoomBook.h"

namespace Radez::QV::Server {

// Where a server is found, and whether it speaks TLS.
struct Listening {
  std::string Address = "127.0.0.1";  // as players name it
  std::string Interface;              // that it listens on, where that is another
  Engine::Path Certificate, Key;      // both, or none

  bool IsSecure() const { return !Certificate.empty(); }
  const std::string& ListensOn() const { return Interface.empty() ? Address : Interface; }
};

// The message broker over which the players' rooms run: a nats-server that is started again when it ends, and keeps the rooms' logs over
// that. Players hear it, and speak to this server alone, which passes on what they may say.
class RoomBroker {
public:
  struct Settings {
    Engine::Path Folder;  // for its settings, its log and the rooms
    Listening Where;
    int Port = 0;  // 0: a free one
    Engine::Seconds LoginLifetime = std::chrono::minutes(10);
    Engine::Seconds LogLifetime = std::chrono::hours(12);  // of what is said in a room
  };
  // It is ready when this returns.
  explicit RoomBroker(Settings settings);

  // For the lobby, or for one room by its name in subjects. Without a token when that room is closed to him. What is vouched for there
  // stands in place of what he says of himself.
  Engine::BrokerLogin Admit(std::uint64_t account, const std::string& room = "", const Engine::PropertyTable& vouched = {}) const;
  bool Knows(const std::string& room) const;
  bool HaveMet(const std::vector<std::uint64_t>& accounts) const;  // whether all have been let into one room
  bool AreTogether(std::uint64_t one, std::uint64_t other) const;  // whether neither has gone on to another
  // The logins that he has are good no longer.
  void Dismiss(std::uint64_t account) const;
  int ProcessId() const { return processId; }

private:
  void Start(const std::stop_token& stop);
  void Connect(const std::stop_token& stop);
  int GivenPort();
  std::string AddressAt(const std::string& host) const;
  void FindLogs();
  void PassWordsOn(const std::stop_token& stop);
  void Serve(const std::stop_token& stop);
  void ServePlayers();
  void HearLines();
  void ForOne(const std::function<void()>& serve);
  void Announce();
  void AddLog(const std::string& room);
  std::uint64_t NewestRecord(const std::string& room);
  void RenewRecords();
  void ServeReader(const Engine::BrokerMessage& wish);
  void RemoveEndedLogs();
  void Withdraw(const std::string& key);

  Settings settings;
  const BrokerKeys keys;
  std::atomic<int> processId = 0;

  std::optional<ChildProcess> process;
  std::optional<Engine::BrokerConnection> connection, system;  // the second hears of the lines
  std::unique_ptr<Engine::BrokerInbox> wishesToRead, words, lines;
  const std::unique_ptr<RoomBook> book;
  std::int64_t spaceForLogs = 0;
  struct Log {
    std::int64_t MostBytes = 0;
    std::uint64_t Record = 0;  // the newest one stands behind this place
    std::chrono::steady_clock::time_point RecordIsDueAt;
  };
  std::map<std::string, Log> logs;  // by room
  BrokerKeys::Withdrawn withdrawnKeys;
  std::chrono::steady_clock::time_point nextRound;
  Allowance readers{Limits::RoomReaders};               // each costs the broker much more than the wish for it costs a player
  Allowance readInboxes{{1, std::chrono::minutes(1)}};  // a wish is repeated until its answer comes, which may take its time
  // One does what takes its time, so that the other one never keeps what players say. It also starts that one, and so ends first.
  std::atomic<bool> isRelaying = false;
  std::jthread relay, office;
};

// "https://[::1]:8470"
std::string UrlOf(const std::string& scheme, const std::string& host, int port);

}  // namespace Radez::QV::Server
