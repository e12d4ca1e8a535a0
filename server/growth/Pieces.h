#pragma once
// The box of equipment: what leaves it, and how it grows.
#include "protocol/tables/Equips.h"
#include "server/Call.h"

namespace Radez::QV::Server {

// Takes them from the player for good, and gives their stages. Refuses what is not his, and what somebody wears.
std::vector<const Protocol::EquipEvolution*> TakePieces(Call& call, const std::vector<std::uint64_t>& userEquipIds);

}  // namespace Radez::QV::Server
