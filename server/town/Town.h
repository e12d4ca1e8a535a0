#pragma once
// The player's town. The server keeps its time: when a building stands, and how much can have grown in it.
#include "protocol/tables/Town.h"
#include "server/Call.h"

namespace Radez::QV::Server {

// When the player comes home: he gets the plots that he lacks, and the Zadezede that have come meanwhile.
void TendPlots(Call& call);
void TendZadezede(Call& call);

// A present: the empty plot is built on for nothing, and waits to be completed. False when the game has no such placement.
bool GrantPlacement(Call& call, std::uint32_t placementId);

float TownBuff(const Call& call, Protocol::TownBuffTarget target, Protocol::TownBuffParameter parameter);  // 0 without one

}  // namespace Radez::QV::Server
