#pragma once
// Rooms between programs, over the broker.
#include "engine/net/RoomLink.h"
#include "engine/net/broker/BrokerConnection.h"
#include "engine/reactive/Observable.h"

namespace Engine {

struct BrokerLinkSettings {
  std::string Account;
  // Asked at once, for each room (by its name in subjects; empty: the lobby), and again long before a login runs out. Who is not let into a
  // room gets an empty token.
  std::function<Observable<BrokerLogin>(const std::string& room)> AskForLogin;
  Path Authority;   // for a certificate that the system does not know
  Seconds Delay{};  // from saying to hearing, on top of the net's own: for measurements
};

std::shared_ptr<RoomLink> MakeBrokerLink(BrokerLinkSettings settings);

}  // namespace Engine
