#include "game/net/Hosts.h"

#include "engine/core/Single.h"

namespace Radez::QV::Networking {

Hosts& Hosts::Get() { return Engine::Single<Hosts>(); }

}  // namespace Radez::QV::Networking
