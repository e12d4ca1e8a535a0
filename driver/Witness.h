#pragma once
// Holds what the game sends against what the player saw when he chose it.
#include <string>

#include "engine/net/Http.h"

namespace Radez::QV::Roads::Witness {

// Says what is amiss; empty where all agrees, or where nothing that was chosen is in sight.
std::string ObjectionTo(const Engine::HttpRequest& request);

}  // namespace Radez::QV::Roads::Witness
