#pragma once
#include <deque>
#include <mutex>
#include <thread>

#include "engine/net/RoomLink.h"
#include "engine/net/broker/BrokerConnection.h"
#include "server/Limits.h"
#include "server/rooms/BrokerKeys.h"
#include "server/rooms/ChildProcess.h"
#include "server/rooms/FloodWatch.h"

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
// that. It takes no part in what happens in a room; it lets players in, and has the logs sent to those who ask.
class RoomBroker {
public:
  struct Settings {
    Engine::Path Folder;  // for its settings, its log and the rooms
    Listening Where;
    int Port = 0;  // 0: a free one
    Engine::Seconds LoginLifetime = std::chrono::minutes(10);
  };
  // It is ready when this returns.
  explicit RoomBroker(Settings settings);

  // For the lobby, or for one room by its name in subjects. Without a token when that room is closed to him. What is vouched for there
  // stands in place of what he says of himself.
  Engine::BrokerLogin Admit(std::uint64_t account, const std::string& room = "", const Engine::PropertyTable& vouched = {}) const;
  bool Knows(const std::string& room) const;
  bool AreTogether(const std::vector<std::uint64_t>& accounts) const;  // whether all are present in one room
  // The logins that he has are good no longer.
  void Dismiss(std::uint64_t account) const;
  int ProcessId() const { return processId; }

private:
  // A room as its masters' cards tell of it. Who has been in may come back, also when it has closed behind him.
  struct Room {
    std::set<std::string> Admitted, Present;  // accounts; present is who was let into no other room since
    bool IsOpen = true, IsPrivate = false;
    std::chrono::steady_clock::time_point SeenAt = std::chrono::steady_clock::now();
  };
  // What a player asks for on another thread is done by the broker's own, so that he waits for nobody.
  struct Desk {
    std::mutex Mutex;
    std::map<std::string, Room> Rooms;  // by their names in subjects
    std::deque<std::pair<std::string, Engine::RoomEvent>> Admissions;
    std::map<std::string, std::chrono::steady_clock::time_point> BannedUntil, OnLineAt;  // by account
    std::vector<std::uint64_t> Dismissed;
    Allowance Logins{Limits::RoomLogins};
  };

  void Start(const std::stop_token& stop);
  void Connect(const std::stop_token& stop);
  int GivenPort();
  std::string AddressAt(const std::string& host) const;
  void Serve(const std::stop_token& stop);
  void ServePlayers();
  void AnnounceAdmitted();
  void AddLog(const std::string& room);
  void ServeReader(const Engine::BrokerMessage& wish);
  void HearCard(const Engine::BrokerMessage& card);
  void ForgetEndedRooms();
  void ForgetEndedGames();
  void PutOut(const FloodWatch::Flooder& flooder);
  void Withdraw(const std::string& key);

  Settings settings;
  const BrokerKeys keys;
  std::atomic<int> processId = 0;

  const std::unique_ptr<Desk> desk = std::make_unique<Desk>();
  std::optional<ChildProcess> process;
  std::optional<Engine::BrokerConnection> connection;
  std::unique_ptr<Engine::BrokerInbox> wishesToRead, cards;
  std::map<std::string, std::int64_t> logs;  // by their streams' names, with what each may hold
  std::optional<FloodWatch> floodWatch;
  BrokerKeys::Withdrawn withdrawnKeys;
  Allowance readers{Limits::RoomReaders};  // each costs the broker much more than the wish for it costs a player
  Allowance readInboxes{{1, Limits::RoomReaders.Period}};
  std::jthread thread;
};

// "https://[::1]:8470"
std::string UrlOf(const std::string& scheme, const std::string& host, int port);

}  // namespace Radez::QV::Server
