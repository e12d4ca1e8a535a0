#include "game/net/Hosts.h"

#include "engine/core/Single.h"

namespace Radez::QV::Networking {

Hosts& Hosts::Get() { return Engine::Single<Hosts>(); }

void Hosts::UseSharedServer(const std::string& address) {
  Api = Content = WebSite = address;
  IsShared = true;
}

}  // namespace Radez::QV::Networking
