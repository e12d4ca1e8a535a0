#include "game/coop/RoomLine.h"

#include "engine/core/Clock.h"
#include "engine/core/FrameLoop.h"
#include "engine/net/RoomHub.h"
#include "game/data/account/Users.h"
#include "game/net/Hosts.h"

namespace Radez::QV::Coop {
namespace {

constexpr const char* gameVersion = "1";

const Engine::FrameLoop::Hook servePeers(Engine::Phase::OutsideWork,
                                         [] { RoomLine::Hub().Step(Engine::Seconds(Engine::Clock::RealFrameTime())); });

}  // namespace

bool RoomLine::IsShared() { return Networking::Hosts::Get().IsShared; }

void RoomLine::Connect() {
  const std::string account = std::to_string(Models::Users::My()->AccountId);
  Engine::RoomService::Get().Connect(Hub().Link(account), account, gameVersion);
}

std::shared_ptr<Engine::RoomService> RoomLine::AddPeer(const std::string& account) {
  return Hub().AddPeer(account, Engine::RoomHub::Copies::None);
}

Engine::RoomHub& RoomLine::Hub() { return Engine::Single<Engine::RoomHub>(); }

}  // namespace Radez::QV::Coop
