#pragma once
#include "protocol/tables/Missions.h"
#include "server/Call.h"

namespace Radez::QV::Server {

// Something that missions may wait for has happened.
void CountMission(Call& call, Protocol::MissionType type, std::uint32_t amount = 1);

}  // namespace Radez::QV::Server
