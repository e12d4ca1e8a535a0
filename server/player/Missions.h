#pragma once
#include "protocol/tables/Missions.h"
#include "server/Call.h"

namespace Radez::QV::Server {

// Something that missions may wait for has happened. The target is the quest, item or the like that some missions ask for.
void CountMission(Call& call, Protocol::MissionType type, std::uint32_t amount = 1, std::uint32_t target = 0);
// The same for missions that ask for a height: a rank, a level, a number of friends.
void ReachMission(Call& call, Protocol::MissionType type, std::uint32_t value, std::uint32_t target = 0);
// Something was spent, and no mission counts it. The one that is picked out may have needed it.
void PickMissionAnew(Call& call);

}  // namespace Radez::QV::Server
