#pragma once
#include "engine/core/Time.h"
#include "engine/data/Signing.h"

namespace Radez::QV::Server {

// Who may do what on the broker is written in signed tokens, so the broker needs no list of players and is told no secret. The keys that
// sign them are made anew at each start, and are kept nowhere.
class BrokerKeys {
public:
  std::string BrokerSettings() const;  // those that make it believe these keys
  std::string PlayerToken(std::uint64_t account, Engine::Seconds lifetime) const;
  std::string ServerToken() const;  // may do everything

private:
  Engine::SigningKey operatorKey, gameKey, systemKey;
};

}  // namespace Radez::QV::Server
