#pragma once
#include "engine/core/Time.h"
#include "engine/data/Signing.h"

namespace Radez::QV::Server {

// Who may do what on the broker is written in signed tokens, so the broker needs no list of players and is told no secret. The keys that
// sign them are made anew at each start, and are kept nowhere. What stays is a name: the broker keeps the rooms' logs under it.
class BrokerKeys {
public:
  static std::string NewName();
  explicit BrokerKeys(std::string name) : name(std::move(name)) {}

  // For the lobby, and for one room as it stands in subjects, if any.
  std::string PlayerToken(const std::string& account, const std::string& room, Engine::Seconds lifetime) const;
  // All tokens of a player name the same key, so that those that he has can be withdrawn at once.
  static std::string PlayerKey(const std::string& account);
  std::string ServerToken() const;  // may do everything among the players
  std::string SystemToken() const;  // asks for what the broker knows, and tells it what has changed

  const std::string& Name() const { return name; }
  // Players' keys that are no longer good, by the second until when they were.
  using Withdrawn = std::map<std::string, std::int64_t>;
  std::string BrokerSettings(const Withdrawn& withdrawn) const;   // those that make it believe these keys
  std::string PlayersSettings(const Withdrawn& withdrawn) const;  // what it believes of the players

private:
  std::string name;
  Engine::SigningKey operatorKey, gameKey, systemKey;
};

}  // namespace Radez::QV::Server
