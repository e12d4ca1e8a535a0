#pragma once
// Rooms between programs, over the broker.
#include "engine/net/RoomLink.h"
#include "engine/net/broker/BrokerConnection.h"
#include "engine/reactive/Observable.h"

namespace Engine {

struct BrokerLinkSettings {
  std::string Account;
  // Asked at once, and again long before a login runs out.
  std::function<Observable<BrokerLogin>()> AskForLogin;
  Path Authority;   // for a certificate that the system does not know
  Seconds Delay{};  // from saying to hearing, on top of the net's own: for measurements
};

std::shared_ptr<RoomLink> MakeBrokerLink(BrokerLinkSettings settings);

}  // namespace Engine
