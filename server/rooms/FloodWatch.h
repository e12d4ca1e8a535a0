#pragma once
#include "engine/net/broker/BrokerConnection.h"

namespace Radez::QV::Server {

// Asks the broker every second what each player has sent, over all his lines, and tells of those who send more than any game would.
class FloodWatch {
public:
  // As the broker's own account.
  explicit FloodWatch(const Engine::BrokerLogin& login);

  bool IsBroken() const { return connection.IsBroken(); }
  struct Flooder {
    std::string Account, Key;  // the key that his token names
  };
  std::vector<Flooder> Look();
  // Who has a line, by account, and when he last said something over it.
  const std::map<std::string, std::chrono::steady_clock::time_point>& Players() const { return heardAt; }
  // Ends the connections of all whose keys these settings of the players' account withdraw.
  void Withdraw(const std::string& account, const std::string& settings);

private:
  struct Use {
    std::int64_t Messages = 0, Bytes = 0;
    int Lines = 0;
  };
  void Ask(const std::string& question);

  Engine::BrokerConnection connection;
  std::unique_ptr<Engine::BrokerInbox> answers;
  std::map<std::uint64_t, Use> uses;        // by connection
  std::map<std::uint64_t, Flooder> owners;  // of those whom the broker has named
  std::map<std::string, std::chrono::steady_clock::time_point> heardAt;
  std::chrono::steady_clock::time_point nextLook{};
};

}  // namespace Radez::QV::Server
