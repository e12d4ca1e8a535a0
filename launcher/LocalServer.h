#pragma once
// The server of a player who has no other: it runs in the game's process, and keeps its records in his profile.
#include "server/GameServer.h"

namespace Radez::QV::Launcher {

// The game's requests go there from now on. Records that cannot be read are set aside; a device whose key was lost or damaged gets it
// again.
std::shared_ptr<Server::GameServer> StartLocalServer(const Engine::Path& packedContent, std::optional<std::uint32_t> seed = {});

}  // namespace Radez::QV::Launcher
